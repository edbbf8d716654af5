// "Trophies" are the points of the leagues: each week the best of a tier rise, and the last sink.
#pragma once
#include "engine/asset.h"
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

// Before the rollover: so many trophies wait in the inbox, and count all the same.
struct LeagueOverConfig : PopupConfig {
    const int Trophies;
    const Action<> Callback;  // however it is closed
    LeagueOverConfig(int trophies, Action<> callback)
        : PopupConfig("LeagueOverPopup", LEAGUE_VIEWS), Trophies(trophies), Callback(std::move(callback)) {}
};

// The service's league is still the one that has ended, with its final standings.
struct EndLeagueConfig : PopupConfig {
    const Text RewardInboxId;  // may be empty
    const Ref<LeaguesTierModel> NextTier;
    EndLeagueConfig(Text rewardInboxId, Ref<LeaguesTierModel> nextTier)
        : PopupConfig("EndLeaguePopupContent", LEAGUE_VIEWS),
          RewardInboxId(std::move(rewardInboxId)),
          NextTier(std::move(nextTier)) {}
};

struct LeagueOfPlayer {
    std::vector<Ref<LeaguesTierModel>> AvailableTiers;  // from the lowest
    Ref<LeagueModel> _league = Make<LeagueModel>();
    int _trophiesOwned = 0;                  // when the table was last asked for
    bool _requestingRollover = false, _forceDebugRollover = false;
    Ref<LeagueRolloverResponse> _rollover;   // from the server's answer until the new week is adopted
    bool _isOutcomeReported = false;
    TickerTimeout _opening;
    Routines _waiting;
    Connections _connections;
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
    void OpenLeague();  // its table; or what else is due: why it is locked, how it has ended

    void StartLeagueRollover() override;
    void EndLeagueRollover();  // the new week becomes the current one
    void TryCompleteFTUE() override;

    Ref<LeagueProgressionDto> GetCurrentTier(int) override { return _league->Status.Dto; }
    OrderedMap<int, Ref<LexaroLeagueTierDto>> GetAllTiers() override;

private:
    void Init() override;
    void Listen();
    void AddConsoleCommands();
    void LoadTiers();
    void MakeTiers(const LeagueTiersManifest& manifest);
    void Apply(const LeagueLeaderboardResponse& standings);
    void Publish();
    void ScheduleNotification() const;

    void TryRollover();
    Routine RollOverOnceQuiet();
    bool IsSilent(int inboxTrophies) const;
    void RequestEndLeagueData(bool isSilent);
    void ShowOutcome();

    Ref<LeagueTiersRepositoryR15> _themes;
};

}
