// Makes a test fail if a client or a server that ran in it has complained, for example about an error in its
// log. Also names the pictures of the client after the test.
#include "app/startup/testing.h"

#include "server/core/testing.h"

namespace {

struct Complaints : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo& test) override {
        Lexaro::RunningGame::NamePicturesAfter(Concat(test.test_suite_name(), '.', test.name()));
    }
    void OnTestEnd(const testing::TestInfo&) override {
        for (auto* all : {&Lexaro::RunningGame::complaints, &Lexaro::Server::Testing::complaints}) {
            for (auto& complaint : std::exchange(*all, {})) ADD_FAILURE() << complaint;
        }
    }
};

const bool installed = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new Complaints);
    return true;
}();

}
