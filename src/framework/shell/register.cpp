#include "framework/shell/register.h"

#include "engine/parts.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/high_fps_binder.h"
#include "framework/shell/loading_screen.h"
#include "framework/shell/meter_model.h"
#include "framework/shell/popup_blackout.h"
#include "framework/shell/progress_model.h"
#include "framework/shell/shared_views.h"
#include "framework/shell/timer_model.h"
#include "framework/shell/transition_vm.h"

namespace Harbix {

void RegisterShell() {
    Lexaro::RegisterSharedViews();
    Parts::Register<Popup>("Popup");
    Parts::Register<PopupContent>("PopupContent");
    Parts::Register<DynamicGamePopupContent>("DynamicGamePopupContent");
    Parts::Register<PopupBlackoutComponent>("PopupBlackoutComponent");
    Parts::Register<PopupsServiceVM>("PopupsServiceVM");
    Parts::Register<LoadingScreenVM>("LoadingScreenVM");
    Parts::Register<HighFPSBinder>("HighFPSBinder");
    Parts::Register<MeterVM>("MeterVM");
    Parts::Register<MilestoneVM>("MilestoneVM");
    Parts::Register<MilestonesListVM>("MilestonesListVM");
    Parts::Register<ProgressVM>("ProgressVM");
    Parts::Register<TimerVM>("TimerVM");
    Parts::Register<TransitionVM>("TransitionVM");
}

}
