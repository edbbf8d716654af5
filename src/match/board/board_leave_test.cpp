#include "match/board/api/board_leave.h"

#include <gtest/gtest.h>

using namespace Lexaro;
using enum ELeaveBoardPriority;

TEST(BoardLeave, ConditionsAreCheckedByPriorityUntilOneRefuses) {
    BoardLeaveModule module;
    EXPECT_TRUE(module.CanLeaveBoard(nullptr));

    std::string asked;
    bool agrees = false;
    // Each condition notes that it was asked. The one in the middle refuses at first.
    BoardLeaveHelper low(
        [&] {
            asked += 'l';
            return true;
        },
        LOW);
    BoardLeaveHelper medium(
        [&] {
            asked += 'm';
            return agrees;
        },
        MEDIUM);
    BoardLeaveHelper high(
        [&] {
            asked += 'h';
            return true;
        },
        HIGH);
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
