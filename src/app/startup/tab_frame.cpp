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

static bool HearsTaps(const Node& node) {
    auto* touch = node.Get<TouchManager>();
    return touch ? touch->IsActiveAndEnabled() && !touch->isDisabled : node.Get<InputField>() != nullptr;
}

static bool IsWithinReach(Node& node) {
    const auto hits = EventSystem::RaycastAll(Hand::Middle(node));
    Node* hit = hits.empty() ? nullptr : hits[0].component->node;
    while (hit && !HearsTaps(*hit)) hit = hit->Parent();
    return hit == &node;
}

static bool ComesWithinReach(Node& node) {
    if (IsWithinReach(node)) return true;
    auto* list = node.GetInParents<ScrollRect>();
    if (!list || !list->content) return false;
    const Vec2 before = list->content->anchoredPosition;
    list->content->anchoredPosition = AutoScrollHelper{list, node.Rect()}.GetFinalPosition();
    if (IsWithinReach(node)) return list->Stop(), true;
    list->content->anchoredPosition = before;
    return false;
}

// A list gives the view of a row that has left its window to another row: the frame doesn't go along.
struct EndsWithItsButton final : Component {
    void OnDisabled() override { node->Destroy(); }
};

// How many, and the topmost: a page may take another one's place.
static std::pair<int, Text> OpenPopups() {
    Service<IPopupsService> popups;
    return {popups->PopupCount(), popups->CurrentPopupName()};
}

void TabFrame::OnCreated() {
    constexpr int beforePopups = 200;  // an open one keeps all keys from whoever comes later
    _tab = PriorityEvents<KeystrokeEvent>::Register(
        [this](KeystrokeEvent& e) {
            if (e.Keystroke.key != Key::Tab ||
                (Service<ILexaroGameService>()->Game() && !Service<IPopupsService>()->IsPopupOpen())) {
                return;
            }
            e.stopPropagation = true;
            Go(e.Keystroke.shift);
        },
        beforePopups);
}

void TabFrame::OnTick() {
    LeaveField();
    if (!_frame) return;
    const bool isClick = std::ranges::any_of(
        Input::Events(), [](auto& e) { return e.kind == Input::Event::Down && e.pointer == Input::Mouse; });
    if (isClick || OpenPopups() != _popups) Hide();  // one Enter too many must not buy again
}

// One that is written in keeps all keys. Tab leads from it to the popup's next one, and from the only one on to the buttons.
void TabFrame::LeaveField() {
    auto* field = EventSystem::Selected();
    if (!field) return;
    Hide();  // or Enter would lead back into the field, in place of on from it
    const bool hasStayed = _at == field->node;
    _at = field->node;
    const bool isTab = std::ranges::count(Input::Keystrokes(), Key::Tab, &Keystroke::key) > 0;
    if (!hasStayed || !isTab || !field->node->IsBelow(*Main::Instance()->popupsCanvas)) return;
    EventSystem::Select(nullptr);  // so all others hear that key, too, and it leads on from here
    Input::TakeText();
}

void TabFrame::Hide() {
    if (auto frame = std::exchange(_frame, nullptr)) HideTip(*frame->Parent()), frame->Destroy();
    _others = {};
}

void TabFrame::Go(bool back) {
    Hide();
    std::vector<Node*> all;
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            root->Walk([&](Node& node) {
                if (node.ActiveSelf() && node.Rect() && HearsTaps(node)) all.push_back(&node);
                return node.ActiveSelf();
            });
        }
    }
    if (back) std::ranges::reverse(all);
    if (auto at = std::ranges::find(all, _at.Get()); at != all.end()) std::ranges::rotate(all, at + 1);
    const auto next = std::ranges::find_if(all, [](Node* node) { return ComesWithinReach(*node); });
    if (next == all.end()) return;
    _at = *next;
    _popups = OpenPopups();
    _frame = &Assets::Load<Template>("ui/common/TabFrame")->Instantiate(*next);
    _frame->Add<EndsWithItsButton>();
    auto& canvas = *_frame->Get<Canvas>();
    // an advert's: it lies above all popups
    if (const auto& root = canvas.Root(); *root.sortingLayer > *canvas.sortingLayer) {
        canvas.sortingLayer = *root.sortingLayer;
        canvas.sortingOrder = *root.sortingOrder;
    }
    ShowTip(*_at);
    // before any button's own Enter
    _others = PriorityEvents<KeystrokeEvent>::RegisterHighestPriority([this](KeystrokeEvent& e) {
        if (e.Keystroke.key == Key::Enter && _frame) {
            e.stopPropagation = TapByKey(*_at);
        } else if (e.Keystroke.key != Key::Tab) {
            Hide();
        }
    });
}

}
