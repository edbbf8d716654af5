// Resets the state of the program before the first test and after each one, so that no test can influence
// another.
#include <gtest/gtest.h>

#include "platform/foundation/testing.h"

namespace {

struct ResetAfterEachTest : testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest&) override { Kindrel::Testing::Reset(); }
    void OnTestEnd(const testing::TestInfo&) override { Kindrel::Testing::Reset(); }
};

const bool installed = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new ResetAfterEachTest);
    return true;
}();

}
