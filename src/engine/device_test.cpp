/*
 * Checks how addresses are handed to the desktop, how links find their way back to this program,
 * and how paths look on the screen. The tests work with real files, processes and environment
 * variables: one puts its own xdg-open first in PATH, one reads the desktop entry that a
 * registration has written, and one changes HOME. PATH, HOME and XDG_DATA_HOME must be set
 * beforehand. PATH and HOME are put back, since later tests may run in the same process.
 */
#include <gtest/gtest.h>

#include "base/files.h"
#include "base/main_thread.h"
#include "engine/device.h"

using namespace Engine;

// xdg-open starts without an error, even if nothing can open the address. Only its exit status tells that.
TEST(OpenUrl, ReportsAddressesThatNothingCanOpen) {
    const auto folder = std::filesystem::path(testing::TempDir()) / Concat("open-url-", getpid());
    // Exits with 3 for mail addresses and with 0 for others. A process leads a session of its own
    // if its id equals the session's id. The file that tells this is made before ".done", so it
    // can be relied on once ".done" exists.
    WriteFile(folder / "xdg-open", AsBytes(R"(#!/bin/sh
case $1 in mailto:*) exit 3;; esac
read process name state parent group session rest </proc/self/stat
if [ $process = $session ]; then : >$0.has_own_session; fi
: >$0.done
)"));
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    // A copy, because setenv may invalidate what getenv has returned.
    const std::string path = std::getenv("PATH");
    setenv("PATH", Concat(folder.string(), ':', path).c_str(), true);

    std::vector<Text> failed;
    // The script would accept the file address, so its failure has to come from OpenUrl itself.
    for (const char* url : {"https://example.org", "mailto:anna@example.org", "file:///etc/passwd"}) {
        System::OpenUrl(url, [&failed, url] { failed.push_back(url); });
    }
    // Two failures and one finished script settle all three addresses.
    while (failed.size() < 2 || !std::filesystem::exists(folder / "xdg-open.done")) {
        MainThread::RunPostedWork();
        std::this_thread::yield();
    }

    const bool hasOwnSession = std::filesystem::exists(folder / "xdg-open.has_own_session");
    setenv("PATH", path.c_str(), true);
    std::filesystem::remove_all(folder);

    std::ranges::sort(failed);  // xdg-open may take any time
    EXPECT_EQ(failed, (std::vector<Text>{"file:///etc/passwd", "mailto:anna@example.org"}));
    EXPECT_TRUE(hasOwnSession) << "Closing the game's terminal would also end the browser";
}

TEST(Links, OpenTheProgramThatRegisteredForThem) {
    const auto folder = std::filesystem::path(std::getenv("XDG_DATA_HOME")) / "applications";
    System::RegisterForLinks("lexaroqz", R"(50% "$\)");
    // As if the desktop's tool, which makes this cache, had been missing.
    std::filesystem::remove(folder / "mimeinfo.cache");
    // The same registration again has to bring the cache back, even though the entry already
    // exists.
    System::RegisterForLinks("lexaroqz", R"(50% "$\)");

    EXPECT_TRUE(std::filesystem::exists(folder / "mimeinfo.cache"));
    const auto entry = ReadFile(folder / "lexaro.desktop");
    const auto program = std::filesystem::read_symlink("/proc/self/exe").string();
    ASSERT_TRUE(entry);
    EXPECT_NE(AsChars(*entry).find(Concat("\nExec=\"", program, R"(" --profile "50%% \\"\\$\\\\" %u)", '\n')),
        std::string::npos)
        << AsChars(*entry);
    EXPECT_NE(AsChars(*entry).find(Concat("\nTryExec=", program, '\n')), std::string::npos);
    EXPECT_NE(AsChars(*entry).find("\nMimeType=x-scheme-handler/lexaroqz;\n"), std::string::npos);

    // Quotes are only used if they are needed, because xdg-open doesn't understand them.
    if (program.find_first_of(" '&()") != program.npos) return;  // this path needs them
    System::RegisterForLinks("lexaroqz", "anna");
    const auto plainEntry = ReadFile(folder / "lexaro.desktop");
    ASSERT_TRUE(plainEntry);
    EXPECT_NE(
        AsChars(*plainEntry).find(Concat("\nExec=", program, " --profile anna %u\n")), std::string::npos)
        << AsChars(*plainEntry);
}

TEST(Paths, AreShownWithoutTheNameOfTheHomeFolder) {
    const std::string home = std::getenv("HOME");
    setenv("HOME", "/home/anna", true);
    // The second path only begins with the same letters, and the third has the home folder's path
    // in its middle. Neither may be shortened.
    const std::pair<const char*, const char*> cases[] = {
        {"/home/anna/Pictures/Lexaro 1.png", "~/Pictures/Lexaro 1.png"},
        {"/home/annabel/Pictures/Lexaro 1.png", "/home/annabel/Pictures/Lexaro 1.png"},
        {"/media/disk/home/anna/1.png", "/media/disk/home/anna/1.png"},
    };
    for (auto [path, shown] : cases) EXPECT_EQ(Device::PathToShow(path), shown);
    setenv("HOME", home.c_str(), true);
}
