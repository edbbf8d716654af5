// The service of the showdown, a knock-out tournament. In records, its games have the type RARADID, like
// those of Word Reels. The service loads the list of events, chooses the current one, opens its lobby, and
// starts the player's tournaments.
#pragma once
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/service_cache.h"
#include "metagame/api/feature_coordinator.h"
#include "modes/api/lobby_event.h"
#include "modes/api/showdown_home_card_model.h"
#include "modes/showdown/event_lobby.h"
#include "modes/showdown/tournament.h"

namespace Lexaro {

struct ShowdownsOfPlayer {
    std::unique_ptr<ServiceCache<ShowdownOverviewResponse>> _overview;  // null while the feature is off
    Ref<ShowdownEventModel> _event;
    Ref<ShowdownEventLobbyController> _lobby;
    Ref<ShowdownTournamentLobbyController> _tournament;  // the last one that the player has entered
    // How that tournament ended, if the lobby must still tell the player.
    ShowdownTournamentLobbyController::Ending _endingToShow{};
    bool _isCleanupPending = false;  // the feature was switched off during a tournament
};

class ShowdownService final : OfPlayer<ShowdownsOfPlayer>,
                              public IShowdownService,
                              public IFeatureService,
                              public ILobbyEvent,
                              public Tracked {
public:
    bool FeatureEnabled() const override;
    bool IsLocked() const override;
    bool IsEventActive() const override { return _event && _event->IsLive(); }
    Ref<ShowdownHomeCardModel> GetHomeCardModel() const;
    Ref<ShowdownEventCardModel> GetEventCardModel(int sort) const override;

    void OpenEventLobby(ShowdownEntrance entrance) override;
    bool IsPlaying() const override { return _tournament && !_tournament->IsOver(); }
    bool IsRoundRunning() const override;
    // Returns null if no event is active, or if the player is in a tournament.
    Ref<PopupConfig> CreateEventLobbyPopupConfig(ShowdownEntrance entrance);
    // The last tournament that the player has entered, or null.
    const Ref<ShowdownTournamentLobbyController>& Tournament() const { return _tournament; }

private:
    // ---- As a feature ----
    void Init() override;
    void OnTeardown() override;
    void EnabledStatusChange(bool enabled) override;
    void InitializeFeature();
    void Cleanup();

    // ---- In the events lobby ----
    EventFeatureModel GetEventFeatureModel() const override;
    FeatureLocks FeatureLock() const override { return FeatureLocks::SHOWDOWN; }
    bool IsConfigEnabled() const override;
    // _event can outlast its end time, because it is kept until the player's tournament is over.
    bool ExistsModel() const override { return _event && ShowdownNow() < _event->EndTime; }
    Ref<EventConfigModel> GetEventConfigModel() override;
    Ref<EventInfoModel> GetEventInfoModel() const override { return _art.InfoModel; }
    Text GetDescriptionText() const override;
    bool GetIsNew() const override;
    int NumberOfPendingRewards() const override { return 0; }
    void OnActiveClicked(EventsLobbyContainerId) override { OpenEventLobby(ShowdownEntrance::Events); }

    // ---- The overview ----
    void RefreshOverview();
    void OnOverviewReceived(const ServiceCache<ShowdownOverviewResponse>::Response& response,
        ServiceCache<ShowdownOverviewResponse>::Store store);
    void SetEvent(const ShowdownEventResponse& event, bool isFresh);
    void CheckEventExpiry();
    void CloseExpiredLobby();
    void LoadArt(const AssetConfig& config);
    AssetConfig ArtFor(ShowdownKeys key) const;

    // ---- Tournaments ----
    using Ending = ShowdownTournamentLobbyController::Ending;
    void OnLobbyShown();
    bool TryShowEnding();  // It returns false when there is nothing to tell.
    void StartTournament(Ref<LineItemAdjustmentDto> entryCost);
    void FinishShowdownTournament(Ending ending);

    DlcController _art;
    Connection _artLoad;
};

Ref<ShowdownService> TheShowdown();

}
