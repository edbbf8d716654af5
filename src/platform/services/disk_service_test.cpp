/*
 * Runs the service on real files. Jobs finish in order, so waiting for the callback of a later job
 * also proves that the earlier ones are done.
 */
#include "platform/services/disk_service.h"

#include <gtest/gtest.h>

#include "platform/foundation/testing.h"

using namespace Harbix;

TEST(DiskService, KeepsFilesBelowItsFolder) {
    DiskService disk;
    std::optional<Bytes> read;
    int done = 0;
    // The count is the total since the start of the test, not the number of further callbacks.
    auto wait = [&](int count) { Testing::RunUntil([&] { return done >= count; }); };
    auto storeResult = [&](std::optional<Bytes> data) {
        ++done;
        read = std::move(data);
    };

    disk.SaveFile("pictures/a.png", AsBytes("old"));
    disk.SaveFile("pictures/a.png", AsBytes("new"), [&] { ++done; });
    disk.ReadFile("pictures/a.png", storeResult);
    // The first save has no callback, so these two are the second save and the read.
    wait(2);
    EXPECT_EQ(read, AsBytes("new"));
    EXPECT_TRUE(disk.IsAssetOnDisk("pictures/a.png"));

    disk.DeleteFile("pictures");
    disk.ReadFile("pictures/a.png", storeResult);
    wait(3);
    EXPECT_FALSE(read);

    // The exception comes from the call itself, so there is nothing to wait for. The last path
    // enters a folder and then climbs out past it.
    for (auto* path : {"../settings", "/etc/hostname", "a/../../b"}) {
        EXPECT_THROW(disk.SaveFile(path, {}), InvalidArgument) << path;
    }
}

TEST(DiskService, DeletesTheLeastRecentlyUsedFiles) {
    DiskService disk;
    // Begins a task and waits until it is done. The tasks before it are done then, too.
    auto completeTask = [](auto begin) {
        bool isDone = false;
        begin([&](auto&&...) { isDone = true; });
        Testing::RunUntil([&] { return isDone; });
    };

    for (const char* name : {"a", "b", "c", "d"}) {
        completeTask([&](auto done) { disk.SaveFile(Concat("pictures/", name), Bytes(100), done); });
    }
    // Reading makes "a" the newest file, which leaves "b" and "c" as the oldest.
    completeTask([&](auto done) { disk.ReadFile("pictures/a", done); });

    // The files take up 400 bytes, one less than this limit, so nothing is deleted.
    disk.TrimFolder("pictures", 401);
    // Reading a missing file serves only to wait for the trimming, which has no callback.
    completeTask([&](auto done) { disk.ReadFile("none", done); });
    EXPECT_TRUE(disk.IsAssetOnDisk("pictures/b"));

    disk.TrimFolder("pictures", 400);
    completeTask([&](auto done) { disk.ReadFile("none", done); });
    const std::pair<const char*, bool> cases[] = {
        {"pictures/a", true},
        {"pictures/b", false},
        {"pictures/c", false},
        {"pictures/d", true},
    };
    for (auto [name, isKept] : cases) {
        EXPECT_EQ(disk.IsAssetOnDisk(name), isKept) << name;
    }
    completeTask([&](auto done) { disk.DeleteFile("pictures", done); });
}
