// Reminds the player when an adventure begins or will end soon, and when the hearts are full. The reminder is
// a toast or, if the player has left the game, a notification of the device.
#pragma once
#include "modes/adventures/tree_climb_controller.h"

namespace Lexaro {

class AdventuresNotificationsModule {
public:
    AdventuresNotificationsModule(
        const AdventuresTreeclimbController& climb, const AdventuresHeartsModel& hearts);
    ~AdventuresNotificationsModule();

    void Setup();  // replaces all earlier reminders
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
