/*
 * Tests the checks for faulty screens and data files with two tables of small examples. The first
 * test builds each screen with Show and runs CheckScreen on it, and the second writes each example
 * to a JSON file and loads it through an Archive. Both store the message of a FormatError in
 * `found` and look for the expected part in it. If nothing is thrown, `found` stays empty, which
 * is what the correct examples expect.
 */
#include "framework/shell/screen_check.h"

#include "base/files.h"
#include "framework/binders/testing.h"

using namespace Harbix;
using testing::HasSubstr;

namespace {

using ScreenCheck = BinderTest;

}

// Correct examples stand beside faulty ones, so that a check that is too strict fails as well. The
// screens need an ObservableBehaviour at their root, since CheckScreen otherwise returns after
// comparing `_states` with `_properties`.
TEST_F(ScreenCheck, FindsWhatOnlyTheCompleteScreenShows) {
    // `screen` has the members of a node without the braces around them.
    const struct {
        const char* screen;
        const char* fault;  // empty: this screen is right
    } cases[] = {
        // OPTIONS_PLAYER_ID is "ID: {0}".
        {R"("Label": {}, "TextBinder": {"LocalizationKey": "OPTIONS_PLAYER_ID", "_localized": true,
                "_params": "@_text"})",
            ""},
        {R"("Label": {}, "TextBinder": {"LocalizationKey": "OPTIONS_PLAYER_ID", "_localized": true})",
            "the text OPTIONS_PLAYER_ID needs a value"},
        {R"("TouchManager": {}, "TouchManagerClickBinder": {"_onClickObserver": "@_done"})", ""},
        {R"("TouchManager": {}, "TouchManagerClickBinder": {})", "a click does nothing"},
        {R"("TouchManagerClickBinder": {"_onClickObserver": "@_done"})", "\"TouchManager\": {} is missing"},
        {R"("children": [{"name": "A", "active": false}, {"name": "B", "active": false}],
            "ActiveStateBinder": {"_dataSource": "@_flag", "_target": "A"})",
            ""},  // B may be switched off for good
        {R"("children": [{"name": "A", "active": false}, {"name": "A", "active": false}],
            "ActiveStateBinder": {"_dataSource": "@_flag", "_target": "A"})",
            "there are two of this name"},
        {R"("Image": {}, "MultipleImageStatesBinder": {"_dataSource": "@_number", "_states": [0, 1],
                "exposedProperties": ["Color"], "_properties": [{}, {}, {}]})",
            "_properties has 3 entries for the 2 _states"},
        {R"("children": [{"name": "A"}], "ActiveStateBinder": [
                {"_dataSource": "@_flag", "_target": "A"}, {"_dataSource": "@_number", "_target": "A"}])",
            "two ActiveStateBinders have the _target A"},
        {R"("children": [
                {"name": "A", "RevealBinder": {"_dataSource": "@_number", "_states": [1], "_target": "Page"},
                 "children": [{"name": "Page"}]},
                {"name": "A", "RevealBinder": {"_dataSource": "@_number", "_states": [2], "_target": "Page"},
                 "children": [{"name": "Page"}]},
                {"name": "Confetti", "RevealBinder": {"_dataSource": "@_number", "_states": [2], "_target": "Page"},
                 "children": [{"name": "Page"}]}])",
            ""},  // the second page has two layers
        {R"("children": [
                {"name": "A", "RevealBinder": {"_dataSource": "@_number", "_states": [1], "_target": "Page"},
                 "children": [{"name": "Page"}]},
                {"name": "A", "RevealBinder": {"_dataSource": "@_number", "_states": [1], "_target": "Page"},
                 "children": [{"name": "Page"}]}])",
            "two pages called A appear at once"},
    };
    for (auto& [description, fault] : cases) {
        Show(description);

        // Declared inside the loop, so that no message carries over from the case before.
        std::string found;
        try {
            CheckScreen(*screen);
        } catch (const FormatError& failure) {
            // Only FormatError counts as a finding. Any other exception leaves the loop and fails
            // the test.
            found = failure.what();
        }

        // Tests the first character, which is the terminating zero for an empty `fault`. A part of
        // the message is enough, so the path in front of it needn't be repeated in the table.
        if (*fault) {
            EXPECT_THAT(found, HasSubstr(fault)) << description;
        } else {
            EXPECT_EQ(found, "") << description;
        }
    }
}

