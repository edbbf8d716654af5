// Warnings that a charm is about to expire. Each Update replaces all that was scheduled before.
#pragma once
#include "metagame/api/charms_service.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class CharmsToastNotificationModule : public Tracked {
public:
    void Update(const ICharmsService::Charms& charms);
    void TellEnd(const OwnedCharmModel& charm);

private:
    void Schedule(const Ref<OwnedCharmModel>& charm);  // for the largest lead time that is still to come

    std::map<Ref<OwnedCharmModel>, TickerTimeout> _timers;
};

// On the device, for charms that still wait in the inbox.
class CharmsLocalNotificationModule {
public:
    void Update(ICharmsService::Charms inactiveCharms);

private:
    std::set<Text> _keys;
};

}
