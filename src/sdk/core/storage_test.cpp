/*
 * Checks on real files that a mount point can't be left through relative or absolute paths, and
 * that identifiers lead to separate folders.
 */
#include <gtest/gtest.h>

#include "engine/device.h"
#include "sdk/core/mount_point.h"
#include "sdk/core/native_info.h"

using namespace Corvane;

TEST(MountPoint, KeepsFilesInItsFolder) {
    // The process id keeps simultaneous runs apart.
    auto root = std::filesystem::temp_directory_path() / ("mount-point-" + std::to_string(getpid()));
    MountPoint files(root / "mine");
    EXPECT_TRUE(files.GetFiles().empty());

    files.WriteAllBytes("b.batch", "two");
    // A backslash separates folders too, as the listing below shows with "sub/a.txt".
    files.WriteAllBytes("sub\\a.txt", "one");
    files.MoveFile("b.batch", "c.batch");
    // The listing leaves out files in subfolders.
    EXPECT_EQ(files.GetFiles(), std::vector<Text>{"c.batch"});
    EXPECT_EQ(files.GetFiles("sub"), std::vector<Text>{"sub/a.txt"});
    EXPECT_EQ(files.ReadAllText("sub/../c.batch"), "two");
    EXPECT_TRUE(files.Exists(""));
    EXPECT_TRUE(files.Exists("sub/.."));
    EXPECT_FALSE(files.Exists("b.batch"));

    // This sibling's name begins with "mine". A check that only compared the beginnings of the
    // paths as text would take it for a part of the folder.
    MountPoint(root / "mine2").WriteAllBytes("secret", "x");
    for (auto outsidePath :
        {"../mine2/secret", "/etc/hosts", "sub/../../mine2/secret", "..", "..\\mine2\\secret"}) {
        EXPECT_THROW(files.ReadAllBytes(outsidePath), IoError) << outsidePath;
        EXPECT_THROW(files.DeleteFile(outsidePath), IoError) << outsidePath;
    }

    files.DeleteFile("c.batch");
    // Deleting a file that is already gone is no error, but reading it is.
    files.DeleteFile("c.batch");
    EXPECT_THROW(files.ReadAllBytes("c.batch"), IoError);
    std::filesystem::remove_all(root);
}

TEST(MountPoint, EachIdentifierHasItsOwnFolder) {
    auto path = [](auto storage, std::string_view name) {
        return storage(name).ConvertRelativeMountPointPathToFullPath("");
    };
    // The expected name is fixed here because files saved under it couldn't be found under
    // another.
    EXPECT_EQ(path(GetMountPointForLocalPersistentStorage, "abc"),
        Engine::Device::DataFolder() / "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_NE(path(GetMountPointForLocalPersistentStorage, "abc"),
        path(GetMountPointForLocalTemporaryStorage, "abc"));
    EXPECT_THROW(GetMountPointForLocalPersistentStorage(""), InvalidArgument);
}
