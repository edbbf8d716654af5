/*
 * Starts the real program through a shell with the same profile name, first as two separate words
 * and then quoted as one, and checks that both starts use a single folder.
 */
#include <gtest/gtest.h>

#include "engine/device.h"

using namespace Lexaro;
namespace fs = std::filesystem;

// Starts the program, which creates the profile's folder and then finds that the link leads nowhere.
static void StartWithProfile(const std::string& name) {
    const fs::path program = fs::read_symlink("/proc/self/exe").parent_path() / "lexaro";
    const std::string command = Concat('\'', program.string(), "' --profile ", name,
        " lexaroqz://NOWHERE --screenshot never.png 2>/dev/null");
    EXPECT_NE(std::system(command.c_str()), 0);
}

TEST(CommandLine, AProfilesNameOfSeveralWordsNeedsNoQuotes) {
    const fs::path allProfiles = Device::DataFolder().parent_path();
    // Kept across both rounds: if the second start made a folder of another name, such as "Juan"
    // beside "Juan Carlos", the size would be 2.
    std::set<fs::path> foldersOfJuan;
    for (const char* name : {"Juan Carlos", "'Juan Carlos'"}) {
        StartWithProfile(name);
        for (auto& profile : fs::directory_iterator(allProfiles)) {
            const bool isJuans = profile.path().filename().string().starts_with("Juan");
            if (isJuans) foldersOfJuan.insert(profile);
        }
        EXPECT_EQ(foldersOfJuan.size(), 1u) << name;
    }
    for (auto& folder : foldersOfJuan) fs::remove_all(folder);
}
