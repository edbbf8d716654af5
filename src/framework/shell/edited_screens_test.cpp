/*
 * Runs both searches on small screens written as JSON, replacing a piece of the source to make
 * each edit. The popup test covers lost actions, dead buttons and endless popups, the page test
 * the joining of messages, and the last one the texts. The features are registered first because
 * the searches find components' fields through their registered types.
 */
#include "framework/shell/edited_screens.h"

#include <gmock/gmock.h>

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "engine/display.h"
#include "engine/scene.h"
#include "platform/foundation/testing.h"
#include "all_features.h"

using namespace Harbix;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct EditedScreens : testing::Test {
    EditedScreens() { RegisterAllFeatures(); }
    ~EditedScreens() override {
        Scene::UnloadAll();
        Testing::Reset();
        Display::Close();
    }
};

}

TEST_F(EditedScreens, PopupsMustStayClosableAndKeepTheirActions) {
    // The buttons of the popup's frame are hidden, so the popup has its own.
    const std::string popup = R"({"name": "Leave", "template": "ui/common/PopupBody",
        "PopupContent": {"isAcceptButtonVisible": false, "isCancelButtonVisible": false, "disableCloseFromBlackout": true},
        "LayoutGroup": {"spacing": 20}, "children": [
            {"name": "Yes", "template": "ui/common/PopupButton",
             "TouchManagerClickBinder": {"_onClickObserver": ["/", "_onAcceptPopup"]}},
            {"name": "No", "template": "ui/common/PopupButton",
             "TouchManagerClickBinder": {"_onClickObserver": ["/", "_onCancelPopup"]}}
        ]})";
    const auto messagesAfter = [&](std::string_view from, std::string_view to) {
        return FindSpoiltParts("popups/Leave", ParseJson(popup), ParseJson(Replace(popup, from, to)));
    };

    // Yes now cancels as No does, and nothing accepts any more.
    EXPECT_THAT(messagesAfter("_onAcceptPopup", "_onCancelPopup"),
        ElementsAre(
            "Leave/Yes: this button now does the same as No, and no button does any more what this one did "
            "(_onAcceptPopup)"));
    // Both buttons use this template, so both go dead, yet the equal messages are joined into one.
    EXPECT_THAT(messagesAfter("ui/common/PopupButton", "ui/common/Button"),
        ElementsAre(HasSubstr("this button does nothing")));
    // Cuts the text off before the children and closes the object again, which leaves a popup with
    // neither its own buttons nor the frame's.
    const std::string withoutButtons = popup.substr(0, popup.find(", \"children\"")) + "}";
    EXPECT_THAT(FindSpoiltParts("popups/Leave", ParseJson(popup), ParseJson(withoutButtons)),
        ElementsAre("Leave: the player can no longer close this popup"));
    // A renamed button has a new path but keeps its action, so no action is lost.
    EXPECT_THAT(messagesAfter("\"Yes\"", "\"Sure\""), IsEmpty());
}

TEST_F(EditedScreens, MessagesThatSayTheSameAreJoined) {
    std::string page = R"({"name": "Page", "children": [)";
    for (const char* name : {"A", "B", "C", "D"}) {
        page += Concat(
            R"({"name": ")", name, R"(", "rect": {"left": 20, "width": 80, "height": 80}, "Image": {}},)");
    }
    // Overwrites the comma after the last child with the bracket that ends the list.
    page.back() = ']';
    page += '}';

    // "20" occurs only as the left edge of each picture, so the edit moves all four to 2000 and
    // leaves their sizes alone.
    const auto messages =
        FindSpoiltParts("lobby/Page", ParseJson(page), ParseJson(Replace(page, "20", "2000")));

    EXPECT_THAT(messages,
        ElementsAre("Page/A: this picture now lies outside the screen, or is cut off. The same is "
                    "true of Page/B and 2 more"));
}

TEST_F(EditedScreens, LongerTextsMustFit) {
    // The process number keeps runs at the same time out of each other's folder.
    const auto archives = std::filesystem::temp_directory_path() / Concat("edited-screens-", getpid());
    ASSERT_TRUE(WriteFile(archives / "lobby/Square.json", std::string_view(R"({
        "name": "Square", "rect": {"width": 80, "height": 80},
        "Label": {"fontSize": 30, "wrap": false},
        "LocalizedText": {"_content": ["SQUARE_DOUBLE_LETTER"]}
    })")));
    // OTHER grows as well, but no file contains its key, so it must not lead to a message.
    auto messagesFor = [&](const char* text) {
        return FindTooLongTexts(archives, ParseJson(R"({"SQUARE_DOUBLE_LETTER": "2B", "OTHER": "A"})"),
            ParseJson(Concat(
                R"({"SQUARE_DOUBLE_LETTER": ")", text, R"(", "OTHER": "A text that no screen shows"})")));
    };

    // Longer than "2B", so it is measured, but it still fits into the 80 units.
    EXPECT_THAT(messagesFor("2xB"), IsEmpty());
    EXPECT_THAT(messagesFor("Doppelter Buchstabe"),
        ElementsAre(
            testing::AllOf(testing::StartsWith("SQUARE_DOUBLE_LETTER: "), HasSubstr("lobby/Square.json"))));
    std::filesystem::remove_all(archives);
}
