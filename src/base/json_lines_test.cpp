#include "base/json_lines.h"

#include <gtest/gtest.h>

#include "base/files.h"

using namespace Base;

TEST(JsonLines, FindsThePlaceWithWhichAMessageBegins) {
    constexpr std::string_view json = R"(// It's a comment, with "Levels": in it
{
    /* Another one,
       [which] is longer */
    "Levels": [
        {"Turns": 3, "Boards": [[1, 2], [
            3,
            4
        ]]},
        {'Turns': 'it\'s "4"', // }
         "Prize": null}
    ],
    "PrizeBox": {},
    "PrizeBox.Wood": {
        "Price": 5
    },
    "say \"hi\"": 1,
    "network": {"timeout": -1.5e3
    ,"retries": 1},
    "rules": [{"key": "first"},
        {"key": "second"}]
})";
    const struct {
        std::string_view message;
        size_t line;  // 0: none
    } cases[] = {
        {"Levels: it is empty", 5},
        {"Levels[0].Turns: too many", 6},
        {"Levels[0].Boards[1][1]: too high", 8},
        {"Levels[1]: it has no goal", 10},
        {"Levels[1].Prize: there is none", 11},
        {"Levels[1].Steps: it is missing", 10},
        {"Levels[1], Prize", 10},
        {"PrizeBox: it is empty", 13},
        {"PrizeBox.Wood.Price: too high", 15},
        {"[\"PrizeBox.Wood\"].Price: too high", 15},
        {"say \"hi\": why?", 17},
        {"network/retries: too few", 19},
        {"rules/second: unknown", 21},
        {"", 0},
        {"nobody reads this file", 0},
        {"Levels are missing", 0},
        {"LevelsOfOthers: there are none", 0},
    };
    for (auto& [message, line] : cases) EXPECT_EQ(LineOfPlace(json, message).value_or(0), line) << message;

    EXPECT_FALSE(LineOfPlace("{\"Levels\": [", "Levels: it is empty"));
    EXPECT_FALSE(LineOfPlace("", "Levels: it is empty"));
}

TEST(JsonLines, FindsNodesOfScreensByTheirNames) {
    constexpr std::string_view json = R"({
    "rect": {"width": 5},
    "templates": {"Row": {
        "Image": {"color": "gray"}}},
    "children": [
        {"name": "Body", "template": "ui/Page", "set": {
            "List/Title": {"Label": {"size": 30}}}},
        {"name": "Footer", "children": [
            {"name": "Close",
             "Label": {"text": "x"}}]}
    ]
})";
    EXPECT_EQ(LineOfPlace(json, "Lobby: rect: two edges and a size are one too many", "Lobby"), 2);
    EXPECT_EQ(LineOfPlace(json, "Row: Image: color: there is none", "Lobby"), 4);
    EXPECT_EQ(LineOfPlace(json, "Lobby/Body/List/Title: Label: size: too small", "Lobby"), 7);
    EXPECT_EQ(LineOfPlace(json, "Lobby/Footer/Close: Label: text: too short", "Lobby"), 10);
    EXPECT_EQ(LineOfPlace(json, "NameOfTemplate/Footer/Close: Label: text: too short", "Lobby"), 10);
    EXPECT_EQ(LineOfPlace(json, "Lobby/Footer/Open: Label: text: too short", "Lobby"), 8);
}

TEST(JsonLines, AddsTheLineToAMessage) {
    const auto folder = std::filesystem::temp_directory_path() / Concat("json-lines-", getpid());
    ASSERT_TRUE(WriteFile(folder / "a b/box.json", "{\n\"Wood\": 1,\n\n\"Wood\": 2}"));

    EXPECT_EQ(WithLine("a b/box.json: Wood: too cheap", folder), "a b/box.json, line 2: Wood: too cheap");
    EXPECT_EQ(WithLine("a b/box.json: JSON: \"Wood\" stands twice in one object", folder),
        "a b/box.json, line 4: JSON: \"Wood\" stands twice in one object");
    for (auto* message : {"a b/box.json: it is too small", "a b/none.json: Wood: too cheap", "no file"}) {
        EXPECT_EQ(WithLine(message, folder), message);
    }
    std::filesystem::remove_all(folder);
}
