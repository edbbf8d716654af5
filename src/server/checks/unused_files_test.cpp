/*
 * Plays three builds in a temporary folder: the first only makes the list, the second has new
 * pictures, and the third has nothing new and must be silent.
 */
#include "server/checks/unused_files.h"

#include <gmock/gmock.h>

#include "base/files.h"
#include "base/strings.h"

namespace Lexaro {

namespace fs = std::filesystem;

TEST(UnusedFiles, NewPicturesThatNoListNamesAreMentionedOnce) {
    const fs::path folder = fs::temp_directory_path() / Concat("unused-files-", getpid());
    const fs::path content = folder / "content", known = folder / "build/files.txt";
    const fs::path listed = content / "archives/listed", numbered = content / "archives/numbered";
    for (auto* name : {"sun", "moon", "star"}) ASSERT_TRUE(WriteFile(listed / Concat(name, ".svg"), name));
    // The game makes these names from numbers.
    for (int i = 0; i < 4; ++i) ASSERT_TRUE(WriteFile(numbered / Concat("page", i, ".svg"), "page"));
    ASSERT_TRUE(WriteFile(content / "server/list.json", R"(["sun", "moon", "star", "cloud"])"));
    ASSERT_TRUE(WriteFile(folder / "src/a.cpp", R"(Show("rain");)"));
    EXPECT_THAT(
        Server::FindUnusedFiles(content, known), testing::IsEmpty());  // nothing is new at the first build

    // list.json names cloud and a.cpp names rain, so only snow is nameless. Its older neighbours
    // sun, moon and star are all named, and three are just enough for a message.
    for (auto* name : {"cloud", "rain", "snow"}) ASSERT_TRUE(WriteFile(listed / Concat(name, ".svg"), name));
    // No file names page4, but none names page0 to page3 either, so it must not be mentioned.
    ASSERT_TRUE(WriteFile(numbered / "page4.svg", "page"));

    EXPECT_THAT(Server::FindUnusedFiles(content, known),
        testing::ElementsAre(
            testing::StartsWith("content/archives/listed/snow.svg: the game never uses it")));
    EXPECT_THAT(Server::FindUnusedFiles(content, known), testing::IsEmpty());
    fs::remove_all(folder);
}

}
