/*
 * These tests cover two services that hand out shared data: one reports messages when they have
 * changed, the other reads values from providers registered by key. The first needs a pretend
 * server and a marker request to notice that nothing was reported, while the second works without
 * a network.
 */
#include <gtest/gtest.h>

#include "platform/foundation/api/records/messages.h"
#include "platform/foundation/testing.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/testing.h"
#include "spare/common_state_service.h"
#include "spare/in_app_messages.h"

using namespace Kindrel;

TEST(InAppMessages, UnchangedMessagesAreNotReportedAgain) {
    Testing::PretendServer server;
    InAppMessagesService service;
    std::vector<std::string> reportedTexts;
    auto requestMessages = [&](const char* text, const char* version) {
        auto messages = Make<DezadMessagesResponse>();
        messages->Data = text;
        messages->Version = version;
        server.Answer("inappmessaging/messages", Response::Success<DezadMessagesResponse>(messages));
        // The count is taken before the new requests, so that the wait below can expect exactly
        // two more, whatever earlier rounds have sent.
        const size_t earlierRequests = server.Routes().size();
        service.GetAllInAppMessages([&](const Text& reported) { reportedTexts.push_back(reported.Str()); });
        // The callback isn't called if the messages are still the same. This request is sent in the same
        // batch, so it is answered together with the other one.
        bool isOver = false;
        server.Network()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            TypedRequest<void>{NetworkRequestConfig::Get("last")}, [&](const auto&) { isOver = true; }));
        // Waiting for the reported text would hang in the second round, which reports nothing. The
        // marker's answer and the route count end the wait in each round.
        server.RunUntil([&] { return isOver && server.Routes().size() == earlierRequests + 2; });
    };
    requestMessages("Hello", "1");
    // The text and the version are both the same as before, so this round must add nothing to the
    // list.
    requestMessages("Hello", "1");
    requestMessages("Bye", "2");
    EXPECT_EQ(reportedTexts, (std::vector<std::string>{"Hello", "Bye"}));
}

TEST(CommonStates, AreReadFromTheirRegisteredProvider) {
    CommonStateService states;
    constexpr CommonState<int> luck{"Luck"};
    EXPECT_THROW(states.GetCommonState(luck), InvalidOperation);
    int currentLuck = 3;
    // The provider captures the variable by reference, so the later change from 3 to 4 shows
    // whether the service asks again or keeps an old value.
    states.RegisterProvider(luck, [&] { return currentLuck; });
    EXPECT_EQ(states.GetCommonState(luck), 3);
    currentLuck = 4;
    EXPECT_EQ(states.GetCommonState(luck), 4);
}
