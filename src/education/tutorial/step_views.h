// What a tutorial's steps show. Each is a child of the tutorial's view, and fades in and out by itself.
#pragma once
#include "education/tutorial/ftue_model.h"
#include "framework/binders/ui_raycast.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/display_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// "Footer|Bar|Play": an active node anywhere, then children; null when there is none
Node* SearchPaths(const Text& lookUpObject);

class FtueTemplateVM : public ObservableBehaviour {
public:
    enum class State : int32_t { NONE = 0, OPEN = 1, CLOSED = 2, HIDDEN = 3 };  // CLOSED: on its way out

    void Hydrate(const FtueScriptStep& step);
    void Close();
    bool IsClosing() const { return _state == State::CLOSED; }
    float Presence() const { return _presence; }  // 0 to 1

protected:
    virtual bool Open(const FtueScriptStep&) { return true; }  // false when it has nothing to show
    virtual void OnHidden() {}
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _state); }
    void OnCreated() override;
    void OnTick() override;

private:
    Observable<State> _state;
    float _presence = 0;
};

// One that stands at a place on an object, or on the screen, and follows it.
class FtuePlacedVM : public FtueTemplateVM {
public:
    void Follow();  // once a frame
    bool HasTarget() const { return _target && _target->ActiveInHierarchy(); }

protected:
    bool Open(const FtueScriptStep& step) override;
    Engine::Rect Target();  // in the parent
    virtual bool CanStandAlone() const { return false; }  // on the screen, when there is no object

private:
    Vec2 Place();
    Vec2 FreePlace(const Engine::Rect& thing);

    Weak<Node> _target;
    Vec2 _anchor, _offset;
    bool _beside = false;
    // for which thing and screen it has chosen its place, being so large
    Engine::Rect _settledBeside, _settledIn;
    Vec2 _settledSize, _settled;
    Service<IDisplayService> _display;
};

// Characters and bubbles.
class FtueSpeechVM final : public FtuePlacedVM {
    void Fields(ObservableBinder& binder) override;
    bool Open(const FtueScriptStep& step) override;
    bool CanStandAlone() const override { return true; }

    Observable<LocalizableString> _text;
    Observable<BubbleFontSize> _fontSize;
    Observable<BubbleTailPosition> _tailPosition;
    Observable<FloatingCharacterPosition> _characterPosition;
    Observable<Ref<Template>> _characterTemplate;
    Observable<bool> _showButtons;
};

class FtuePointerVM final : public FtuePlacedVM {
    bool Open(const FtueScriptStep& step) override;
};

// A window in the overlay: the node's rectangle.
class FtueOverlayHighlightVM final : public FtuePlacedVM {
public:
    float CornerRadius() const;

private:
    void Fields(ObservableBinder& binder) override;
    bool Open(const FtueScriptStep& step) override;

    Observable<FtueHighlightShape> _shape;
};

// Dims the screen and keeps the pointer from it, except in its windows.
class FtueOverlay final : public Graphic {
public:
    struct Window {
        Engine::Rect place;
        float radius = 0;
        friend bool operator==(const Window&, const Window&) = default;
    };
    void SetWindows(std::vector<Window> windows);
    bool HitTest(Vec2 screen, const Camera& camera) const override;

private:
    void BuildMesh(VertexBuffer& mesh) override;
    std::vector<Window> _windows;
};

// Catches the tap that goes on to the next step, but none that is meant for what the overlay's windows show.
class FtueAnywhere final : public UIRaycast {
public:
    bool HitTest(Vec2 screen, const Camera& camera) const override;
};

void DrawOverTutorial(Node& node, int order);
Connection LiftOverTutorial(Node& node, int order, bool allowInteraction);  // until the connection goes

// Lifts objects over the overlay.
class FtueSortOrderVM final : public FtueTemplateVM {
    bool Open(const FtueScriptStep& step) override;
    void OnHidden() override { _highlightedObjects.clear(); }
    void OnDestroyed() override { OnHidden(); }

    std::map<Node*, Connection> _highlightedObjects;
};

}
