// Reminders that an adventure begins, that it ends soon, and that the hearts are full: a toast, or while the player is
// away, a notification of the device.
#pragma once
#include "modes/adventures/tree_climb_controller.h"

namespace Lexaro {

class AdventuresNotificationsModule {
public:
    AdventuresNotificationsModule(
        const AdventuresTreeclimbController& climb, const AdventuresHeartsModel& hearts);
    ~AdventuresNotificationsModule();

    void Setup();  // in place of all earlier ones
    void Clear();

private:
    class Reminder;
    void AddStart(const LexaroTreeClimbAdventuresDto& tree);
    void AddEnd(const LexaroTreeClimbAdventuresDto& tree);
    void ScheduleLivesFull();

    const AdventuresTreeclimbController& _climb;
    const AdventuresHeartsModel& _hearts;
    std::vector<std::unique_ptr<Reminder>> _reminders;
    std::unique_ptr<Reminder> _livesFull;
    Connections _connections;
};

}
