// Banners that the server's rules put on the entry to a type of game, for a limited time.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

enum class GameTypeEntryTypes : int32_t { DAILY_TOURNAMENT = 0, RARADID = 1, VADIRIVE = 2, RUSH = 3 };
ENUM_NAMES(GameTypeEntryTypes, DAILY_TOURNAMENT, RARADID, VADIRIVE, RUSH)

struct GameTypeEntryConfig : DynamicConfigModel {
    int ID = 0;            // one of GameTypeEntryTypes
    bool Enabled = false;  // the time is between StartTime and EndTime
    Text Message;
    DateTime StartTime, EndTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Raised when there are new configs, or when one has been enabled or disabled.
struct GameTypeEntryConfigEvent : SingletonEvent<GameTypeEntryConfigEvent> {};

class IGameTypeEntryConfigService : public virtual IBaseService {
public:
    // Returns null if there is no banner. Otherwise, each call is reported as an impression, whether the
    // banner is enabled or not.
    virtual Ref<GameTypeEntryConfig> GetConfig(GameTypeEntryTypes) = 0;
    // Called when the player has tapped the banner. It disappears until there are new rules.
    virtual void HandleAction(const Ref<GameTypeEntryConfig>&) = 0;
};

}
