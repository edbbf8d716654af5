/*
 * Runs profile changes against a pretend server and counts the callbacks that get no error.
 */
#include "spare/profile_changes.h"

#include <gtest/gtest.h>

#include "platform/network/testing.h"

using namespace Kindrel;
using Testing::PretendServer;

TEST(ProfileChanges, OnlyChangedFieldsAreSent) {
    PretendServer server;
    Service<UserService> users;
    int successes = 0;
    auto countSuccess = [&](const Ref<Error>& error) {
        if (!error) ++successes;
    };
    // Nobody is signed in yet.
    EXPECT_THROW(UpdateProfile({.Name = "Ann"}, countSuccess), InvalidOperation);
    users->User = Make<DeviceUserDto>();
    users->User->Name = "Bob";
    UpdateProfile({}, countSuccess);
    // The empty change has called back already, without a run of the server.
    EXPECT_EQ(successes, 1);
    UpdateProfile({.Name = "Ann"}, countSuccess);
    server.RunUntil([&] { return successes == 2; });
    EXPECT_EQ(users->User->Name, "Ann");
    // The empty change sent nothing, so the first call is the one with the name.
    const Bytes sent = server.Calls().at(0).body;
    EXPECT_EQ(Serializers().Deserialize<UserUpdateRequest>(sent)->DisplayName, nullptr);

    users->User->UserPicture = Make<UserPicture>();
    UpdatePicture({1, 2, 3}, countSuccess);
    RemovePicture(countSuccess);
    server.RunUntil([&] { return successes == 4; });
    // Deleting must also clear the picture of the local user.
    EXPECT_FALSE(users->User->UserPicture);
}
