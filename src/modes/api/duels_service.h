// Short matches in real time, whose winners climb a ladder.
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

struct DuelsUpdatedEvent : SingletonEvent<DuelsUpdatedEvent> {};  // the current ladder has changed in place

struct DuelsMatchSummaryModel {
    Ref<LexaroPlayerData> Self, Opponent;
    Text ChatRoomId;
    MatchSummaryWinStates SummaryWinState{};
    Action<ViewBoardStatus> OnViewBoardStateChanged;
    Action<> OnChat, OnShare;
};

class IDuelsLeaderboardService : public virtual IBaseService {
public:
    virtual bool IsFree() const = 0;  // there is a ladder, and nothing to wait for
    virtual void ResetNextEntryCooldown() = 0;
    virtual void RefreshCurrentDuels() = 0;
    virtual Ref<IModeSummary> ShowMatchSummary(const DuelsMatchSummaryModel&, Engine::Node& parent) = 0;
};

}
