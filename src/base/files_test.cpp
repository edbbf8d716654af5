/*
 * Exercises the file functions in a folder of its own, named after the process id so that parallel
 * runs don't meet.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include "base/files.h"

using namespace Base;

TEST(Files, AreReplacedAsAWholeAndPathsCannotEscape) {
    auto folder = std::filesystem::path(testing::TempDir()) / Concat("files-test", getpid());
    std::filesystem::remove_all(folder);
    EXPECT_EQ(ReadFile(folder / "a"), std::nullopt);
    EXPECT_TRUE(WriteFile(folder / "deep/a", AsBytes("one")));
    EXPECT_TRUE(WriteFile(folder / "deep/a", AsBytes("")));
    EXPECT_EQ(ReadFile(folder / "deep/a"), Bytes());
    // deep/a is a file, so no folder can be made in its place.
    EXPECT_FALSE(WriteFile(folder / "deep/a/b", AsBytes("x")));
    // A single entry means that no temporary file was left behind.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder / "deep"), {}), 1);

    // Only pictures and the like are for others, too.
    using std::filesystem::perms;
    // A fixed mask makes the result predictable: 0666 without 022 is 0644.
    const mode_t oldMask = umask(022);
    EXPECT_TRUE(WriteFile(folder / "shared", AsBytes("x"), Readers::AsUsual));
    umask(oldMask);
    EXPECT_EQ(std::filesystem::status(folder / "shared").permissions(), perms(0644));
    EXPECT_EQ(std::filesystem::status(folder / "deep/a").permissions(), perms(0600));

    EXPECT_EQ(PathBelow("/r", "a/../b/c"), "/r/b/c");
    for (const char* out : {"", ".", "..", "../x", "a/../../r2/x", "/etc/hosts"}) {
        EXPECT_EQ(PathBelow("/r", out), std::nullopt) << out;
    }
    std::filesystem::remove_all(folder);
}
