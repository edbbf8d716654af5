#include "match/board/api/board_leave.h"

#include <gtest/gtest.h>

using namespace Lexaro;
using enum ELeaveBoardPriority;

TEST(BoardLeave, ConditionsAreAskedByPriorityUntilOneRefusesAndItMayTryAgain) {
    BoardLeaveModule module;
    EXPECT_TRUE(module.CanLeaveBoard(nullptr));

    std::string asked;
    bool agrees = false;
    BoardLeaveHelper low([&] { return asked += 'l', true; }, LOW),
        medium([&] { return asked += 'm', agrees; }, MEDIUM), high([&] { return asked += 'h', true; }, HIGH);
    for (auto* condition : {&low, &medium, &high}) module.AddBoardLeaveCondition(*condition);
    bool hasLeft = false;
    Action<> leave = [&] { hasLeft = module.CanLeaveBoard(leave); };
    leave();
    EXPECT_EQ(asked, "hm");
    EXPECT_FALSE(hasLeft);

    agrees = true;
    medium.LaunchRetryLeaveBoard();
    EXPECT_EQ(asked, "hmhml");
    EXPECT_TRUE(hasLeft);
}
