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
    std::vector<std::string> heard;
    auto ask = [&](const char* text, const char* version) {
        auto messages = Make<DezadMessagesResponse>();
        messages->Data = text;
        messages->Version = version;
        server.Answer("inappmessaging/messages", Response::Success<DezadMessagesResponse>(messages));
        const size_t asked = server.Routes().size();
        service.GetAllInAppMessages([&](const Text& told) { heard.push_back(told.Str()); });
        // The callback isn't called if the messages are still the same. This request is sent in the same
        // batch, so it is answered together with the other one.
        bool isOver = false;
        server.Network()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            TypedRequest<void>{NetworkRequestConfig::Get("last")}, [&](const auto&) { isOver = true; }));
        server.Run([&] { return isOver && server.Routes().size() == asked + 2; });
    };
    ask("Hello", "1");
    ask("Hello", "1");
    ask("Bye", "2");
    EXPECT_EQ(heard, (std::vector<std::string>{"Hello", "Bye"}));
}

TEST(CommonStates, AreReadFromTheirRegisteredProvider) {
    CommonStateService states;
    constexpr CommonState<int> luck{"Luck"};
    EXPECT_THROW(states.GetCommonState(luck), InvalidOperation);
    int now = 3;
    states.RegisterProvider(luck, [&] { return now; });
    EXPECT_EQ(states.GetCommonState(luck), 3);
    now = 4;
    EXPECT_EQ(states.GetCommonState(luck), 4);
}
