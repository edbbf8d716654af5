// Keeps the player's league. The players of a tier compete for trophies. At the end of each week, the best
// are promoted to the next tier, and the last are relegated.
#pragma once
#include "base/routine.h"
#include "engine/asset.h"
#include "engine/parts.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/popup_config.h"
#include "modes/api/league_models.h"
#include "modes/api/leagues_service.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/clock.h"
#include "rules/play/api/player_services.h"

namespace Lexaro {

struct LeagueLeaderboardResponse;
struct LeagueRolloverResponse;
struct LeagueTiersManifest;

struct LeagueTiersRepositoryR15 final : Asset {
    std::vector<LeagueTierTheme> Config;
    static void Describe(PartFields& f) { f.Field("_config", &LeagueTiersRepositoryR15::Config); }
};

inline constexpr const char* LEAGUE_VIEWS = "lobby/arenas/prefabs.ab";

// Opened before the rollover if there are trophies in the inbox: tells the player that they still count for
// the week that has ended.
struct LeagueOverConfig : PopupConfig {
    const int Trophies;
    const Action<> Callback;  // called when the popup has been closed or removed
    LeagueOverConfig(int trophies, Action<> callback)
        : PopupConfig("LeagueOverPopup", LEAGUE_VIEWS), Trophies(trophies), Callback(std::move(callback)) {}
};

// Shows how the week has ended. While this popup is open, the service's league is still the old one, with its
// final standings.
struct EndLeagueConfig : PopupConfig {
    const Text RewardInboxId;  // may be empty
    const Ref<LeaguesTierModel> NextTier;
    EndLeagueConfig(Text rewardInboxId, Ref<LeaguesTierModel> nextTier)
        : PopupConfig("EndLeaguePopupContent", LEAGUE_VIEWS),
          RewardInboxId(std::move(rewardInboxId)),
          NextTier(std::move(nextTier)) {}
};

struct LeagueOfPlayer {
    std::vector<Ref<LeaguesTierModel>> AvailableTiers;  // the lowest first
    Ref<LeagueModel> _league = Make<LeagueModel>();
    int _trophiesOwned = 0;  // at the last request for the table
    bool _requestingRollover = false, _forceDebugRollover = false;
    // The server's answer to the rollover. It is kept until the player has seen the result.
    Ref<LeagueRolloverResponse> _rolloverAnswer;
    bool _isOutcomeReported = false;
    TickerTimeout _openTimer;
    Routines _rolloverRoutines;
};

class LeaguesService final : public BaseService,
                             OfPlayer<LeagueOfPlayer>,
                             public ILeaguesService,
                             public ICommonLeagueService,
                             public Tracked {
public:
    LeagueState State() const override;
    Ref<LeagueModel> CurrentLeague() const override { return _league; }
    Ref<LeaguesTierModel> ReachedTier() const override;
    using LeagueOfPlayer::AvailableTiers;
    Ref<LeaguesTierModel> FindTier(int tierId) const;

    void UpdateLeaderboard();
    void OpenLeague();  // opens the table, or tells the player why there is none

    void StartLeagueRollover() override;
    void EndLeagueRollover();  // makes the new week the current one
    void TryCompleteFTUE() override;

    Ref<LeagueProgressionDto> GetCurrentTier(int) override { return _league->Status.Dto; }
    OrderedMap<int, Ref<LexaroLeagueTierDto>> GetAllTiers() override;

private:
    void Init() override;
    void SubscribeToEvents();
    void AddConsoleCommands();
    void LoadTiers();
    void CreateTiers(const LeagueTiersManifest& manifest);
    void ApplyStandings(const LeagueLeaderboardResponse& standings);
    void PublishStatus();
    void ScheduleNotification();

    void TryRollover();
    Routine RollOverOnceQuiet();
    bool IsRolloverSilent(int inboxTrophies) const;
    void RollOver(int inboxTrophies);
    void RequestEndLeagueData(bool isSilent);
    void OnRolloverReceived(const Ref<LeagueRolloverResponse>& answer, bool isSilent);
    void ShowOutcome();

    Ref<LeagueTiersRepositoryR15> _themes;
};

}
