// The size and shape of the screen as observables, for views that adapt their layout to it.
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/display_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

class ScreenSizeVM : public ObservableBehaviour {
public:
    void OnCreated() override;
    void OnDestroyed() override { _resizeConnection = {}; }
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    virtual void OnScreenResize();

    Observable<float> _aspectRatio;
    Observable<bool> _isPortraitTall;
    Observable<bool> _isLargeDevice;

private:
    // Screen files set these. Widths and heights are offset + size × multiplier.
    float _widthMultiplier = 1, _widthOffset = 0, _heightMultiplier = 1, _heightOffset = 0;
    Observable<float> _width, _height, _safeWidth, _safeHeight;
    Service<IDisplayService> _displayService;
    Connection _resizeConnection;
};

}
