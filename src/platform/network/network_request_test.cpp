/*
 * Tests requests without a server. Replies are built by hand with the real serializer, read with
 * ReadReply and passed to OnComplete, as NetworkService does it. The callbacks write a short
 * description of their answer into a string, which the tests then compare. The last two tests
 * check how a signed query is put together and how the server's time advances.
 */
#include "platform/network/network_request.h"

#include <gtest/gtest.h>

#include "base/routine.h"
#include "platform/foundation/api/records/batches.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/network/batched_network_request.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/server_date_time.h"
#include "platform/network/signed_request.h"
#include "wire/serializers.h"

using namespace Kindrel;
using Config = NetworkRequestConfig;

namespace {

Serializers protobuf;
ISerializer& serializer = protobuf;

// Describes the answer that a callback receives: "" for a success without data, "data:…" for one with data,
// or the error's code.
std::string DescribeAnswer(const Ref<Response>& answer) {
    // The error comes first because a failure can also have the type of an answer with data.
    if (answer->Error) return std::to_string(answer->Error->ErrorCode);
    // The cast gives null for a plain Response, hence "". A typed answer without data still yields
    // "data:", so the two can be told apart.
    auto typed = answer.As<ResponseOf<StringResponse>>();
    return typed ? Concat("data:", typed->Data ? typed->Data->Value : nullptr) : "";
}

// Both make a request whose callback describes its answer. Only the second one expects an answer with data.
Ref<NetworkRequest> RequestWithoutData(std::string& description) {
    // The callback keeps a reference to the string, so the string must outlive the request.
    return NetworkRequestFactory::CreateNetworkRequest(TypedRequest<void>{Config::Get("plain")},
        [&](Ref<Response> answer) { description = DescribeAnswer(answer); });
}
// Here the factory wraps the callback: an answer of another type reaches it as a typed failure
// with the same error.
Ref<NetworkRequest> RequestWithData(std::string& description) {
    return NetworkRequestFactory::CreateNetworkRequest(TypedRequest<StringResponse>{Config::Get("typed")},
        [&](Ref<ResponseOf<StringResponse>> answer) { description = DescribeAnswer(answer); });
}

// The data is wrapped in a successful response, since that is what ReadReply expects as a body.
Bytes SerializedData(const char* text) {
    auto data = Make<StringResponse>();
    data->Value = text;
    return serializer.Serialize(*Response::Success<StringResponse>(data));
}

}

// Each row is read by both kinds of request. A readable body wins over the error of the HTTP
// status: with status 403 and error -4, the body's 5001 is told. With status 500 and error -1, the
// data "x" still reaches the request that expects it, while the plain one gets -1. If the body
// can't be read, the status's error remains, or else a code that depends on the status: -14 for
// 200, -3 for 404.
TEST(NetworkRequest, ReadsAnswersFromTheServerAndFromProxies) {
    const Bytes fine = serializer.Serialize(Response());
    const Bytes failure = serializer.Serialize(*Response::Failure(Make<Error>(5001, "Not your game", 403)));
    const Bytes garbage = AsBytes("<html>");
    auto error = [](int code) { return Make<Error>(code, "", 500); };
    const char* ours = "application/x-protobuf; charset=utf-8";
    const char* html = "text/html";
    struct {
        HttpReply reply;
        std::string plain, typed;  // what requests without and with data are told
    } cases[] = {
        {{200, ours, fine, nullptr}, "", "data:"},
        {{200, ours, Bytes{0x0A, 0x00}, nullptr}, "", "-28"},
        {{200, ours, SerializedData("x"), nullptr}, "", "data:x"},
        {{200, ours, failure, nullptr}, "5001", "5001"},
        {{200, ours, garbage, nullptr}, "-14", "-14"},
        {{500, ours, SerializedData("x"), error(-1)}, "-1", "data:x"},
        {{403, ours, failure, error(-4)}, "5001", "5001"},
        {{200, html, garbage, nullptr}, "-14", "-14"},
        {{404, html, garbage, nullptr}, "-3", "-3"},
        {{500, html, garbage, error(-1)}, "-1", "-1"},
        {{200, nullptr, std::nullopt, error(-28)}, "-28", "-28"},
    };
    for (auto& [reply, plain, typed] : cases) {
        SCOPED_TRACE(Concat(reply.Status, " ", reply.ContentType, " ", reply.Body ? reply.Body->size() : 0));
        // No answer is described like this, so the first check also fails if the callback isn't
        // called.
        std::string told = "nothing";
        auto request = RequestWithoutData(told);
        request->OnComplete(request->ReadReply(reply, serializer));
        EXPECT_EQ(told, plain);
        request = RequestWithData(told);
        request->OnComplete(request->ReadReply(reply, serializer));
        EXPECT_EQ(told, typed);
    }
}

