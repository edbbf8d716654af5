/*
 * Writes three JSON files to a temporary folder and checks which line WithLine adds to messages
 * about them. A table pairs messages with lines, counted from 1 at the start of the raw string. A
 * last group of messages must come back unchanged. The line breaks inside the texts are part of
 * the test: adding or removing one shifts the expected numbers.
 */
#include "base/json_lines.h"

#include <gtest/gtest.h>

#include "base/files.h"

using namespace Base;

TEST(JsonLines, AreThoseOfThePlaceThatAMessageNames) {
    // The process number keeps test runs that overlap out of each other's folders.
    const auto folder = std::filesystem::temp_directory_path() / Concat("json-lines-", getpid());
    WriteFile(folder / "a b/levels.json", R"(// It's a comment, with "Levels": in it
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
        "Price": -1.5e3
    ,"Chance": 1}
})");
    WriteFile(folder / "Lobby.json", R"({
    "rect": {"width": 5},
    "templates": {"Row": {
        "Image": {"color": "gray"}}},
    "children": [
        {"name": "Body", "template": "ui/Page", "set": {
            "List/Title": {"Label": {"size": 30}}}},
        {"name": "Footer", "children": [
            {
             "name": "Close",
             "Label": {"text": "x"}}]}
    ]
})");
    WriteFile(folder / "broken.json", "{\"Levels\": [");
    const std::pair<std::string, size_t> cases[] = {
        {"a b/levels.json: Levels: it is empty", 5},
        {"a b/levels.json: Levels[0].Turns: too many", 6},
        {"a b/levels.json: Levels[0].Boards[1][1]: too high", 8},
        {"a b/levels.json: Levels[1]: it has no goal", 10},
        {"a b/levels.json: Levels[1].Prize: there is none", 11},
        {"a b/levels.json: Levels[1].Steps: it is missing", 10},
        {"a b/levels.json: PrizeBox: it is empty", 13},
        {"a b/levels.json: PrizeBox.Wood.Price: too high", 15},
        {"a b/levels.json: [\"PrizeBox.Wood\"].Chance: too high", 16},
        {"Lobby.json: Lobby: rect: two edges and a size are one too many", 2},
        {"Lobby.json: Row: Image: color: there is none", 4},
        {"Lobby.json: Lobby/Body/List/Title: Label: size: too small", 7},
        {"Lobby.json: Lobby/Footer/Close: Label: text: too short", 11},
        {"Lobby.json: Lobby/Footer/Open: Label: text: too short", 8},
    };
    for (auto& [message, line] : cases) {
        const size_t end = message.find(": ");
        EXPECT_EQ(
            WithLine(message, folder), Concat(message.substr(0, end), ", line ", line, message.substr(end)));
    }
    // In this order: no step leads anywhere, the file doesn't parse, the file doesn't exist, no
    // file is named.
    for (const char* message : {"a b/levels.json: nobody reads this file", "broken.json: Levels: it is empty",
             "none.json: Levels: it is empty", "no file"}) {
        EXPECT_EQ(WithLine(message, folder), message);
    }
    std::filesystem::remove_all(folder);
}
