/*
 * Checks how templates become nodes, with a small component, Bell, whose fields cover many kinds
 * of values and references. The fixture registers it before a test and unloads the scenes
 * afterwards. The `tower` text is built once directly and once through a copy, and ExpectWhole
 * examines both results. The other tests use short texts for rectangles, error messages and inner
 * templates, and files in a temporary folder for scenes.
 */
#include "engine/template.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "engine/app.h"
#include "engine/font.h"
#include "engine/parts.h"
#include "engine/register.h"
#include "engine/scene.h"

using namespace Engine;

namespace {

// An element of Bell's `links`. A file can write it as a list in the order of PART_FIELDS, as
// `tower` does, or as an object with names.
struct Link {
    Weak<Node> node;
    Text field;
    static void Describe(PartFields& f) {
        PART_FIELDS(f, Link, node, field);
        // Registers a check of the finished struct. Its error is expected with the element's place
        // in front, such as "links: [1]".
        f.Check(&Link::Checked);
    }
    void Checked() const {
        if (field == "unknown") throw FormatError("the view model has no such field");
    }
};
struct Bell : Component {
    // Small doesn't set the volume, so this 1 is what its "loaded 1" shows.
    Property<int> volume{this, 1};
    Property<Color> color{this};
    Vec2 size;
    Edges padding;
    Align side = Align::MiddleCenter;
    std::vector<bool> flags;
    std::vector<Link> links;
    Weak<Bell> next;
    Weak<RectTransform> frame;
    Ref<Template> row;
    ScreenEvent<int> rung;
    // A log of calls in their order. It isn't among the described fields, and a copied Bell is
    // expected to start with an empty one.
    std::vector<std::string> heard;

    void Ring(int times) { heard.push_back(Concat("ring ", times)); }
    void Stop() { heard.push_back("stop"); }
    void OnLoaded() override { heard.push_back(Concat("loaded ", *volume)); }

    static void Describe(PartFields& f) {
        PART_FIELDS(f, Bell, volume, color, size, padding, side, flags, links, next, frame, row, rung);
        // `rung` names methods as text, such as ":Bell.Ring", so they have to be registered under
        // these names.
        f.Method("Ring", &Bell::Ring);
        f.Method("Stop", &Bell::Stop);
    }
};

struct Templates : testing::Test {
    Templates() {
        RegisterEngine();
        REGISTER_PARTS(Bell);
    }
    // Trees made without a parent are roots of the active scene and would otherwise still be there
    // in the next test.
    ~Templates() override { Scene::UnloadAll(); }

    // The references run both ways: the root's Bell names nodes that come later in the text, and
    // Small's "/" leads back up. `rung` has three targets: one takes the raised number, one a
    // fixed 9, and one no argument.
    static constexpr const char* tower = R"({
        "name": "Tower", "rect": {"width": 200, "height": 100},
        "Bell": {
            "volume": 3, "color": "#ff0000 50%", "size": [4, 5], "padding": {"top": 6}, "side": "UpperLeft", "flags": [true, false],
            "next": "Top/Small", "frame": "Top", "row": {"node": "Top/Small"},
            "links": [["#Small", "_score"]],
            "rung": ["Top/Small:Bell.Ring", {"call": ":Bell.Ring", "arg": 9}, "Top/Small:Bell.Stop"]
        },
        "children": [{
            "name": "Top", "rect": {"top": 0, "height": 30},
            "children": [{"name": "Small", "rect": {"left": 5, "right": 15}, "rotation": 90, "Bell": {"next": "/"}}]
        }]
    })";

    // Can be called only once for a tree, because raising `rung` adds to the logs that it
    // compares.
    static void ExpectWhole(Node& root) {
        auto& bell = *root.Get<Bell>();
        auto& top = *root.Find("Top");
        auto& small = *root.Find("Top/Small");
        auto& smallBell = *small.Get<Bell>();
        EXPECT_EQ(*bell.volume, 3);
        EXPECT_EQ(*bell.color, (Color{1, 0, 0, 0.5f}));
        EXPECT_EQ(bell.size, (Vec2{4, 5}));
        EXPECT_EQ(bell.padding, (Edges{0, 0, 0, 6}));
        EXPECT_EQ(bell.side, Align::UpperLeft);
        EXPECT_EQ(bell.flags, (std::vector<bool>{true, false}));
        EXPECT_EQ(bell.next, &smallBell);
        EXPECT_EQ(smallBell.next, &bell);
        EXPECT_EQ(bell.frame, top.Rect());
        EXPECT_EQ(bell.links.at(0).node, &small);
        // An object with "node" gives a template that copies a live node, instead of one from a
        // file.
        EXPECT_EQ(bell.row->LiveNode(), &small);
        // Called once, after the fields were set.
        EXPECT_EQ(bell.heard, std::vector<std::string>{"loaded 3"});

        // Small rings with the raised 2 and then stops, while the root's own Bell gets the 9 from
        // the file.
        bell.rung.Raise(2);
        EXPECT_EQ(smallBell.heard, (std::vector<std::string>{"loaded 1", "ring 2", "stop"}));
        EXPECT_EQ(bell.heard.back(), "ring 9");

        // Top says nothing about its horizontal axis, so it is as wide as Tower. Small is 200 - 5
        // - 15 = 180 wide and fills Top's height.
        EXPECT_EQ(top.Rect()->Size(), (Vec2{200, 30}));
        EXPECT_EQ(small.Rect()->Size(), (Vec2{180, 30}));
        EXPECT_EQ(small.Place().rotation->z, 90);
    }
};

}

