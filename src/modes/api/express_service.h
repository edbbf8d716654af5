// The interface to express matches, which have a limited number of turns. Events of the server set the limit
// and the size of the board.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "match/core/api/game_modes.h"
#include "rules/play/api/enums/game.h"
#include "social/api/enums/friends.h"

namespace Lexaro {

struct LexaroExpressEventDto;

struct LexaroExpressEnabledEvent : SingletonEvent<LexaroExpressEnabledEvent> {};  // or disabled
// The service has a new current event.
struct LexaroExpressReceivedEvent : SingletonEvent<LexaroExpressReceivedEvent> {};
// The player has seen the current event.
struct LexaroExpressSeenEvent : SingletonEvent<LexaroExpressSeenEvent> {};

class ILexaroExpressService : public virtual IBaseService {
public:
    virtual bool FeatureEnabled() const = 0;
    // The player's default mode, or MODERN if that is express and the feature is disabled.
    virtual GameMode DefaultGameMode() const = 0;
    // Players whose default mode is express are offered opponents with the same mode.
    FriendTraits ModifyTraits(FriendTraits traits) const {
        return GameModeExtensions::NeedsExpressKey(DefaultGameMode())
            ? FriendTraits(int(traits) | int(FriendTraits::EXPRESS_ONLY))
            : traits;
    }

    // ---- The rules for a new express match ----

    // Calls back with null if there is no event.
    virtual void GetCurrentEvent(Answer<Ref<LexaroExpressEventDto>> callback, bool forceRefresh = false) = 0;
    virtual Text CurrentKey() const = 0;
    virtual int CurrentTurns() const = 0;  // turns for each player
    virtual int CurrentBoardSize() const = 0;
    // After each of these percentages of the turns, the player is told how many turns are left.
    virtual std::vector<int> ShowTurnsPercentages() const = 0;

    virtual bool GetShouldShowBurst() const = 0;  // the event has a tag that the player hasn't seen
    virtual void SetLastEventSeen(int eventId) = 0;
};

}
