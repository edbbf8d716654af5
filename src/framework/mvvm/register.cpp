#include "framework/mvvm/register.h"

#include "framework/mvvm/animation_event_vm.h"
#include "framework/mvvm/screen_size_vm.h"

namespace Harbix {

void RegisterMvvm() {
    Parts::Register<AnimationEventVM>("AnimationEventVM");
    Parts::Register<ScreenSizeVM>("ScreenSizeVM");
}

}
