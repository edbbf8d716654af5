// Binders that react to touches, keys and the mouse.
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/label.h"
#include "engine/painter.h"
#include "engine/parts.h"
#include "engine/template.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/key_tap.h"
#include "framework/binders/register.h"
#include "framework/binders/touch_binder.h"
#include "framework/binders/touch_manager.h"
#include "framework/binders/ui_raycast.h"
#include "framework/mvvm/keystroke_event.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/popup_blackout.h"

namespace Harbix {

// ---- Where touches are caught ----

void UIRaycast::OnDraw(Painter& painter) {
    if (painter.IsPicking()) Graphic::OnDraw(painter);
}

bool UICircularRaycast::HitTest(Vec2 screen, const Engine::Camera& camera) const {
    auto& rect = node->Rect()->LocalRect();
    return (camera.ScreenToLocal(screen, *Place()) - rect.Center()).Length() <
        std::min(rect.width, rect.height) / 2;
}

bool KeyReaches(const Keystroke& key, Node& screen, Node& place) {
    const auto hits = EventSystem::RaycastAll(Hand::Middle(place));
    // The background of a popup that is closing doesn't keep typed text away.
    const auto first = std::ranges::find_if_not(hits, [&](auto& hit) {
        const auto* blackout =
            key.text.Empty() ? nullptr : hit.component->node->template Get<PopupBlackoutComponent>();
        return blackout && !blackout->IsVisible();
    });
    return first == hits.end() || first->component->node->IsBelow(screen);
}

bool TapByKey(Node& node) {
    const Vec2 middle = Hand::Middle(node);
    const auto hits = EventSystem::RaycastAll(middle);
    if (Input::IsPrimaryHeld() || hits.empty() || !hits[0].component->node->IsBelow(node)) return false;
    constexpr int finger = 99;  // an id that no real finger has
    Input::Post({Input::Event::Down, finger, middle});
    Input::Post({Input::Event::Up, finger, middle});
    return true;
}

bool IsUnderMouse(const Node& node) {
    const auto hits = EventSystem::RaycastAll(Input::MousePosition());
    return !hits.empty() && hits[0].component->node->IsBelow(node);
}

namespace {

class TouchManagerClickBinder final : public TouchBinder {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, TouchManagerClickBinder, _onClickObserver); }

private:
    void SubscribeTo(TouchManager& touch) override {
        Subscribe(touch.TouchUp, [this](auto& touch) { Invoke(_onClickObserver, touch); });
    }
    TouchObserver _onClickObserver;
};

// Makes a key tap the button, unless something covers the button.
class KeyBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, KeyBinder, _key, _quietSeconds); }

private:
    void OnEnabled() override {
        _lastKeyTime = Time::Unscaled();
        _previousFocus = EventSystem::Selected();
        _keys = PriorityEvents<KeystrokeEvent>::RegisterHighestPriority([this](KeystrokeEvent& e) {
            const double quietSeconds = Time::Unscaled() - std::exchange(_lastKeyTime, Time::Unscaled());
            const double neededQuiet = HasInterruptedWriting() ? 1 : _quietSeconds;
            if (e.Keystroke.key == _key && quietSeconds >= neededQuiet) {
                e.stopPropagation = TapByKey(*node);
            }
        });
    }
    void OnDisabled() override { _keys = {}; }
    // Whether the button's popup has opened while the player was writing in a text field outside it.
    bool HasInterruptedWriting() const {
        auto* popup = node->GetInParents<Popup>();
        return _previousFocus && popup && !_previousFocus->node->IsBelow(*popup->node);
    }

    Key _key = Key::Enter;
    // The key only counts if no other key was pressed in so many seconds before. Buttons that may appear
    // while the player is typing need this, because the next Enter isn't meant for them.
    float _quietSeconds = 0;
    double _lastKeyTime = 0;
    Weak<Component> _previousFocus;  // the text field that had the focus when the button appeared
    Connection _keys;
};

class TouchManagerHoldBinder final : public TouchBinder {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TouchManagerHoldBinder, _onHoldObserver, _onHoldCancelObserver);
    }

private:
    void SubscribeTo(TouchManager& touch) override {
        constexpr float halfAThumb = 32;
        touch.SetSensibility(halfAThumb);
        Subscribe(touch.TouchHold, [this](auto& touch) { Invoke(_onHoldObserver, touch); });
        Subscribe(touch.TouchHoldCanceled, [this](auto& touch) { Invoke(_onHoldCancelObserver, touch); });
    }
    TouchObserver _onHoldObserver, _onHoldCancelObserver;
};

// Calls the view model when the player touches the screen anywhere or presses a key.
class TouchAnywhereBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, TouchAnywhereBinder, _handler, _ignoreSelf); }

private:
    void OnTick() override {
        if (Input::Keystrokes().empty() && !Input::WasAnythingPressed()) return;
        if (!_ignoreSelf || !Input::WasPrimaryPressed() || !IsUnderMouse(*node)) _handler.InvokeAction();
    }
    ActionObserver _handler;
    bool _ignoreSelf = false;  // touches on this node don't count
};

