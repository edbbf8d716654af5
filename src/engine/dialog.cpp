/*
 * Builds a dialog from a template and reports the player's choice through a callback. Show fills
 * in the texts and adds a Question to the dialog's node, which then waits for a click or a key.
 * The open questions share a list in the order in which they were enabled, and keys go to the last
 * one. Each way to answer ends in Close.
 */
#include "engine/dialog.h"

#include "engine/blurred_screen.h"
#include "engine/canvas.h"
#include "engine/player_attention.h"
#include "engine/image.h"
#include "engine/input.h"
#include "engine/label.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/template.h"

namespace Engine {

namespace {

// Names of nodes in the template. A name's position is also the index that `done` gets, so the
// order matters.
constexpr std::string_view ButtonNames[] = {"Accept", "Refuse", "Other"};
std::vector<Weak<Component>> openQuestions;  // the last one is in front and hears the keys

class Question final : public Component, public IPointerClick {
public:
    Answer<std::optional<size_t>> done;

    // Climbs from the node under the pointer to the dialog's own node, so a click on something
    // inside "Refuse" also gives 1. Clicks outside the buttons leave the dialog open.
    void OnPointerClick(PointerEvent& event) override {
        for (Node* over = event.over.Get(); over && over != node; over = over->Parent()) {
            auto* button = std::ranges::find(ButtonNames, over->name.View());
            if (button != std::end(ButtonNames)) return Close(button - ButtonNames);
        }
    }

protected:
    void OnEnabled() override { openQuestions.push_back(this); }
    void OnDisabled() override {
        std::erase_if(openQuestions, [this](auto& question) { return question == this; });
    }
    void OnTick() override {
        if (openQuestions.back() != this) return;
        const bool isEnterDown =
            std::ranges::find(Input::Keystrokes(), Key::Enter, &Keystroke::key) != Input::Keystrokes().end();
        if (isEnterDown) return Close(0);
        if (!Input::WasBackKeyPressed()) return;
        // Closing makes an older question the last in the list, and it could still tick in this
        // frame and take the same key press.
        Input::ConsumeBackKey();
        Close(std::nullopt);
    }

private:
    void Close(std::optional<size_t> chosen) {
        node->Destroy();
        node->SetActive(false);
        // Emptied before the call, so that no answer can be reported twice.
        std::exchange(done, nullptr)(chosen);
    }
};

}

void Dialog::Show(
    Text title, Text message, const std::vector<Text>& buttons, Answer<std::optional<size_t>> done) {
    if (buttons.size() > std::size(ButtonNames)) throw InvalidArgument("A dialog has three buttons at most");
    IgnoreHastyClicks();
    // Taken before the dialog exists, so that the dialog isn't in its own background.
    auto blurredScreen = BlurredScreen();
    Node& node = Assets::Load<Template>("ui/common/Dialog")->Instantiate();
    node.Find("Shade")->Get<RawImage>()->texture = blurredScreen;
    node.SurviveSceneChanges();
    auto showText = [&](std::string_view path, const Text& text) {
        Node& label = *node.FindDeep(path);
        label.SetActive(!text.Empty());
        label.GetFirstInChildren<Label>(true)->text = text;
    };
    showText("Title", title);
    showText("Message", message);
    // Goes through all three names, so that unused buttons are hidden: with two texts, "Other"
    // gets an empty one.
    for (size_t i = 0; i < std::size(ButtonNames); ++i) {
        showText(ButtonNames[i], i < buttons.size() ? buttons[i] : Text());
    }
    node.Add<Question>().done = std::move(done);
}

bool Dialog::IsOpen() {
    return !openQuestions.empty();
}

}
