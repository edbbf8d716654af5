// Reminders of charms that are about to expire. Each call of Update replaces all scheduled reminders.
#pragma once
#include "metagame/api/charms_service.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

// Shows the reminders as toasts, while the program is running.
class CharmsToastNotificationModule : public Tracked {
public:
    void Update(const ICharmsService::Charms& charms);
    void ShowExpiredToast(const OwnedCharmModel& charm);

private:
    // Schedules the next toast. The settings tell how long before the end of a charm there are toasts.
    void ScheduleToast(const Ref<OwnedCharmModel>& charm);

    std::map<Ref<OwnedCharmModel>, TickerTimeout> _toastTimers;
};

// Schedules notifications of the desktop, for charms that are still in the inbox.
class CharmsLocalNotificationModule {
public:
    void Update(ICharmsService::Charms inactiveCharms);

private:
    std::set<Text> _scheduledKeys;  // the keys of the scheduled notifications
};

}
