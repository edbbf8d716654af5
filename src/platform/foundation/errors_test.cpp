#include <gtest/gtest.h>

#include "platform/foundation/api/records/batches.h"
#include "platform/foundation/errors.h"

using namespace Kindrel;

TEST(Errors, ARowAlwaysGivesTheSameObject) {
    Ref<Error> error = Errors::General::Maintenance;
    EXPECT_EQ(error, Errors::General::Maintenance);
    EXPECT_EQ(error->ToString(), "-10: The service is currently under maintenance. Please try again later.");
    auto more = error->WithMessage("until noon");
    EXPECT_NE(more, Errors::General::Maintenance);
    EXPECT_TRUE(Errors::General::Maintenance.Is(more));
    EXPECT_TRUE(more->Message.Str().ends_with("later. - until noon"));
    EXPECT_EQ(error->WithMessage("")->Message, error->Message);
    EXPECT_FALSE(Errors::General::Maintenance.Is(nullptr));
}

TEST(Errors, MessagesContainTheirArguments) {
    auto error = Errors::DailyChests::DailyChestNotClaimable(2, 20240131, "standard", "locked");
    EXPECT_EQ(error->Message,
        "The requested standard daily chest with index 2 is not claimable for dateId 20240131: locked");
    EXPECT_EQ(error->ErrorCode, 97002);
}

TEST(Response, KeepsItsErrorWhenItIsConverted) {
    auto heartbeat = Make<HeartbeatResponse>();
    heartbeat->Version = "7";
    EXPECT_EQ(Response::Success<HeartbeatResponse>(heartbeat)->Version, "7");
    EXPECT_EQ(Response::Success<int>(5)->Data, 5);
    auto failed = Response::Failure<int>(Errors::Turns::NotYourTurn);
    EXPECT_FALSE(failed->IsSuccess);
    EXPECT_EQ(failed->Cast<Text>()->Error, Errors::Turns::NotYourTurn);
    EXPECT_FALSE(Response::Failure(nullptr)->WithoutData()->IsSuccess);
    EXPECT_EQ(Response::Success<int>(5)->Cast<int>()->Data, 0);
}
