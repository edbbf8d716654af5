/*
 * Checks the order in which BoardLeaveModule asks its conditions, and that a retry can succeed
 * after a refusal.
 */
#include "match/board/api/board_leave.h"

#include <gtest/gtest.h>

using namespace Lexaro;
using enum ELeaveBoardPriority;

TEST(BoardLeave, ConditionsAreCheckedByPriorityUntilOneRefuses) {
    BoardLeaveModule module;
    EXPECT_TRUE(module.CanLeaveBoard(nullptr));

    std::string checkOrder;
    // Notes that a condition was checked, and returns its result.
    const auto check = [&](char condition, bool result) {
        checkOrder += condition;
        return result;
    };
    bool mediumAgrees = false;
    BoardLeaveHelper low([&] { return check('l', true); }, LOW);
    BoardLeaveHelper medium([&] { return check('m', mediumAgrees); }, MEDIUM);
    BoardLeaveHelper high([&] { return check('h', true); }, HIGH);
    // Added from low to high, so the expected order can only come from sorting.
    for (auto* condition : {&low, &medium, &high}) module.AddBoardLeaveCondition(*condition);

    bool hasLeft = false;
    // Captures itself by reference, so each attempt passes on the same retry.
    Action<> leave = [&] { hasLeft = module.CanLeaveBoard(leave); };
    leave();
    EXPECT_EQ(checkOrder, "hm");
    EXPECT_FALSE(hasLeft);

    mediumAgrees = true;
    medium.LaunchRetryLeaveBoard();
    // The retry asks everyone again from the top: "hm" from the first attempt, then "hml".
    EXPECT_EQ(checkOrder, "hmhml");
    EXPECT_TRUE(hasLeft);
}
