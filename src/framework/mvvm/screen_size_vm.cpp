/*
 * Copies the display's measurements into observables on creation and again after each resize, so
 * that bound views follow the screen.
 */
#include "framework/mvvm/screen_size_vm.h"

#include "engine/parts.h"

namespace Harbix {

void ScreenSizeVM::Describe(PartFields& f) {
    PART_FIELDS(f, ScreenSizeVM, _widthMultiplier, _widthOffset, _heightMultiplier, _heightOffset);
}

void ScreenSizeVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(
        binder, _width, _height, _safeWidth, _safeHeight, _aspectRatio, _isPortraitTall, _isLargeDevice);
}

void ScreenSizeVM::OnCreated() {
    OnScreenResize();
    // The handler captures this, so OnDestroyed has to drop the connection.
    _resizeConnection = _displayService->Resized.Connect([this] { OnScreenResize(); });
}

void ScreenSizeVM::OnScreenResize() {
    auto display = _displayService.Get();
    auto safe = display->SafeArea();
    _isPortraitTall.Set(display->IsPortraitTall());
    _isLargeDevice.Set(display->IsLargeDevice());
    // With a multiplier of 0.5 and an offset of 20, a width of 1000 becomes 520. The safe sizes
    // use the same factors.
    _width.Set(_widthOffset + display->Width() * _widthMultiplier);
    _height.Set(_heightOffset + display->Height() * _heightMultiplier);
    _safeWidth.Set(_widthOffset + safe.Width * _widthMultiplier);
    _safeHeight.Set(_heightOffset + safe.Height * _heightMultiplier);
    _aspectRatio.Set(display->AspectRatio());
}

}
