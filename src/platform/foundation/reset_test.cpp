// Every test of the program starts from nothing.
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