TEST_F(Templates, CreateNodesWithFieldsAndReferences) {
    auto& parent = Node::New("parent");
    auto& tree = Template::Parse(tower)->Instantiate(&parent);
    EXPECT_EQ(tree.Parent(), &parent);
    ExpectWhole(tree);
}

TEST_F(Templates, ACopiedTreeRefersToItsOwnNodes) {
    auto& first = Template::Parse(tower)->Instantiate();
    auto& copy = Instantiate(first);
    // A reference that still led to the first tree would now be lost, and ExpectWhole would
    // notice.
    first.DestroyNow();
    ExpectWhole(copy);
}

TEST_F(Templates, RectanglesAreReadFromEdgesAndSizes) {
    struct Case {
        const char* rect;
        Rect place;  // in a parent of 100 × 100, from its lower left corner
    };
    // An axis with only a size is centred: a height of 40 starts at (100 - 40) / 2 = 30, and a
    // width of 30 with an x of 7 at 50 + 7 - 15 = 42. Distances from the right count backwards:
    // 100 - 10 - 30 = 60. In the case with anchors, a single number stands for both coordinates.
    // The last case shows that a pivot alone doesn't move the rectangle.
    for (auto& [rect, place] : std::initializer_list<Case>{
             {"{}", {0, 0, 100, 100}},
             {R"({"left": 10, "right": 20, "height": 40})", {10, 30, 70, 40}},
             {R"({"left": 10, "width": 30, "bottom": 5})", {10, 5, 30, 95}},
             {R"({"right": 10, "width": 30, "top": 5, "height": 20})", {60, 75, 30, 20}},
             {R"({"width": 30, "x": 7, "height": 20, "y": -3})", {42, 37, 30, 20}},
             {R"({"anchorMin": [0.5, 0], "anchorMax": 1, "offsetMin": 0, "offsetMax": [-10, 0]})",
                 {50, 0, 40, 100}},
             {R"({"pivot": [0, 1], "width": 30, "height": 20})", {35, 40, 30, 20}},
         }) {
        auto& tree = Template::Parse(
            Concat(R"({"rect": {"width": 100, "height": 100}, "children": [{"rect": )", rect, "}]}"))
                         ->Instantiate();
        // The outer rectangle is centred on the world's origin, so its lower left corner lies at
        // (-50, -50).
        EXPECT_EQ(
            tree.Child(0).Rect()->WorldRect(), (Rect{place.x - 50, place.y - 50, place.width, place.height}))
            << rect;
        tree.DestroyNow();
    }
}

