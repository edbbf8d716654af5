// A banner that live operations put on the way into a type of game, for a time.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

enum class GameTypeEntryTypes : int32_t { DAILY_TOURNAMENT = 0, RARADID = 1, VADIRIVE = 2, RUSH = 3 };
ENUM_NAMES(GameTypeEntryTypes, DAILY_TOURNAMENT, RARADID, VADIRIVE, RUSH)

struct GameTypeEntryConfig : DynamicConfigModel {
    int ID = 0;            // one of GameTypeEntryTypes
    bool Enabled = false;  // its time is now
    Text Message;
    DateTime StartTime, EndTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameTypeEntryConfigEvent : SingletonEvent<GameTypeEntryConfigEvent> {};

class IGameTypeEntryConfigService : public virtual IBaseService {
public:
    virtual Ref<GameTypeEntryConfig> GetConfig(GameTypeEntryTypes) = 0;  // or null; counts as an impression
    // it was tapped, and is gone until the rules come anew
    virtual void HandleAction(const Ref<GameTypeEntryConfig>&) = 0;
};

}
