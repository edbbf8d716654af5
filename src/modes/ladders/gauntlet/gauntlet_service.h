// Keeps the player's gauntlet, starts its games, and lets the player decide after a lost level and at a safe
// zone. A gauntlet is a series of levels. A level has several boards, and the player lays one word on each of
// them. Among the lobby's events, the gauntlet is called PuzzlePath.
#pragma once
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/service_cache.h"
#include "framework/shell/api/popup_config.h"
#include "metagame/api/feature_enabled_helper.h"
#include "metagame/api/purchase_item.h"
#include "modes/api/gauntlet_models.h"
#include "modes/api/gauntlet_service.h"
#include "modes/api/lobby_event.h"
#include "modes/api/records/tree_climb.h"

namespace Lexaro {

class GauntletLobbyPopup;

struct GauntletOfPlayer {
    Ref<GauntletModel> _currentGauntlet;
    std::unique_ptr<FeatureEnabledHelper> _gate;
    Ref<PurchaseItemModel> _lossAversionVideoAdItem;
    Text _expiredTreeId;  // the expired gauntlet whose successor has been requested
    Routines _routines;
};

class GauntletService final : public BaseService,
                              OfPlayer<GauntletOfPlayer>,
                              public IGauntletService,
                              public ILobbyEvent,
                              public Tracked {
public:
    // May be null. Each answer of the server brings a new object.
    Ref<GauntletModel> CurrentGauntlet() const override { return _currentGauntlet; }
    bool FeatureEnabled() const { return _gate && _gate->FeatureEnabled(); }
    bool HasActiveEvent() const override { return FeatureEnabled() && _currentGauntlet->Active(); }
    void OpenLobby(bool fromCarousel) override;
    Ref<PopupConfig> CreateLobbyPopupConfig(bool fromCarousel);  // null if no gauntlet is running
    Weak<GauntletLobbyPopup> LobbyPopupInstance;
    DlcController Dlc;

    // ---- Games ----

    bool HasGameInProgress() const { return GameInProgress() != nullptr; }
    bool TryResumeGameInProgress();
    void PlayGauntletGame(Ref<LineItemAdjustmentDto> expectedCost);
    std::optional<GauntletLevel> CurrentLevel() const override;
    std::vector<int> AvailablePurchases() const override;
    void WonGame() override;
    void OpenMatchSummary(
        GameOverReason reason, int currentScore, int targetScore, Answer<bool> onOpened) override;

    // ---- Between two games ----

    // If the player has lost a level, asks whether to pay for keeping the progress. `onSettled` is always
    // called.
    void TryShowLossAversionPopup(Answer<> onSettled);
    void AcknowledgePosition();  // called when the player has seen the current level
    void TryLaunchSafeZonePopUp();
    void CollectUnclaimedRewards();
    void SendToInboxUnclaimedRewards();
    void PayAhead(Ref<PayAheadRequest> request, Answer<bool> callback);
    void ResetNextEntryCooldown() override;

    // ---- The tile in the events lobby ----

    EventFeatureModel GetEventFeatureModel() const override { return {LobbyEventId::PuzzlePath, "gauntlet"}; }
    FeatureLocks FeatureLock() const override { return FeatureLocks::GAUNTLET; }
    bool IsConfigEnabled() const override;
    bool IsLocked() const override;
    bool ExistsModel() const override { return _currentGauntlet != nullptr; }
    Ref<EventConfigModel> GetEventConfigModel() override;
    Ref<EventInfoModel> GetEventInfoModel() const override { return Dlc.InfoModel; }
    Text GetDescriptionText() const override;
    bool GetIsNew() const override;
    int NumberOfPendingRewards() const override;
    void OnActiveClicked(EventsLobbyContainerId) override { OpenLobby(/*fromCarousel=*/false); }

private:
    using List = LexaroTreeClimbGauntletResponse;

    void Init() override;
    void SubscribeToEvents();
    void LoadGauntlet();
    void Refresh();
    void OnLoad(const ServiceCache<List>::Response& response, ServiceCache<List>::Store store);
    bool ChooseGauntlet(const List& list);
    void MarkChanged();
    void RequestSuccessor();

    Ref<GameDetailDto> GameInProgress() const;
    void OnGameCreated(const Ref<ResponseOf<GameDetailDto>>& answer, GameLocale requestedLocale, bool isPaid);
    void OnGameRefused(const Ref<Error>& error, bool isAwaited);
    void ShowLevelIntro(const Ref<GameDetailDto>& game);
    void NavigateToBoard(const Ref<GameDetailDto>& game, Answer<bool> onEntered);
    void OnGameFinalized(GameOverReason reason);

    Ref<HarbixCostModel> GetLossAversionCost() const;
    void SendLossDecision(
        bool keepProgress, Ref<HarbixCostModel> paidCost, Ref<PayAheadRequest> request, Answer<> onSettled);
    void OfferNewPrice(const HarbixCostModel& shownCost, Answer<> onSettled);
    void OnRewardsClaimed();
    Routine ShowPrizes(std::vector<Ref<HarbixRewardModel>> prizes, Function<bool()> mayOpen);

    std::optional<ServiceCache<List>> _cache;
};

Ref<GauntletService> TheGauntlet();

}
