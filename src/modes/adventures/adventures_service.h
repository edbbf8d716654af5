// The service for adventures, a mode in which the player goes from one level to the next, each on a board of
// its own. Records call an adventure a "TreeClimb".
#pragma once
#include "framework/mvvm/of_player.h"
#include "metagame/api/feature_coordinator.h"
#include "modes/adventures/lobby_controller.h"
#include "modes/adventures/notifications.h"
#include "modes/api/adventures_service.h"
#include "modes/api/lobby_event.h"

namespace Lexaro {

struct AdventuresOfPlayer {
    bool _isEnabled = false, _wasReachable = true;
    Routines _outageRoutines;  // leads the player home if the server is away for too long
    Routines _resultRoutines;    // wait until the server knows how a level has ended
};

class AdventuresService final : public BaseService,
                                OfPlayer<AdventuresOfPlayer>,
                                public IAdventuresService,
                                public IFeatureService,
                                public ILobbyEvent {
public:
    AdventuresHeartsController Hearts;
    AdventuresTreeclimbController Climb{Hearts};
    const Ref<AdventuresLobbyController> Lobby =
        Make<AdventuresLobbyController>(Climb, Make<AdventuresPlayController>());

    bool HasActiveEvent() const override { return _isEnabled && Climb.Model->IsActive(); }
    Ref<AdventuresTreeClimbModel> TreeClimbModel() const override { return Climb.Model; }
    void OpenLobby(AdventuresEntrance entrance) override;
    bool GetIsStartGameNew() const override { return HasBadge(START_GAME_BADGE_CATEGORY); }
    void SeenStartGame() override { RemoveBadge(START_GAME_BADGE_CATEGORY); }
    void EventSeen() { RemoveBadge(BADGE_CATEGORY); }

    Ref<PopupConfig> GetLobbyPopupConfig() const;  // null while the feature is off
    void NavigateToAdventuresLobby();              // leads to the home lobby if there is no connection
    void NavigateToHomeLobby();
    // Updates the adventure once the server knows how this level has ended.
    void SyncAfterResult(const Text& gameId) { _resultRoutines.Start(SyncWhenResultIsKnown(gameId)); }

    // ---- The tile in the events lobby ----

    EventFeatureModel GetEventFeatureModel() const override {
        return {LobbyEventId::Adventures, BADGE_CATEGORY, /*AddWhenNoData=*/true, /*IsAlwaysClickable=*/true};
    }
    FeatureLocks FeatureLock() const override { return FeatureLocks::ADVENTURES; }
    bool IsConfigEnabled() const override;
    bool IsLocked() const override;
    bool ExistsModel() const override { return Climb.Model->IsLoaded; }
    Ref<EventConfigModel> GetEventConfigModel() override;
    Ref<EventInfoModel> GetEventInfoModel() const override { return Climb.InfoModel(); }
    Text GetDescriptionText() const override;
    bool GetIsNew() const override { return HasBadge(BADGE_CATEGORY); }
    int NumberOfPendingRewards() const override { return Climb.Model->NumberOfPendingRewards(); }
    void OnActiveClicked(EventsLobbyContainerId) override { OpenLobby(AdventuresEntrance::EventsLobby); }

private:
    static constexpr const char *BADGE_CATEGORY = "Adventures",
                                *START_GAME_BADGE_CATEGORY = "adventures-start-game";

    void Init() override;
    void OnTeardown() override;
    void EnabledStatusChange(bool enabled) override;

    void OnModelChange();
    void OnNetworkHealth(bool isReachable);
    void OnConnectivity(bool isOnline);
    Routine LeaveDuringOutage();
    Routine SyncWhenResultIsKnown(Text gameId);
    bool HasBadge(const char* category) const;
    void RemoveBadge(const char* category);

    AdventuresNotificationsModule _notifications{Climb, *Hearts.Model};
};

Ref<AdventuresService> GetAdventuresService();
Connections AddAdventuresCommands(AdventuresService& service);  // for the developers' console

}
