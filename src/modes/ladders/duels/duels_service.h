// Keeps the player's duels ladder, and the waiting time between two duels.
// A duel (GameMode::DUEL) is a short match in real time. Each win is a step up the ladder, which the server's
// records call a TreeClimb.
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

// This preference is true from the moment an opponent is found until the summary of the duel is shown.
// Meanwhile the server's ladder doesn't have the result yet.
inline constexpr const char* MATCHED_WITH_USER_PREF = "DUELS_MATCHED_PREF";

struct DuelsOfPlayer {
    Ref<DuelsLeaderboardModel> _current;
    std::vector<Answer<Ref<DuelsLeaderboardModel>>> _waitingCallers;  // callers that wait for the ladder
    std::weak_ptr<char> _pendingRequest;  // expires when the request is answered or dropped
    TickerTimeout _cooldownTimeout, _eventTimeout;
    bool _wasLocked = false;
};

class DuelsLeaderboardService final : public BaseService,
                                      OfPlayer<DuelsOfPlayer>,
                                      public IDuelsLeaderboardService,
                                      public ILobbyEvent,
                                      public Tracked {
public:
    using Ladder = Ref<DuelsLeaderboardModel>;
    using Rewards = std::vector<Ref<HarbixRewardModel>>;  // empty after a failure

    const Ladder& Current() const { return _current; }
    // Calls back with the current ladder. It comes from the server if there is none yet, if a request is
    // already running, or with `forceRefresh`. After a failure, the callback gets the old one.
    void GetCurrentDuels(Answer<Ladder> callback, bool forceRefresh = false);
    void RefreshCurrentDuels() override { GetCurrentDuels(/*callback=*/nullptr, /*forceRefresh=*/true); }
    void ClearCache();

    Ref<DuelModuleConfig> Config() const;  // the rules for duels on the current ladder
    SegmentedCooldownBypassCalculator CooldownCalculator() const { return {Settings::DuelWaitPrices()}; }
    DateTime NextEventTime;  // the start of the next ladder, if it is known

    // These take the id of the ladder on the screen, because another one may have become the current ladder.
    void ClaimPosition(const Text& treeId, const Text& rewardKey, Answer<Rewards> callback);
    void CompleteLeaderboard(const Text& treeId, Answer<Rewards> callback);

    // ---- The current ladder ----

    // These three may only be called while there is a current ladder.
    void AcknowledgePosition(Answer<> onDone);  // called when the player has seen the current position
    void ForceCompleteLeaderboard(Answer<Rewards> callback);
    void PayAhead(Ref<PayAheadRequest> request, Answer<bool> callback);

    bool IsFree() const override { return _current && _current->IsFree(); }
    bool IsWon() const override {
        return _current && _current->Active() && _current->Position >= _current->Goal;
    }
    void ResetNextEntryCooldown() override;
    Ref<IModeSummary> ShowMatchSummary(const DuelsMatchSummaryModel& model, Engine::Node& parent) override;

    // ---- The tile in the events lobby ----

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
    void SetCurrentLadder(Ladder ladder);
    void ScheduleCooldownEnd();
    void OnCooldownOver();
    void ScheduleNextLadder();
    void RefreshAfter(double seconds);
    Function<void(const Ref<ResponseOf<TreeClimbRewardResponse>>&)> CreateRewardHandler(
        Answer<Rewards> callback);
    void StopDuelsFtue();
    void NotifyLobby() { LobbyEventChangedEvent::Raise(LobbyEventId::Duels); }

    DlcController _dlcController;
};

Ref<DuelsLeaderboardService> TheDuels();

}
