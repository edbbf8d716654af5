#include <gtest/gtest.h>
#include <sys/stat.h>

#include "base/main_thread.h"
#include "engine/device.h"
#include "engine/one_window.h"

using namespace Engine;

TEST(OneWindow, ASecondStartHandsTheFirstItsLinkAndOthersHaveTheirOwn) {
    // Longer than a socket's path may be.
    auto folder = Device::DataFolder() / std::string(120, 'x'), other = Device::DataFolder() / "other";
    std::filesystem::create_directories(folder);
    std::filesystem::create_directories(other);
    std::string heard;
    {
        OneWindow first(folder);
        ASSERT_TRUE(first.IsFirst());
        EXPECT_TRUE(OneWindow(other).IsFirst());
        EXPECT_FALSE(OneWindow(folder, "lexaroqz://LEAGUES").IsFirst());
        MainThread::RunPosted();
        first.OnStartedAgain([&](const Text& link) { heard += Concat('[', link, ']'); });
        EXPECT_FALSE(OneWindow(folder).IsFirst());
        MainThread::RunPosted();
        EXPECT_EQ(heard, "[lexaroqz://LEAGUES][]");
        struct stat facts {};
        ASSERT_EQ(stat((folder / "window").c_str(), &facts), 0);
        EXPECT_EQ(facts.st_mode & 0777, 0700u);  // nobody else's
    }
    EXPECT_TRUE(OneWindow(folder).IsFirst());  // it is gone, and so is its claim
}

TEST(Device, ProfilesWhoseNamesDifferInAnyLetterHaveFoldersOfTheirOwn) {
    auto folder = [](const char* name) {
        Device::SetProfile(name);
        return Device::DataFolder();
    };
    auto old = folder("Jos__");
    std::filesystem::remove_all(old);
    EXPECT_NE(folder("José"), folder("Josè"));
    EXPECT_NE(folder("Анна"), folder("Инна"));
    EXPECT_EQ(folder("anna-2").filename(), "anna-2");

    // What was played before the names were told apart isn't lost.
    std::filesystem::remove_all(folder("José"));
    std::filesystem::create_directories(old / "kept");
    EXPECT_TRUE(std::filesystem::exists(folder("José") / "kept"));
    Device::SetProfile("player");
}
