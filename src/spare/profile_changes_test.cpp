#include "spare/profile_changes.h"

#include <gtest/gtest.h>

#include "platform/network/testing.h"

using namespace Kindrel;
using Testing::PretendServer;

TEST(ProfileChanges, OnlyChangedFieldsAreSent) {
    PretendServer server;
    Service<UserService> users;
    int answers = 0;
    auto hear = [&](const Ref<Error>& error) {
        if (!error) ++answers;
    };
    EXPECT_THROW(UpdateProfile({.Name = "Ann"}, hear), InvalidOperation);
    users->User = Make<DeviceUserDto>();
    users->User->Name = "Bob";
    UpdateProfile({}, hear);
    EXPECT_EQ(answers, 1);
    UpdateProfile({.Name = "Ann"}, hear);
    server.Run([&] { return answers == 2; });
    EXPECT_EQ(users->User->Name, "Ann");
    const Bytes sent = server.Calls().at(0).body;
    EXPECT_EQ(Serializers().Deserialize<UserUpdateRequest>(sent)->DisplayName, nullptr);

    users->User->UserPicture = Make<UserPicture>();
    UpdatePicture({1, 2, 3}, hear);
    RemovePicture(hear);
    server.Run([&] { return answers == 4; });
    EXPECT_FALSE(users->User->UserPicture);
}
