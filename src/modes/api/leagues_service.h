// Trophy leagues: each week the best of a tier rise, and the last sink.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct LeagueModel;
struct LeaguesTierModel;

enum class LeagueState : int32_t { NONE = 0, INITIALIZING = 1, LOCKED = 2, ONGOING = 3, OVER = 4, ERROR = 5 };

struct LeagueStatusUpdatedEvent : SingletonEvent<LeagueStatusUpdatedEvent> {};  // its state, or the standings
struct LeagueJoinedEvent : SingletonEvent<LeagueJoinedEvent> {  // a new week has been adopted
    int TierId = 0;
};
// the player has seen how the last one ended
struct LeagueRolloverFinishedEvent : SingletonEvent<LeagueRolloverFinishedEvent> {};

class ILeaguesService : public virtual IBaseService {
public:
    virtual LeagueState State() const = 0;  // OVER: its results are still to be shown
    virtual Ref<LeagueModel> CurrentLeague() const = 0;  // the same object until the client starts anew
    virtual Ref<LeaguesTierModel> ReachedTier() const = 0;  // also while that is still the one that has ended
    virtual void StartLeagueRollover() = 0;
    // the introduction to leagues has no sense while one is over
    virtual void TryCompleteFTUE() = 0;
};

}