// Gives up the only reference to a request that was never completed. Its callback must still be
// told of a failure, at the latest in the next frame.
TEST(NetworkRequest, ALostRequestFails) {
    std::string told;
    auto request = RequestWithData(told);
    request = nullptr;
    Frame::Step(0.1);
    EXPECT_EQ(told, "-15");
}

TEST(BatchedNetworkRequest, PutsDependentRequestsInOrder) {
    std::string told;
    auto a = RequestWithoutData(told);
    auto b = RequestWithoutData(told);
    auto c = RequestWithoutData(told);
    // Requests that don't depend on each other may be carried out in parallel. One dependency is
    // enough to change the endpoint to "$batch" below.
    EXPECT_EQ(BatchedNetworkRequest({a, b}).Endpoint, "$batchparallel");

    b->DependsOn = a;
    BatchedNetworkRequest batch({b, c, a});
    // b has to wait for a, so it moves behind it, while c, which depends on nothing, comes first:
    // b, c, a becomes c, a, b.
    EXPECT_EQ(batch.Requests, (std::vector{c, a, b}));
    EXPECT_EQ(batch.Endpoint, "$batch");
    // b still depends on a, which isn't in this batch, so no valid order exists.
    EXPECT_THROW(BatchedNetworkRequest({b, c}), InvalidArgument);

    // Now a and b wait for each other, and neither can come first.
    a->DependsOn = b;
    EXPECT_THROW(BatchedNetworkRequest({a, b, c}), InvalidArgument);
    a->DependsOn = nullptr;  // so that the requests don't keep each other alive
}

TEST(BatchedNetworkRequest, GivesEachRequestItsOwnAnswer) {
    std::string first, second;
    // Gives a batch of two requests this answer, and returns the descriptions of what each of them gets.
    auto answer = [&](const Record& envelope) {
        // Makes new requests for each envelope. Both strings are overwritten when the batch
        // completes, so nothing is left from the call before.
        BatchedNetworkRequest batch({RequestWithData(first), RequestWithoutData(second)});
        const HttpReply reply{200, "application/x-protobuf", serializer.Serialize(envelope), nullptr};
        batch.OnComplete(batch.ReadReply(reply, serializer));
        return first + "|" + second;
    };

    BatchedResponse envelope;
    // Answers are matched by position: the first request gets the data, the second one the empty
    // success.
    envelope.Data = {SerializedData("x"), serializer.Serialize(Response())};
    EXPECT_EQ(answer(envelope), "data:x|");
    envelope.Data.push_back({});  // one answer too many
    // With three answers for two requests, the positions can't be relied on, so both fail, even
    // though the first answer is readable.
    EXPECT_EQ(answer(envelope), "-28|-28");
    // An error of the whole batch is passed on to each request in it.
    EXPECT_EQ(answer(*Response::Failure(Make<Error>(4102, "SessionToken is invalid", 403))), "4102|4102");
}

// A request's parameter replaces a device parameter of the same name in its place, so "fr" stands
// where "en" was. The others follow the nonce, escaped. The second row expects an "&" after the
// nonce although no parameter is left to follow it.
TEST(SignedRequest, AddsDeviceParametersAndANonce) {
    constexpr size_t nonceLength = 36;
    struct {
        OrderedMap<Text, Text> params;
        const char *before, *after;  // the query on both sides of the nonce
    } cases[] = {
        {{}, "a=1&c_locale=en&c_nonce=", ""},
        {{{"c_locale", "fr"}}, "a=1&c_locale=fr&c_nonce=", "&"},
        {{{"page", "2"}, {"c_locale", "fr"}, {"name", "a b&c"}},
            "a=1&c_locale=fr&c_nonce=", "&page=2&name=a%20b%26c"},
    };
    for (auto& [params, before, after] : cases) {
        auto query = GetQueryString("a=1&c_locale=en", params);
        EXPECT_TRUE(query.starts_with(before) && query.ends_with(after)) << query;
        // The nonce differs each time, so only its length is checked. In the second row, 24
        // characters before it, 36 of its own and 1 after it make 61.
        EXPECT_EQ(
            query.size(), std::string_view(before).size() + nonceLength + std::string_view(after).size())
            << query;
    }
}

TEST(ServerDateTime, AdvancesWithTheProgramsOwnTime) {
    // The second argument is the program's time in seconds at that date. At 130, 30 seconds have
    // passed since 100, whatever the device's clock says.
    ServerDateTime time(DateTime(2024, 1, 1, 12), 100);
    EXPECT_EQ(time.UtcNow(130), DateTime(2024, 1, 1, 12, 0, 30));
}
