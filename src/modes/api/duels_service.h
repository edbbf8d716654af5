// The interface to duels, short matches in real time. Each win is a step up a ladder.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "match/summary/api/match_summary_enums.h"
#include "match/summary/api/mode_summary.h"

namespace Engine {
class Node;
}

namespace Lexaro {

struct LexaroPlayerData;

// Raised when the model of the current ladder has changed.
struct DuelsUpdatedEvent : SingletonEvent<DuelsUpdatedEvent> {};

struct DuelsMatchSummaryModel {
    Ref<LexaroPlayerData> Self, Opponent;
    Text ChatRoomId;
    MatchSummaryWinStates SummaryWinState{};
    Action<ViewBoardStatus> OnViewBoardStateChanged;
    Action<> OnChat, OnShare;
};

class IDuelsLeaderboardService : public virtual IBaseService {
public:
    virtual bool IsFree() const = 0;  // the player can begin a duel without waiting or paying
    virtual bool IsWon() const = 0;   // the player has reached the top, and the next ladder hasn't begun
    virtual void ResetNextEntryCooldown() = 0;
    virtual void RefreshCurrentDuels() = 0;
    virtual Ref<IModeSummary> ShowMatchSummary(const DuelsMatchSummaryModel&, Engine::Node& parent) = 0;
};

}
