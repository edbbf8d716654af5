#include <gtest/gtest.h>
#include <sys/stat.h>

#include <future>

#include "base/main_thread.h"
#include "base/wake.h"
#include "engine/app.h"
#include "engine/device.h"
#include "engine/one_window.h"

using namespace Engine;

TEST(OneWindow, ASecondStartPassesItsLinkToTheFirst) {
    // A socket's path can't be as long as this one.
    auto folder = Device::DataFolder() / std::string(120, 'x');
    auto other = Device::DataFolder() / "other";
    std::filesystem::create_directories(folder);
    std::filesystem::create_directories(other);
    std::string receivedLinks;
    // Acts as a second program that was started with this link. Returns whether it is the first one there.
    auto isFirst = [&](const std::string& link) {
        auto second = std::async(std::launch::async, [&] { return OneWindow(folder, link).IsFirst(); });
        while (second.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) {
            MainThread::RunPostedWork();
        }
        return second.get();
    };

    {
        OneWindow first(folder);
        ASSERT_TRUE(first.IsFirst());
        EXPECT_TRUE(OneWindow(other).IsFirst());

        EXPECT_FALSE(isFirst("lexaroqz://LEAGUES"));
        first.OnStartedAgain([&](const Text& link) { receivedLinks += Concat('[', link, ']'); });
        EXPECT_FALSE(isFirst(""));
        EXPECT_EQ(receivedLinks, "[lexaroqz://LEAGUES][]");

        struct stat facts{};
        ASSERT_EQ(stat((folder / "window").c_str(), &facts), 0);
        EXPECT_EQ(facts.st_mode & 0777, 0700u);  // only the owner may use it
    }
    EXPECT_FALSE(std::filesystem::exists(folder / "window"));
    // The first program has ended, so the next one is the first.
    EXPECT_TRUE(OneWindow(folder).IsFirst());
}

TEST(OneWindow, AProgramStartedDuringShutdownTakesOver) {
    static std::atomic<bool> hasCalled;
    const auto folder = Device::DataFolder();
    std::filesystem::create_directories(folder);
    auto first = std::make_unique<OneWindow>(folder);

    MainThread::RunPostedWork();  // makes this the main thread
    MainThread::SetWaker([] { hasCalled = true; });
    App::Quit();

    auto second = std::async(std::launch::async, [&] { return OneWindow(folder).IsFirst(); });
    while (!hasCalled) std::this_thread::yield();
    MainThread::SetWaker(nullptr);
    MainThread::RunPostedWork();
    first.reset();
    EXPECT_TRUE(second.get());
    App::ShutDown();
}

TEST(Device, ProfilesWithSimilarNamesHaveSeparateFolders) {
    auto folder = [](const char* name) {
        Device::SetProfile(name);
        return Device::DataFolder();
    };
    EXPECT_NE(folder("José"), folder("Josè"));
    EXPECT_NE(folder("Анна"), folder("Инна"));
    EXPECT_NE(folder("Anna B"), folder("Anna_B"));
    EXPECT_EQ(folder("anna-2").filename(), "anna-2");

    // A folder from the time before the names were told apart goes to the first profile that asks for it.
    for (auto [name, old] : {std::pair("José", "Jos__"), {"Anna_B", "Anna_B"}}) {
        const auto now = folder(name);
        std::filesystem::remove_all(now);
        std::filesystem::create_directories(now.parent_path() / old / "kept");
        EXPECT_TRUE(std::filesystem::exists(folder(name) / "kept")) << name;
    }
    Device::SetProfile("player");
}
