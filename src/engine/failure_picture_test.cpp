// Saves a picture of the screen when a test fails. The environment variable LEXARO_FAILED names the folder;
// tools/tests sets it.
#include <iostream>

#include "engine/camera.h"
#include "engine/display.h"

namespace Engine {

namespace {

class FailurePicture : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo& test) override {
        std::string name = Concat(test.test_suite_name(), '.', test.name(), ".png");
        std::ranges::replace(name, '/', '-');
        _picture = std::filesystem::path(getenv("LEXARO_FAILED")) / name;
        // An exception destroys the screen before the failure is reported here. So RunningGame saves the
        // picture itself.
        setenv("LEXARO_FAILURE_PICTURE", _picture.c_str(), 1);
    }
    void OnTestPartResult(const testing::TestPartResult& result) override {
        if (!result.failed() || Camera::All().empty() || exists(_picture)) return;
        try {
            Display::SaveScreenshot(_picture);
        } catch (const std::exception& e) {
            std::cerr << "No picture of the failure: " << e.what() << "\n";
        }
    }

    std::filesystem::path _picture;
};

const bool listening = [] {
    if (getenv("LEXARO_FAILED")) testing::UnitTest::GetInstance()->listeners().Append(new FailurePicture);
    return true;
}();

}

}
