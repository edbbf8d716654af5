// The views that the steps of a tutorial show, such as characters and bubbles. They are children of the
// FtueVM's node, and each fades in and out by itself.
#pragma once
#include "education/tutorial/ftue_model.h"
#include "framework/binders/ui_raycast.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/display_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// Returns the node at a path such as "Footer|Bar|Play": the first name is that of any active node, and each
// further one that of a child. Returns null if there is none.
Node* SearchPaths(const Text& lookUpObject);

class FtueTemplateVM : public ObservableBehaviour {
public:
    enum class State : int32_t { NONE = 0, OPEN = 1, CLOSED = 2, HIDDEN = 3 };  // CLOSED: it is fading out

    void Hydrate(const FtueScriptStep& step);
    void Close();
    bool IsClosing() const { return _state == State::CLOSED; }
    float Opacity() const { return _opacity; }  // 0 to 1

protected:
    virtual bool Open(const FtueScriptStep&) { return true; }  // returns false if there is nothing to show
    virtual void OnHidden() {}  // called when the view has faded out
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _state); }
    void OnCreated() override;
    void OnTick() override;

private:
    Observable<State> _state;
    float _opacity = 0;
};

// A view that has a place on or beside an object, or on the screen, and follows it.
class FtuePlacedVM : public FtueTemplateVM {
public:
    void FollowTarget();
    bool HasTarget() const { return _target && _target->ActiveInHierarchy(); }

protected:
    bool Open(const FtueScriptStep& step) override;
    Engine::Rect Target();  // in the coordinates of the parent
    virtual bool CanStandAlone() const { return false; }  // it is also shown if there is no such object

private:
    Vec2 ChoosePlace();
    Vec2 FindFreePlace(const Engine::Rect& thing);

    Weak<Node> _target;
    Vec2 _anchor, _offset;
    bool _beside = false;
    // What FindFreePlace has chosen last, and the object, the screen and the size for which it was chosen.
    Engine::Rect _lastObject, _lastScreen;
    Vec2 _lastSize, _lastFreePlace;
    Service<IDisplayService> _display;
};

// A character or a bubble that says something.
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

// A window in the overlay, through which an object can be seen. It covers the same rectangle as this node.
class FtueOverlayHighlightVM final : public FtuePlacedVM {
public:
    float CornerRadius() const;

private:
    void Fields(ObservableBinder& binder) override;
    bool Open(const FtueScriptStep& step) override;

    Observable<FtueHighlightShape> _shape;
};

// Dims the screen below and keeps taps away from it, except in the windows.
class FtueOverlay final : public Graphic {
public:
    struct Window {
        Engine::Rect place;
        float radius = 0;  // of the corners
        friend bool operator==(const Window&, const Window&) = default;
    };
    void SetWindows(std::vector<Window> windows);
    bool HitTest(Vec2 screen, const Camera& camera) const override;

private:
    void BuildMesh(VertexBuffer& mesh) override;
    std::vector<Window> _windows;
};

// Catches the tap that leads to the next step. Taps in the overlay's windows reach the screen below.
class FtueAnywhere final : public UIRaycast {
public:
    bool HitTest(Vec2 screen, const Camera& camera) const override;
};

// Draws the node above the tutorial. A higher order is drawn later.
void DrawOverTutorial(Node& node, int order);
// Does the same until the connection ends. Without `allowInteraction`, taps go through the node meanwhile.
Connection LiftOverTutorial(Node& node, int order, bool allowInteraction);

// Draws objects above the overlay while it is open.
class FtueSortOrderVM final : public FtueTemplateVM {
    bool Open(const FtueScriptStep& step) override;
    void OnHidden() override { _highlightedObjects.clear(); }
    void OnDestroyed() override { OnHidden(); }

    std::map<Node*, Connection> _highlightedObjects;
};

}
