/*
 * Checks that an Answer destroyed without a call reports false, and one already called stays
 * silent.
 */
#include "base/answer.h"

#include <gtest/gtest.h>

using namespace Base;

TEST(Answer, ReportsFailureIfDroppedWithoutACall) {
    std::vector<bool> answers;
    {
        Answer<bool> called([&](bool ok) { answers.push_back(ok); });
        called(true);
        Answer<bool> lost([&](bool ok) { answers.push_back(ok); });
    }
    // The destructor has only posted the failure.
    EXPECT_EQ(answers, std::vector<bool>{true});
    MainThread::RunPostedWork();
    EXPECT_EQ(answers, (std::vector<bool>{true, false}));
}
