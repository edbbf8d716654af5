// Resets the state of the program before the first test and after each one, so that no test can influence
// another, even if it has failed.
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/device.h"
#include "platform/foundation/testing.h"

namespace {

using Variables = std::map<std::string, std::string>;

Variables Environment() {
    Variables variables;
    for (char** entry = environ; *entry; ++entry) {
        const std::string text = *entry;
        const size_t nameEnd = text.find('=');
        variables[text.substr(0, nameEnd)] = text.substr(nameEnd + 1);
    }
    return variables;
}

void SetEnvironment(const Variables& variables) {
    for (auto& [name, value] : Environment()) {
        if (!variables.contains(name)) unsetenv(name.c_str());
    }
    for (auto& [name, value] : variables) {
        const char* current = getenv(name.c_str());
        if (!current || current != value) setenv(name.c_str(), value.c_str(), true);
    }
}

struct ResetAfterEachTest : testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest&) override {
        _environment = Environment();
        Kindrel::Testing::Reset();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        Kindrel::Testing::Reset();
        Engine::Device::SetNetwork(Engine::Reachability::LocalNetwork);
        SetEnvironment(_environment);
    }

    Variables _environment;
};

const bool installed = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new ResetAfterEachTest);
    return true;
}();

}
