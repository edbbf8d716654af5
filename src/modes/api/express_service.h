// Express games: modern ones with a limit on their turns.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "match/core/api/game_modes.h"
#include "rules/play/api/enums/game.h"
#include "social/api/enums/friends.h"

namespace Lexaro {

struct LexaroExpressEventDto;

struct LexaroExpressEnabledEvent : SingletonEvent<LexaroExpressEnabledEvent> {};    // or disabled
// an event has become the current one
struct LexaroExpressReceivedEvent : SingletonEvent<LexaroExpressReceivedEvent> {};
struct LexaroExpressSeenEvent : SingletonEvent<LexaroExpressSeenEvent> {};

class ILexaroExpressService : public virtual IBaseService {
public:
    virtual bool FeatureEnabled() const = 0;
    // the player's, but EXPRESS only while there is such a thing
    virtual GameMode DefaultGameMode() const = 0;
    // Who plays express is offered others who do.
    FriendTraits ModifyTraits(FriendTraits traits) const {
        return GameModeExtensions::NeedsExpressKey(DefaultGameMode())
            ? FriendTraits(int(traits) | int(FriendTraits::EXPRESS_ONLY))
            : traits;
    }

    // ---- What a new game would be like ----

    // or null
    virtual void GetCurrentEvent(Answer<Ref<LexaroExpressEventDto>> callback, bool forceRefresh = false) = 0;
    virtual Text CurrentKey() const = 0;
    virtual int CurrentTurns() const = 0;  // for each player
    virtual int CurrentBoardSize() const = 0;
    // At how many percent of its turns a player is told how many are left.
    virtual std::vector<int> ShowTurnsPercentages() const = 0;

    virtual bool GetShouldShowBurst() const = 0;  // the event has a tag that the player hasn't seen
    virtual void SetLastEventSeen(int eventId) = 0;
};

}
