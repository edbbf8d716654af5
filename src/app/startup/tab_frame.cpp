#include "app/startup/tab_frame.h"

#include "engine/canvas.h"
#include "engine/hand.h"
#include "engine/input_field.h"
#include "engine/painter.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/binders/auto_scroll.h"
#include "framework/binders/key_tap.h"
#include "framework/binders/touch_manager.h"
#include "framework/mvvm/keystroke_event.h"
#include "framework/mvvm/main.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_service.h"

namespace Lexaro {

static bool AcceptsTaps(const Node& node) {
    auto* touch = node.Get<TouchManager>();
    return touch ? touch->IsActiveAndEnabled() && !touch->isDisabled : node.Get<InputField>() != nullptr;
}

static bool CanBeTapped(Node& node) {
    const auto hits = EventSystem::RaycastAll(Hand::Middle(node));
    Node* hit = hits.empty() ? nullptr : hits[0].component->node;
    while (hit && !AcceptsTaps(*hit)) hit = hit->Parent();
    return hit == &node;
}

// Tells whether the node can be tapped. If it is in a list, this scrolls it into view first.
static bool ScrollIntoReach(Node& node) {
    if (CanBeTapped(node)) return true;
    auto* list = node.GetInParents<ScrollRect>();
    if (!list || !list->content) return false;
    const Vec2 before = list->content->anchoredPosition;
    list->content->anchoredPosition = AutoScrollHelper{list, node.Rect()}.GetFinalPosition();
    if (CanBeTapped(node)) {
        list->Stop();
        return true;
    }
    list->content->anchoredPosition = before;
    return false;
}

// Destroys the frame when its button is disabled. A list reuses the views of rows that were scrolled out of
// sight, and the frame must not appear on another row.
struct EndsWithItsButton final : Component {
    void OnDisabled() override { node->Destroy(); }
};

// The number of open popups, and the name of the topmost. A page can take the place of another.
static std::pair<int, Text> CurrentPopups() {
    Service<IPopupsService> popups;
    return {popups->PopupCount(), popups->CurrentPopupName()};
}

void TabFrame::OnCreated() {
    // Before the popups service, which keeps all keys from later handlers while a popup is open.
    constexpr int beforePopups = 200;
    _tabKey = PriorityEvents<KeystrokeEvent>::Register(
        [this](KeystrokeEvent& e) {
            if (e.Keystroke.key != Key::Tab) return;
            const bool isBoardInFront =
                Service<ILexaroGameService>()->Game() && !Service<IPopupsService>()->IsPopupOpen();
            if (isBoardInFront) return;
            e.stopPropagation = true;
            MoveFrame(e.Keystroke.shift);
        },
        beforePopups);
}

void TabFrame::OnTick() {
    LeaveTextFieldByTab();
    if (!_frame) return;
    const bool isClick = std::ranges::any_of(
        Input::Events(), [](auto& e) { return e.kind == Input::Event::Down && e.pointer == Input::Mouse; });
    // If the popups have changed, one Enter too many must not buy something a second time.
    if (isClick || CurrentPopups() != _popups) Hide();
}

// A focused text field gets all keys. In a popup with several fields, it uses Tab to go to the next one. If
// it is the only field, Tab has no effect there, and this function lets it lead on to the buttons.
void TabFrame::LeaveTextFieldByTab() {
    auto* field = EventSystem::Selected();
    if (!field) return;
    // The frame must go. Otherwise, when Enter has ended the input, it would tap the field again.
    Hide();
    const bool hasStayed = _lastReached == field->node;
    _lastReached = field->node;
    const bool isTab = std::ranges::count(Input::Keystrokes(), Key::Tab, &Keystroke::key) > 0;
    if (!hasStayed || !isTab || !field->node->IsBelow(*Main::Instance()->popupsCanvas)) return;
    // Without a focused field, the key is raised as a KeystrokeEvent. Go then starts from this field.
    EventSystem::Select(nullptr);
    Input::ConsumeText();
}

void TabFrame::Hide() {
    if (auto frame = std::exchange(_frame, nullptr)) {
        HideTip(*frame->Parent());
        frame->Destroy();
    }
    _allKeys = {};
}

void TabFrame::MoveFrame(bool isBackward) {
    Hide();
    std::vector<Node*> targets;
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            root->Walk([&](Node& node) {
                if (node.ActiveSelf() && node.Rect() && AcceptsTaps(node)) targets.push_back(&node);
                return node.ActiveSelf();
            });
        }
    }
    if (isBackward) std::ranges::reverse(targets);
    if (auto at = std::ranges::find(targets, _lastReached.Get()); at != targets.end()) {
        std::ranges::rotate(targets, at + 1);
    }
    const auto next = std::ranges::find_if(targets, [](Node* node) { return ScrollIntoReach(*node); });
    if (next == targets.end()) return;
    _lastReached = *next;
    _popups = CurrentPopups();
    _frame = &Assets::Load<Template>("ui/common/TabFrame")->Instantiate(*next);
    _frame->Add<EndsWithItsButton>();
    auto& canvas = *_frame->Get<Canvas>();
    // An advert lies above all popups, and the frame must lie above the advert.
    if (const auto& root = canvas.Root(); *root.sortingLayer > *canvas.sortingLayer) {
        canvas.sortingLayer = *root.sortingLayer;
        canvas.sortingOrder = *root.sortingOrder;
    }
    ShowTip(*_lastReached);
    // Comes before the handlers of buttons that react to Enter themselves.
    _allKeys = PriorityEvents<KeystrokeEvent>::RegisterHighestPriority([this](KeystrokeEvent& e) {
        if (e.Keystroke.key == Key::Enter && _frame) {
            e.stopPropagation = TapByKey(*_lastReached);
        } else if (e.Keystroke.key != Key::Tab) {
            Hide();
        }
    });
}

}
