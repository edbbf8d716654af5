/*
 * Registers three components in a single call, so that screen files can name them.
 */
#include "framework/mvvm/register.h"

#include "framework/mvvm/animation_event_vm.h"
#include "framework/mvvm/back_button_binder.h"
#include "framework/mvvm/screen_size_vm.h"

namespace Harbix {

void RegisterMvvm() {
    REGISTER_PARTS(AndroidBackButtonBinder, AnimationEventVM, ScreenSizeVM);
}

}