TEST_F(Templates, AFaultIsReportedWithItsPlaceAndLeavesNoNodes) {
    // A switch shared by the whole program. The end of the test turns it off again.
    Font::mustBeInstalled = true;
    struct Case {
        const char* node;
        const char* message;
    };
    // The root is called "Hall" like its file and the child "Node" by default, which gives the
    // paths. Some messages end after the place, because only a part of the report has to match.
    for (auto& [node, message] :
        std::initializer_list<Case>{
            {R"({"Bel": {}})", "Hall/Node: Bel: no component is called so"},
            {R"({"nam": 1})", "Hall/Node: nam: unknown key; names of components begin with a capital"},
            {R"({"Bell": {"loud": 1}})", "Hall/Node: Bell: loud: Bell has no such field"},
            {R"({"Bell": {"volume": "much"}})", "Hall/Node: Bell: volume: "},
            {R"({"Bell": {"side": "Up"}})", "Hall/Node: Bell: side: "},
            {R"({"Bell": {"color": "#12"}})", "Hall/Node: Bell: color: \"#12\" is no colour"},
            {R"({"Label": {"font": "Comic Sans"}})",
                "Hall/Node: Label: No installed font has a file called Comic Sans.ttf"},
            {R"({"Bell": {"next": "x/y"}})",
                "Hall/Node: Bell: next: there is no node \"x/y\" seen from Hall/Node"},
            {R"({"Bell": {"next": "/"}})", "Hall/Node: Bell: next: \"/\" is not what this field refers to"},
            {R"({"Bell": {"row": "rows/None"}})", "Hall/Node: Bell: row: there is no Template \"rows/None\""},
            {R"({"Bell": {"rung": ":Bell.Sing"}})",
                "Hall/Node: Bell: rung: \":Bell.Sing\": there is no such method"},
            {R"({"Bell": {"links": [{}, {"field": "unknown"}]}})",
                "Hall/Node: Bell: links: [1]: the view model has no such field"},
            {R"({"rect": {"left": 1, "right": 1, "width": 1}})",
                "Hall/Node: rect: two edges and a size are one too many"},
            {R"({"name": "a", "name": "b"})", "JSON: \"name\" stands twice"},
        }) {
        // Stays like this if nothing is thrown, so the comparison below fails for a text that is
        // wrongly accepted.
        std::string reported = "nothing";
        try {
            Template::Parse(Concat(R"({"children": [)", node, "]}"), "Hall", "houses.ab")->Instantiate();
        } catch (const FormatError& e) {
            reported = e.Message();
        }

        EXPECT_NE(reported.find(message), reported.npos) << node << "\n" << reported;
        // Many of these faults show up only after nodes and components were made, so this checks
        // that they are removed again.
        EXPECT_TRUE(Scene::Active().Roots().empty());
    }
    Font::mustBeInstalled = false;
    // The same font that was refused above is accepted now that the switch is off.
    const auto hall = Template::Parse(R"({"Label": {"font": "Comic Sans"}})", "Hall", "houses.ab");
    EXPECT_NO_THROW(hall->Instantiate()) << "Only the build refuses a missing font";
}

TEST_F(Templates, AFileMayHaveTemplatesOfItsOwn) {
    auto& list = Template::Parse(R"({
        "Bell": {"row": "Row"}, "children": [{"template": "Row", "name": "First", "Bell": {"volume": 2}}],
        "templates": {"Row": {"Bell": {"row": "Cell"}}, "Cell": {"name": "Cell"}}
    })")
                     ->Instantiate();
    // The node comes from "Row" but is found under the name that the outer file gives it. Its
    // volume is set from outside, too, as "Row" has none.
    auto& first = *list.Find("First")->Get<Bell>();
    EXPECT_EQ(*first.volume, 2);

    auto& row = list.Get<Bell>()->row->Instantiate(&list);
    // The tree of "Row" has no name, so its root is called like the inner template.
    EXPECT_EQ(row.name, "Row");
    // "Cell" is named inside "Row" but defined beside it, so the search has to cover the whole
    // file.
    EXPECT_EQ(row.Get<Bell>()->row->Instantiate().name, "Cell");
}

TEST_F(Templates, ScenesCanHaveSeveralRootsAndReportFailures) {
    // The process number keeps test runs at the same time out of each other's folders.
    auto folder = std::filesystem::path(testing::TempDir()) / Concat("halls", getpid());
    // Stage refers to another root of the same file, which works only if the fields are read after
    // both trees exist.
    WriteFile(folder / "Hall.json",
        R"([{"name": "Eye", "rect": false, "Bell": {}}, {"name": "Stage", "Bell": {"next": "//Eye"}}])");
    WriteFile(folder / "Broken.json", R"([{"name": "Eye"}, {"name": "Stage", "Bell": {"next": "//Ear"}}])");
    // Assets are then named by the archive without its ending, as in "test/halls/Hall".
    auto archive = Archive::Open("test/halls.ab", folder);

    Scene* hall = nullptr;
    int failed = 0;
    Scene::LoadAdditive("test/halls/Hall", [&](Scene* scene) { hall = scene; });
    // The three loads below are meant to fail, so their errors are swallowed until the reporter is
    // reset.
    MainThread::SetReporter([](std::string_view, const std::exception_ptr&) {});
    // A reference to a root that doesn't exist, a file that the archive lacks, and an archive that
    // isn't open. The callback is expected to get null for each.
    for (auto* name : {"test/halls/Broken", "test/halls/Missing", "nowhere/Hall"}) {
        Scene::LoadAdditive(name, [&](Scene* scene) { failed += !scene; });
    }
    // The callbacks write to local variables by reference, so the results are compared only after
    // this step.
    App::Step(0.1);
    MainThread::SetReporter(nullptr);
    std::filesystem::remove_all(folder);

    EXPECT_EQ(failed, 3);
    ASSERT_TRUE(hall);
    EXPECT_EQ(Scene::Named("Hall"), hall);
    // Only Hall is left: the failed scenes must not stay in the list.
    EXPECT_EQ(Scene::All().size(), 1u);
    EXPECT_EQ(hall->Find("Stage")->Get<Bell>()->next, hall->Find("Eye")->Get<Bell>());
}
