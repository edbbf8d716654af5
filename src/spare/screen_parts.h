// What screens can be made of, and none of ours is.
#pragma once
#include "engine/pointer.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/expando.h"
#include "platform/foundation/domain_events.h"

namespace Harbix {

// For views that mind whether the blackout is up.
class PopupsServiceVM : public ObservableBehaviour {
protected:
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _isBlackoutVisible); }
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

// Whether the lobby lies hidden behind something, and needs not be drawn.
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

// Turns about the upright axis, steadily or as it is flicked.
class MeshDragToRotate final : public Component, public IDrag {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, MeshDragToRotate, _rotationSpeed, _rotationYOnEnable, _resetRotationOnEnable);
    }
    void OnBeginDrag(PointerEvent&) override { _isTouching = true; }
    void OnEndDrag(PointerEvent&) override { _isTouching = false; }
    void OnDrag(PointerEvent& event) override {
        _manualRotationSpeed = event.delta.x * _rotationSpeed;
        Turn();
    }

protected:
    void OnEnabled() override {
        if (_resetRotationOnEnable) Place()->rotation = Vec3(0, _rotationYOnEnable, 0);
        _manualRotationSpeed = -_rotationSpeed;
        _isTouching = false;
    }
    void OnTick() override {
        if (_isTouching) return;
        bool isFlicked = std::abs(_manualRotationSpeed) > _rotationSpeed;
        _manualRotationSpeed = isFlicked ? _manualRotationSpeed * 0.92f
            : _manualRotationSpeed > 0   ? _rotationSpeed
                                         : -_rotationSpeed;
        Turn();
    }

private:
    void Turn() { Place()->rotation -= Vec3(0, _manualRotationSpeed * Frame::Delta(), 0); }

    float _rotationSpeed = 25;  // degrees a second
    float _rotationYOnEnable = 5;
    bool _resetRotationOnEnable = true, _isTouching = false;
    float _manualRotationSpeed = 0;
};

}
