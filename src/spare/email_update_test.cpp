#include "spare/email_update.h"

#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "engine/device.h"

using namespace Lexaro;

struct EmailUpdate : testing::Test, RunningGame {
    // After signing in to another account, the client shows its coins only when it starts again.
    EmailUpdate() { allowsOtherBalance = true; }
};

TEST_F(EmailUpdate, SignsInToTheAccountThatHasTheAddress) {
    int passwordRequests = 0;
    // Returns the id of the account that the player has afterwards.
    auto updateEmail = [&] {
        std::optional<Ref<Error>> answer;
        auto askPassword = [&](auto signIn) {
            ++passwordRequests;
            signIn("seven tiles");
        };
        UpdateEmail(
            "ann@example.org", "seven tiles", askPassword, [&](const Ref<Error>& error) { answer = error; });
        WaitUntil([&] { return answer.has_value(); });
        EXPECT_FALSE(*answer);
        return Service<UserService>()->User->Id;
    };
    Start();
    const int annId = Service<UserService>()->User->Id;
    EXPECT_EQ(updateEmail(), annId);
    EXPECT_EQ(passwordRequests, 0);

    // A new device has a new account, which can't get the same address.
    Quit();
    std::filesystem::remove_all(Device::DataFolder());
    Start();
    EXPECT_NE(Service<UserService>()->User->Id, annId);
    EXPECT_EQ(updateEmail(), annId);
    EXPECT_EQ(passwordRequests, 1);
}
