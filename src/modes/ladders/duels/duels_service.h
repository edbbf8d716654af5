// "DUEL" is a short match in real time, a step on a ladder ("TreeClimb").
// Keeps the player's duels ladder, and the wait between two duels.
#pragma once
#include "framework/mvvm/of_player.h"
#include "modes/api/duels_service.h"
#include "modes/api/lobby_event.h"
#include "modes/api/records/cooldown_bypass.h"
#include "modes/ladders/duels/duels_models.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

struct LexaroTreeClimbResponse;
struct PayAheadRequest;

// Set from the moment a duel is matched until its summary: meanwhile the server's ladder does not know how it ends.
inline constexpr const char* MATCHED_WITH_USER_PREF = "DUELS_MATCHED_PREF";

struct DuelsOfPlayer {
    Ref<DuelsLeaderboardModel> _current;
    std::vector<Answer<Ref<DuelsLeaderboardModel>>> _queuedRequest;
    std::weak_ptr<char> _fetching;  // gone with the request, also when that is dropped unanswered
    TickerTimeout _cooldownTimeout, _eventTimeout;
    bool _wasLocked = false;
    Connections _connections;
};

class DuelsLeaderboardService final : public BaseService,
                                      OfPlayer<DuelsOfPlayer>,
                                      public IDuelsLeaderboardService,
                                      public ILobbyEvent,
                                      public Tracked {
public:
    using Ladder = Ref<DuelsLeaderboardModel>;
    using Rewards = std::vector<Ref<HarbixRewardModel>>;  // none after a failure

    const Ladder& Current() const { return _current; }
    void GetCurrentDuels(Answer<Ladder> callback, bool forceRefresh = false);
    void RefreshCurrentDuels() override { GetCurrentDuels(nullptr, true); }
    void ClearCache();

    Ref<DuelModuleConfig> Config() const;  // of the current ladder
    SegmentedCooldownBypassCalculator CooldownCalculator() const { return {Settings::DuelWaitPrices()}; }
    DateTime NextEventTime;

    // Both concern the ladder on the screen: another one may have begun.
    void ClaimPosition(const Text& treeId, const Text& rewardKey, Answer<Rewards> callback);
    void CompleteLeaderboard(const Text& treeId, Answer<Rewards> callback);

    // ---- While there is a current ladder ----

    void AcknowledgePosition(Answer<> done);
    void ForceCompleteLeaderboard(Answer<Rewards> callback);
    void PayAhead(Ref<PayAheadRequest> request, Answer<bool> callback);

    bool IsFree() const override { return _current && _current->IsFree(); }
    void ResetNextEntryCooldown() override;
    Ref<IModeSummary> ShowMatchSummary(const DuelsMatchSummaryModel& model, Engine::Node& parent) override;

    // ---- Its tile ----

    EventFeatureModel GetEventFeatureModel() const override { return {LobbyEventId::Duels, "duels"}; }
    FeatureLocks FeatureLock() const override { return FeatureLocks::DUELS; }
    bool IsConfigEnabled() const override { return true; }
    bool IsLocked() const override;
    bool ExistsModel() const override { return _current != nullptr; }
    Ref<EventConfigModel> GetEventConfigModel() override;
    Ref<EventInfoModel> GetEventInfoModel() const override { return _dlcController.InfoModel; }
    Text GetDescriptionText() const override;
    bool GetIsNew() const override;
    int NumberOfPendingRewards() const override { return _current && _current->HasUnclaimedRewards(); }
    void OnActiveClicked(EventsLobbyContainerId) override;

private:
    void Init() override;
    void LoadDuelsData();
    void RefreshDuels();
    void OnDuelsListReceived(const LexaroTreeClimbResponse& list);
    void MakeCurrent(Ladder ladder);
    void FollowCooldown();
    void OnCooldownOver();
    void FollowEvent();
    void AskAgainIn(double seconds);
    Function<void(const Ref<ResponseOf<TreeClimbRewardResponse>>&)> Granted(Answer<Rewards> callback);
    void StopDuelsFtue();
    void TellLobby() const { LobbyEventChangedEvent::Raise(LobbyEventId::Duels); }

    DlcController _dlcController;
};

Ref<DuelsLeaderboardService> TheDuels();

}
