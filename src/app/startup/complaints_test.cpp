// What a run of the whole client has left to object to fails its test.
#include "app/startup/testing.h"

namespace {

struct Complaints : testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        for (auto& complaint : std::exchange(Lexaro::RunningGame::complaints, {})) ADD_FAILURE() << complaint;
    }
};

const bool installed = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new Complaints);
    return true;
}();

}
