#include "framework/mvvm/screen_size_vm.h"

#include "engine/parts.h"

namespace Harbix {

void ScreenSizeVM::Describe(PartFields& f) {
    f.Field("_widthMultiplier", &ScreenSizeVM::_widthMultiplier);
    f.Field("_widthOffset", &ScreenSizeVM::_widthOffset);
    f.Field("_heightMultiplier", &ScreenSizeVM::_heightMultiplier);
    f.Field("_heightOffset", &ScreenSizeVM::_heightOffset);
}

void ScreenSizeVM::Fields(ObservableBinder& binder) {
    binder.Field("_width", _width);
    binder.Field("_height", _height);
    binder.Field("_safeWidth", _safeWidth);
    binder.Field("_safeHeight", _safeHeight);
    binder.Field("_aspectRatio", _aspectRatio);
    binder.Field("_isPortraitTall", _isPortraitTall);
    binder.Field("_isLargeDevice", _isLargeDevice);
}

void ScreenSizeVM::OnCreated() {
    OnScreenResize();
    _resized = _displayService->Resized.Connect([this] { OnScreenResize(); });
}

void ScreenSizeVM::OnScreenResize() {
    auto display = _displayService.Get();
    auto safe = display->SafeArea();
    _isPortraitTall.Set(display->IsPortraitTall());
    _isLargeDevice.Set(display->IsLargeDevice());
    _width.Set(_widthOffset + display->Width() * _widthMultiplier);
    _height.Set(_heightOffset + display->Height() * _heightMultiplier);
    _safeWidth.Set(_widthOffset + safe.Width * _widthMultiplier);
    _safeHeight.Set(_heightOffset + safe.Height * _heightMultiplier);
    _aspectRatio.Set(display->AspectRatio());
}

}
