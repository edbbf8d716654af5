// Parts for screens. This game's screens don't use them.
#pragma once
#include "engine/pointer.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/expando.h"
#include "platform/foundation/domain_events.h"

namespace Harbix {

// Tells a screen whether the blackout, the dark layer behind popups, is visible.
class PopupsServiceVM : public ObservableBehaviour {
protected:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isBlackoutVisible); }
    void OnCreated() override {
        _connections +=
            DomainEvents::RegisterDomainEventHandler<PopupBlackoutFadeCompleteEvent>([this](auto& e) {
                _popupBlackoutIsUp = e.isVisible;
                Evaluate(e.isVisible);
            });
    }
    virtual void Evaluate(bool state) { _isBlackoutVisible.Set(state); }

    Observable<bool> _isBlackoutVisible;
    bool _popupBlackoutIsUp = false;
    Connections _connections;
};

// Tells whether something hides the lobby, so that it needn't be drawn: an expanded card or a popup's
// blackout. While the player moves between the lobby's panels, the lobby counts as visible.
class OccludingOverlayEventListenerVM final : public PopupsServiceVM {
    void OnCreated() override {
        PopupsServiceVM::OnCreated();
        _connections += DomainEvents::RegisterDomainEventHandler<ExpandoChangedEvent>(
            [this](auto& e) { Evaluate(e.Expando->CurrentState == Expando::State::EXPANDED); });
        _connections += DomainEvents::RegisterDomainEventHandler<LobbyPanelNavigationEvent>([this](auto& e) {
            _lobbyPanelNavigationInProgress =
                e.State == LobbyPanelNavigationEvent::NavigationState::NAVIGATION_STARTED;
            Update();
        });
    }
    void Evaluate(bool state) override {
        _shouldBlackout = state || _popupBlackoutIsUp;
        Update();
    }
    void Update() { _isBlackoutVisible.Set(_shouldBlackout && !_lobbyPanelNavigationInProgress); }
    bool _shouldBlackout = false, _lobbyPanelNavigationInProgress = false;
};

// Rotates a node around its vertical axis: steadily by itself, and as the player drags or flicks it.
class MeshDragToRotate final : public Component, public IDrag {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, MeshDragToRotate, _rotationSpeed, _rotationYOnEnable, _resetRotationOnEnable);
    }
    void OnBeginDrag(PointerEvent&) override { _isTouching = true; }
    void OnEndDrag(PointerEvent&) override { _isTouching = false; }
    void OnDrag(PointerEvent& event) override {
        _currentSpeed = event.delta.x * _rotationSpeed;
        Turn();
    }

protected:
    void OnEnabled() override {
        if (_resetRotationOnEnable) Place()->rotation = Vec3(0, _rotationYOnEnable, 0);
        _currentSpeed = -_rotationSpeed;
        _isTouching = false;
    }
    void OnTick() override {
        if (_isTouching) return;
        const bool isFlicked = std::abs(_currentSpeed) > _rotationSpeed;
        if (isFlicked) {
            _currentSpeed *= 0.92f;  // slows down to _rotationSpeed
        } else {
            _currentSpeed = _currentSpeed > 0 ? _rotationSpeed : -_rotationSpeed;
        }
        Turn();
    }

private:
    void Turn() { Place()->rotation -= Vec3(0, _currentSpeed * Frame::Delta(), 0); }

    float _rotationSpeed = 25;  // degrees per second
    float _rotationYOnEnable = 5;
    bool _resetRotationOnEnable = true, _isTouching = false;
    float _currentSpeed = 0;  // degrees per second; the sign is the direction
};

}
