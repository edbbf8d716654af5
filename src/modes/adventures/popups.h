// The popups of adventures.
#pragma once
#include "framework/shell/api/dynamic_game_popup.h"
#include "modes/api/adventures_models.h"
#include "modes/round_extension/round_extension_popup.h"

namespace Lexaro {

Ref<PopupConfig> AdventuresLobbyPopupConfig();

// Popups that only show a message.
namespace AdventuresNotice {
Ref<PopupConfig> Welcome();
Ref<PopupConfig> HowToPlay();
Ref<PopupConfig> BoostInfo();
Ref<PopupConfig> StageComplete();
Ref<PopupConfig> SoClose();
Ref<PopupConfig> LevelWon(Action<> onClosed);
Ref<PopupConfig> EventOver(Action<> onClosed);  // for a player who is in the middle of a level
}

// The configs of the other popups, whose classes are in popups.cpp.

namespace AdventuresLevelIntroPopup {
// Covers the board while it is loading.
struct Config : PopupConfig {
    Ref<AdventuresTreeClimbModel> Adventure;
    Ref<AssetConfig> Background;
    Action<> IntroCompletedCallback;  // called when the popup covers the screen
    Config(Ref<AdventuresTreeClimbModel> adventure, Ref<AssetConfig> background, Action<> onIntroCompleted);
};
}

namespace AdventuresRewardsPopup {
struct Config : PopupConfig {
    std::vector<Ref<AdventuresRewardsItemModel>> Rewards;
    explicit Config(std::vector<Ref<AdventuresRewardsItemModel>> rewards);
};
}

namespace AdventuresEventOverStatsPopup {
struct Config : PopupConfig {
    int CurrentRun;
    Ref<::Harbix::ProgressModel> ProgressModel;
    Config(int currentRun, Ref<::Harbix::ProgressModel> progress);
};
}

// What the player has reached in a level that isn't won, and what is missing.
struct AdventuresShortfall {
    int CurrentScore = 0;
    int TargetScore = 0;  // 0 if the level has no score goal
    bool HasFinishLine = false;
    int ShortestFinishLinePathLength = 0;  // in squares; 0 if the line has been reached
};

namespace AdventuresTryAgainPopup {
struct Config : PopupConfig {
    AdventuresShortfall Shortfall;
    Action<> RetryCallback, CancelCallback;
    Config(AdventuresShortfall shortfall, Action<> onRetry, Action<> onCancel);
};
}

namespace AdventuresKeepGoingPopup {
struct AdventuresConfig : IncrementalRoundExtensionPopupContent::IncrementalRoundExtensionConfig {
    AdventuresShortfall Shortfall;
    AdventuresConfig(const Ref<::Lexaro::GameDetailDto>& game, AdventuresShortfall shortfall);
};
}

void RegisterAdventuresPopups();

}