// ---- Events with calls in screen files ----

class TouchManagerEvents final : public TouchBinder {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TouchManagerEvents, OnClick, OnTouch, OnEnter, OnExit, OnDrag, OnRelease);
    }

private:
    void SubscribeTo(TouchManager& touch) override {
        Subscribe(touch.TouchDown, [this](auto&) {
            _isMoving = false;
            OnTouch.Raise();
        });
        Subscribe(touch.TouchMove, [this](auto&) {
            _isMoving = true;
            OnDrag.Raise();
        });
        Subscribe(touch.TouchUp, [this](auto&) { (_isMoving ? OnRelease : OnClick).Raise(); });
        Subscribe(touch.TouchEnter, [this](auto&) { OnEnter.Raise(); });
        Subscribe(touch.TouchExit, [this](auto&) { OnExit.Raise(); });
    }
    ScreenEvent<> OnClick, OnTouch, OnEnter, OnExit, OnDrag, OnRelease;
    bool _isMoving = false;
};

// Sets after how many pixels a touch becomes a drag. Screens with a higher resolution need more pixels.
class DragCorrector final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, DragCorrector, baseTH, basePPI); }

private:
    void OnStarted() override {
        EventSystem::dragThreshold = float(baseTH * int(Screen::Dpi()) / std::max(basePPI, 1));
    }
    int baseTH = 6, basePPI = 210;  // baseTH: the number for a screen with basePPI pixels per inch
};

// Shows what an icon means while the mouse rests on it.
class MouseTip final : public Component, public IPointerEnter, public IPointerExit {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, MouseTip, _text, _textSource, _bubble); }
    // A tip that follows the mouse disappears when the player presses something or the mouse leaves the icon.
    // Otherwise it stays until Hide is called.
    void Show(bool followsMouse) {
        Hide();
        if (!_text.Empty()) _tipRoutine = Start(ShowBubble(followsMouse));
    }
    void Hide() {
        _tipRoutine.Stop();
        if (auto bubble = std::exchange(_openBubble, nullptr)) bubble->Destroy();
    }

private:
    void OnCreated() override {
        _textSource.Bind<LocalizableString>([this](const LocalizableString& text) { _text = text; });
    }
    void OnPointerEnter(PointerEvent& event) override {
        if (event.pointer == Input::Mouse) Show(true);
    }
    void OnPointerExit(PointerEvent&) override { Hide(); }
    void OnDisabled() override { Hide(); }
    Routine ShowBubble(bool followsMouse) {
        constexpr double restSeconds = 0.4;  // how long the mouse must rest on the icon
        const double showTime = Time::Unscaled() + restSeconds;
        co_await Until([showTime] { return Input::WasPrimaryPressed() || Time::Unscaled() >= showTime; });
        // A player who presses a button knows what it does. On other icons, a press shows the tip at once.
        if (Input::WasPrimaryPressed() && node->Get<TouchManager>()) co_return;
        // A page may have covered the icon in the meantime.
        if (followsMouse && !IsUnderMouse(*node)) co_return;
        _openBubble = &_bubble->Instantiate(node);
        _openBubble->GetFirstInChildren<Label>(true)->text = _text.Localize();
        co_await NextFrame();  // by then the tip has its size
        const auto bubble = _openBubble->Rect()->WorldRect();
        const auto screen = node->GetInParents<Canvas>()->Root().Rect()->WorldRect();
        // How far the tip reaches beyond the right edge of the screen, or below 0: beyond the left one.
        const float outside =
            std::max(0.f, bubble.Max().x - screen.Max().x) - std::max(0.f, screen.x - bubble.x);
        // If there is no room below the icon, the tip goes above it.
        const float above = bubble.y < screen.y ? Rect()->WorldRect().height + bubble.height : 0;
        _openBubble->Place().SetWorldPosition(_openBubble->Place().WorldPosition() + Vec3(-outside, above));
        if (!followsMouse) co_return;
        // The tip also goes when something covers the icon, such as a page.
        co_await Until([this] {
            return Input::WasPrimaryPressed() || Input::WasAnythingPressed() || !IsUnderMouse(*node);
        });
        if (auto bubble = std::exchange(_openBubble, nullptr)) bubble->Destroy();
    }

    LocalizableString _text;
    ObserverOf<LocalizableString> _textSource;  // replaces _text if it is linked
    Ref<Template> _bubble;
    Weak<Node> _openBubble;
    RoutineHandle _tipRoutine;
};

}

void ShowTip(Node& button) {
    if (auto* tip = button.Get<MouseTip>()) tip->Show(false);
}
void HideTip(Node& button) {
    if (auto* tip = button.Get<MouseTip>()) tip->Hide();
}

void RegisterTouchBinders() {
    REGISTER_PARTS(TouchManager, TouchManagerEvents, TouchManagerClickBinder, KeyBinder,
        TouchManagerHoldBinder, TouchAnywhereBinder, DragCorrector, MouseTip, UIRaycast, UICircularRaycast);
}

}
