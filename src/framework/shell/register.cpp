#include "framework/shell/register.h"

#include "engine/parts.h"
#include "framework/shell/meter_model.h"
#include "framework/shell/progress_model.h"
#include "framework/shell/timer_model.h"
#include "framework/shell/transition_vm.h"

namespace Harbix {

void RegisterShell() {
    Parts::Register<MeterVM>("MeterVM");
    Parts::Register<MilestoneVM>("MilestoneVM");
    Parts::Register<MilestonesListVM>("MilestonesListVM");
    Parts::Register<ProgressVM>("ProgressVM");
    Parts::Register<TimerVM>("TimerVM");
    Parts::Register<TransitionVM>("TransitionVM");
}

}
