/*
 * Registers the shell's components in a single call: first the shared views from the Lexaro
 * namespace, then the popups, loading screen, network views and view models of this folder.
 */
#include "framework/shell/register.h"

#include "engine/parts.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/high_fps_binder.h"
#include "framework/shell/loading_screen.h"
#include "framework/shell/meter_model.h"
#include "framework/shell/network_views.h"
#include "framework/shell/popup_blackout.h"
#include "framework/shell/progress_model.h"
#include "framework/shell/shared_views.h"
#include "framework/shell/timer_model.h"
#include "framework/shell/transition_vm.h"

namespace Harbix {

void RegisterShell() {
    Lexaro::RegisterSharedViews();
    // A new component has to join this list before screen files can name it.
    REGISTER_PARTS(Popup, PopupContent, DynamicGamePopupContent, PopupBlackoutComponent, LoadingScreenVM,
        NetworkHealthVM, ConnectionStatusVM, HighFPSBinder, MeterVM, MilestoneVM, MilestonesListVM,
        ProgressVM, TimerVM, TransitionVM);
}

}
