#include "rules/modes/set_up_rules.h"

#include <gtest/gtest.h>

#include "platform/foundation/testing.h"

namespace fs = std::filesystem;

TEST(SetUpRules, FailsIfAFileIsMissing) {
    const fs::path folder = fs::temp_directory_path() / ("rules-" + std::to_string(getpid()));
    fs::copy("content/rules", folder, fs::copy_options::recursive);
    EXPECT_NO_THROW(Lexaro::SetUpRules(folder));
    for (auto* file : {"bad_words.txt", "unplayed_words/german.txt", "ai_tunings.json", "win_chances.txt",
             "bags/en-us.txt"}) {
        fs::rename(folder / file, folder / "away");
        EXPECT_THROW(Lexaro::SetUpRules(folder), Base::IoError) << file;
        fs::rename(folder / "away", folder / file);
    }
    fs::remove_all(folder);
    // Some files are read only when they are needed. Later tests need them, and the copied folder is gone.
    Lexaro::SetUpRules("content/rules");
}
