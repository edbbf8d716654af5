// The interface to the leagues, in which players compete for trophies. Each week, the best players of a tier
// are promoted, and the last are demoted.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct LeagueModel;
struct LeaguesTierModel;

enum class LeagueState : int32_t { NONE = 0, INITIALIZING = 1, LOCKED = 2, ONGOING = 3, OVER = 4, ERROR = 5 };
ENUM_NAMES(LeagueState, NONE, INITIALIZING, LOCKED, ONGOING, OVER, ERROR)

// The state of the league or the standings have changed.
struct LeagueStatusUpdatedEvent : SingletonEvent<LeagueStatusUpdatedEvent> {};
// The league of a new week has become the current one.
struct LeagueJoinedEvent : SingletonEvent<LeagueJoinedEvent> {
    int TierId = 0;
};
// The player has seen the result of the last week.
struct LeagueRolloverFinishedEvent : SingletonEvent<LeagueRolloverFinishedEvent> {};

class ILeaguesService : public virtual IBaseService {
public:
    virtual LeagueState State() const = 0;  // OVER: the player hasn't seen the result yet
    virtual Ref<LeagueModel> CurrentLeague() const = 0;  // the same object until the client restarts
    // The player's tier in the new week, as soon as the server has told it. CurrentLeague() has the old tier
    // until the player has seen the result. May be null.
    virtual Ref<LeaguesTierModel> ReachedTier() const = 0;
    virtual void StartLeagueRollover() = 0;
    // Skips the tutorial about leagues if the current league is over.
    virtual void TryCompleteFTUE() = 0;
};

}
