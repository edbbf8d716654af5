// The history of the player's finished matches with a single opponent, as the server keeps it.
#pragma once
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/service_cache.h"
#include "metagame/api/player_model.h"
#include "platform/foundation/clock.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

void RegisterMatchHistory();         // the views
void RegisterMatchHistoryService();  // the service, its game card and its popup

struct MatchHistoryItemModel : ModelBase {
    enum class MatchState : int32_t { WIN = 0, LOSS = 1, DRAW = 2, CANCELLED = 3 };

    Text GameId;
    GameMode MatchGameMode;
    DateTime Date;  // of the last turn
    MatchState State;
    bool IsExpired;
    int MyScore, OpponentScore, OpponentID;

    MatchHistoryItemModel(const GameSummaryDto& game, int myId);

    // Puts the newest match first.
    int CompareTo(const MatchHistoryItemModel& other) const {
        return other.Date < Date ? -1 : other.Date > Date;
    }
    bool Equals(const MatchHistoryItemModel& other) const { return GameId == other.GameId; }
};
ENUM_NAMES(MatchHistoryItemModel::MatchState, WIN, LOSS, DRAW, CANCELLED)

// Raised after every load, including one that has failed.
struct MatchHistoryEvent : SingletonEvent<MatchHistoryEvent> {
    std::vector<Ref<MatchHistoryItemModel>> Matches;
    bool Failed = false;
};

struct HistoryOfPlayer {
    Text _openingGameId;      // the game that is being fetched
    int _openingCount = 0;  // number of attempts to open a match so far
    TickerTimeout _openingTimeout;
    Ref<HarbixGameHistory> _history;  // merged from all answers; null before the first one
};

class MatchHistoryService final : public CachedDataService<HarbixGameHistory>,
                                  OfPlayer<HistoryOfPlayer>,
                                  public Tracked {
public:
    void RefreshMatchHistoryGames();
    void OpenMatch(const Text& gameId);  // shows the final board and the result

private:
    void Init() override;
    Ref<IDiskCacheProxy> MakeCacheProxy() override;
    void OnLoad(const HarbixResponse<Ref<HarbixGameHistory>>& response,
        Harbix::ServiceCache<HarbixGameHistory>::Store store) override;
    void MergeHistory(const HarbixGameHistory& changes);
    std::vector<Ref<MatchHistoryItemModel>> Matches() const;

    void StopOpening();
};

}
