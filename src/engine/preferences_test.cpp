/*
 * Checks that values keep their types when saved and loaded, that an unreadable file is set aside,
 * and that the shared preferences reach the disk on loss of focus and at shutdown. The last two
 * tests change the one Shared() object and read the result through a fresh one, so a value held
 * only in memory can't pass.
 */
#include <gtest/gtest.h>

#include "base/files.h"
#include "base/pool.h"
#include "engine/app.h"
#include "engine/device.h"
#include "engine/node.h"
#include "engine/preferences.h"
#include "engine/scene.h"

using namespace Engine;

TEST(Preferences, KeepTypesAndSurviveABrokenFile) {
    // The tests of several checkouts may run at the same time.
    auto folder = std::filesystem::path(testing::TempDir()) / Concat("preferences-test-", getpid());
    std::filesystem::create_directories(folder);
    auto file = folder / "p.json";
    {
        Preferences p(file);
        p.Set("int", 3);
        // A whole number, which must still be found as a float after loading.
        p.Set("float", 2.f);
        p.Set("text", "é\"");
        EXPECT_TRUE(p.Save());
        EXPECT_FALSE(p.HasUnsavedChanges());
    }

    Preferences p(file);
    EXPECT_EQ(p.GetInt("int"), 3);
    EXPECT_EQ(p.GetFloat("float"), 2);
    EXPECT_EQ(p.GetText("text"), "é\"");
    EXPECT_EQ(p.GetInt("text", 7), 7);

    // Without the closing brace, even the complete entry is dropped.
    WriteFile(file, AsBytes("{\"int\": 3"));
    Preferences broken(file);
    EXPECT_FALSE(broken.Has("int"));
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".broken"));

    // Otherwise the last check could pass because of the earlier broken file.
    std::filesystem::remove(file.string() + ".broken");
    std::filesystem::create_directories(file);  // a folder can't be read as a file
    EXPECT_FALSE(Preferences(file).Has("int"));
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".broken"));
    std::filesystem::remove_all(folder);
}

TEST(Preferences, AreSavedWhenTheWindowLosesFocus) {
    // Returns the value on disk, once everything is saved.
    auto savedCount = [] {
        while (!TryFinishPoolWork()) std::this_thread::yield();
        return Preferences(Device::DataFolder() / "preferences.json").GetInt("kept");
    };
    Preferences::Shared().Set("kept", savedCount() + 1);
    // Setting alone doesn't save: with 4 on disk, 5 is set, 4 is read here, and 5 only after the
    // focus is lost.
    int countBefore = savedCount();

    App::SetFocus(false);
    EXPECT_EQ(savedCount(), countBefore + 1);

    App::SetFocus(true);
}

TEST(Preferences, KeepValuesThatAreSetWhileTheProgramEnds) {
    struct Screen : Component {
        void OnDisabled() override { Preferences::Shared().Set("noted", "at the end"); }
    };
    // An earlier run may have left the value on disk.
    Preferences::Shared().Delete("noted");
    Node::New("Screen", Scene::Add("Notes")).Add<Screen>();

    App::ShutDown();
    EXPECT_EQ(Preferences(Device::DataFolder() / "preferences.json").GetText("noted"), "at the end");
}
