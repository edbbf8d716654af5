// A base for components that arrange their node by the size of the window. OnResize is called when the
// component is enabled and after each change. If there is no display service yet, the component waits for it.
#pragma once
#include "engine/component.h"
#include "framework/shell/api/display_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

// Whether two columns fit side by side.
inline bool IsWide(const IDisplayService& display) {
    return display.Width() >= display.Height() * 1.3f;
}

class ScreenFollower : public Component {
protected:
    virtual void OnResize(const IDisplayService& display) = 0;

private:
    void OnEnabled() override { Start(FollowWindow()); }
    void OnDisabled() override { _resized = {}; }
    Routine FollowWindow() {
        if (!HasDisplayService()) co_await Until(&HasDisplayService);
        _resized = _displayService->Resized.Connect([this] { OnResize(*_displayService.Get()); });
        OnResize(*_displayService.Get());
    }
    static bool HasDisplayService() { return CommonServiceFactory::ServiceRegistered<IDisplayService>(); }

    Service<IDisplayService> _displayService;
    Connection _resized;
};

}
