// The gauntlet's lobby: a popup with the map, the rewards at stake, and the buttons that start a level.
#pragma once
#include "modes/api/records/settings.h"
#include "modes/ladders/gauntlet/gauntlet_map.h"
#include "modes/ladders/ladder_entry.h"
#include "modes/ladders/ladder_screen.h"
#include "sdk/ads/api/placement.h"

namespace Lexaro {

enum class CollectedRewardsPanelStatus : int32_t { IDLE = 0, CLOSING = 1, OPENING = 2 };
ENUM_NAMES(CollectedRewardsPanelStatus, IDLE, CLOSING, OPENING)

class GauntletLobbyPopup final : public LadderScreen {
public:
    static constexpr const char* FROM_CAROUSEL = "carousel";  // the navigation's id for a tap in the carousel

    struct Config : PopupConfig {
        bool FromCarousel;
        explicit Config(bool fromCarousel)
            : PopupConfig("GauntletLobbyPopup", "lobby/gauntlet.ab"), FromCarousel(fromCarousel) {
            UnloadBanner = true;
        }
    };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void Cancel() override;
    void OnGameEntered(bool success);

private:
    void Fields(ObservableBinder& binder) override;
    void OnTick() override;
    void OnDestroyed() override;
    void SetLanguage(GameLocale locale) override;
    void LogAnalytics();

    // Shows the current gauntlet of the service. Returns false if there is none, or if the map can't show it.
    bool ShowCurrentGauntlet();
    // The tray contains the rewards that the player can still lose. `withoutLast` leaves out the last one,
    // which SendRewardToTheTray brings.
    void ShowTray(bool withoutLast = false);
    // Brings the screen up to date, and shows the player what has changed since the last visit.
    Routine ShowProgress();
    Routine SendRewardToTheTray(int level);

    void OnPlayClick();
    void OnViewAdButtonClick();
    void OnCollectedRewardsClick();

    Weak<GauntletMapVM> _mapVM;
    Weak<Node> _tray, _flyingReward;

    Ref<GauntletModel> _gauntlet;
    LadderEntry _entry{{GameMode::GAUNTLET, "gauntlet", AdsPlacement::GAUNTLET_COOLDOWN_REWARDED,
        Settings::GauntletCooldownAdsThreshold, CharmGroups::UnlimitedGauntlet}};
    Routines _routines;  // continue under other popups

    Observable<DateTime> _endDate;
    Observable<int> _currentLevel;
    Observable<bool> _playerCanTouch, _isMapCompleted, _showContinueButton, _hasRewardsToCollect;
    ObservableList<Ref<HarbixRewardModel>> _collectRewardList{
        /*disableSorting=*/true, /*disableEquals=*/true};
    Observable<Ref<HarbixRewardModel>> _flyingRewardModel;
    Observable<Action<>> _playFreeClick{{this, &GauntletLobbyPopup::OnPlayClick}},
        _payGemsClick{{this, &GauntletLobbyPopup::OnPlayClick}};
    Observable<CollectedRewardsPanelStatus> _collectedRewardPanelStatus;
    Observable<Action<>> _collectedRewardsClick{{this, &GauntletLobbyPopup::OnCollectedRewardsClick}};
    Observable<Action<>> _viewAdClick{{this, &GauntletLobbyPopup::OnViewAdButtonClick}};
};

}
