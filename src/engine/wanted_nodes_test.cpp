/*
 * Tests the search for nodes with two small templates. Check sets the hook that Template::Check
 * calls for each tree, and so hands the trees to WantedNodes. Afterwards the tests ask which paths
 * were found.
 */
#include "engine/wanted_nodes.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/register.h"
#include "engine/scene.h"
#include "engine/template.h"

using namespace Engine;

namespace {

struct WantedNodesTest : testing::Test {
    WantedNodesTest() { RegisterEngine(); }
    ~WantedNodesTest() override {
        // The hook holds a reference to the test's own `wanted`, which is gone by now.
        onRootChecked = {};
        Scene::UnloadAll();
    }

    // Lets `wanted` look in a screen with a bar and a list, and in a card.
    static void Check(WantedNodes& wanted) {
        onRootChecked = [&](const Node& root, const Text& file) { wanted.LookIn(root, file); };
        Template::Parse(R"({"name": "Lobby", "children": [
            {"name": "Bar", "children": [{"name": "Play"}]},
            {"name": "List"}
        ]})",
            "Lobby2")
            ->Check();
        Template::Parse(R"({"name": "Node", "children": [{"name": "Price"}]})", "Card")->Check();
    }
};

}

TEST_F(WantedNodesTest, FindsWhatTheCodeAndTutorialsLookFor) {
    const struct {
        WantedNodes::Path path;
        bool isFound;
    } cases[] = {
        {{"Play"}, true},
        {{"Bar", "Play"}, true},
        {{"Lobby", "Bar", "Play"}, true},
        {{"Lobby2", "Bar"}, true},  // the name of the file
        {{"Start"}, false},
        {{"Bar", "Start"}, false},
        {{"List", "Play"}, false},
        {{"Lobby", "Play"}, false},
        // The running game adds cards to the list.
        {{"List", "Card", "Price"}, true},
        {{"List", "Card7", "Price"}, true},
        {{"List", "Card7", "Cost"}, false},
        {{"Bar", "Card"}, false},
    };
    std::vector<WantedNodes::Path> paths;
    for (auto& c : cases) paths.push_back(c.path);
    // Neither template has this name. "List" has no children, so its path can go on at the root of
    // the card, which may be called Card7. "Bar" has a child, so no card is expected there.
    WantedNodes wanted(paths, [](auto& name) { return name == "Card7"; });

    Check(wanted);
    for (size_t i = 0; i < paths.size(); ++i) {
        EXPECT_EQ(wanted.IsFound(i), cases[i].isFound) << "path " << i;
    }
}

TEST_F(WantedNodesTest, ForkedProcessesShareWhatTheyFind) {
    // Must be made before the fork, or the processes would have separate notes.
    WantedNodes wanted({{"Bar", "Play"}}, [](auto&) { return false; });

    if (fork() == 0) {
        Check(wanted);
        // Leaves at once, so that the child doesn't go on with the rest of the tests.
        _exit(0);
    }
    // Without this, the question could come before the child has looked.
    wait(nullptr);
    EXPECT_TRUE(wanted.IsFound(0));
}