// These files are checked when they are read.
TEST_F(ScreenCheck, DataThatCannotWorkIsRefused) {
    // `data` has the members that follow "$type", again without braces.
    const struct {
        const char* type;
        const char* data;
        const char* fault;  // empty: this file is right
    } cases[] = {
        {"FtueSequence",
            R"("Steps": [{"StepType": "BUBBLE"}, {"StepType": "BLOCKING", "ClickToContinue": true}])", ""},
        {"FtueSequence",
            R"("Steps": [{"StepType": "CHARACTER", "TemplateView": "FULLSCREEN"}, {"StepType": "BLOCKING"}])",
            ""},  // this character has a button
        {"FtueSequence", R"("Steps": [{"StepType": "BUBBLE"}, {"StepType": "BLOCKING"}])",
            "[1]: nothing ends this step"},
        {"FtueSequence",
            R"("Steps": [{"StepType": "HIGHLIGHT", "LookupObject": "PlayButton"}, {"StepType": "BLOCKING"}])",
            ""},  // ends when the player taps the button, and it disappears
        {"FtueSequence", R"("Steps": [{"StepType": "DELAY"}, {"StepType": "BUBBLE"}])",
            "the tutorial ends at once"},
        {"FtueConfiguration", R"("_sequences": [{"SequenceType": "DUELS", "Disabled": true}])", ""},
        {"FtueConfiguration", R"("_sequences": [{"SequenceType": "DUELS"}])",
            "DUELS never begins: it needs Explains"},
        {"FtueConfiguration",
            R"("_sequences": [{"SequenceType": "DUELS", "MinLevel": 7, "MaxLevel": 3, "Explains": [{"Text": ["OK"]}]}])",
            "its MinLevel, 7, is higher"},
        {"DLCDataCommon", R"("_hasLogoConfiguration": true)", "there is no _logoStaticPrefab"},
        {"LexaroToastConfig", R"("ToastTypes": ["H2H"])", "0 files for the 1 kinds"},
        {"ShowdownEmotes", R"("Emotes": [["COOL"], ["COOL"]])", "two rows are for COOL"},
        {"BoardSquareConfig", R"("_squares": [{"state": "DEFAULT"}])", "there is no row for DOUBLE_LETTER"},
    };
    // The process ID keeps test runs that happen at the same time out of each other's folder.
    const auto folder = std::filesystem::temp_directory_path() / Concat("screen-check-", getpid());
    std::filesystem::create_directories(folder);
    for (int number = 0; auto& [type, data, fault] : cases) {
        // Every case gets a file name of its own: File1, File2 and so on.
        const std::string name = Concat("File", ++number);
        // For the emotes, this writes {"$type": "ShowdownEmotes", "Emotes": [["COOL"], ["COOL"]]}.
        WriteFile(folder / (name + ".json"), Concat(R"({"$type": ")", type, "\", ", data, "}"));
        // Opened anew for each case, after its file has been written.
        const auto archive = Archive::Open("test.ab", folder);

        std::string found;
        try {
            // A correct file must also yield an object: a load that returns nothing fails here
            // even without an exception. For a faulty file, the exception skips this expectation,
            // and the message is checked below.
            EXPECT_TRUE(archive->Load(*Archive::TypeNamed(type), name));
        } catch (const FormatError& failure) {
            found = failure.what();
        }

        if (*fault) {
            EXPECT_THAT(found, HasSubstr(fault)) << data;
        } else {
            EXPECT_EQ(found, "") << data;
        }
    }
    // Failed EXPECT checks don't end the test, so the folder is removed after them too. An ASSERT
    // in the loop would skip this.
    std::filesystem::remove_all(folder);
}
