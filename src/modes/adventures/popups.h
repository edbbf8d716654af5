// The popups of adventures.
#pragma once
#include "framework/shell/api/dynamic_game_popup.h"
#include "modes/api/adventures_models.h"
#include "modes/round_extension/round_extension_popup.h"

namespace Lexaro {

Ref<PopupConfig> AdventuresLobbyPopupConfig();

// They only tell something.
namespace AdventuresNotice {
Ref<PopupConfig> Welcome();
Ref<PopupConfig> HowToPlay();
Ref<PopupConfig> BoostInfo();
Ref<PopupConfig> StageComplete();
Ref<PopupConfig> SoClose();
Ref<PopupConfig> LevelWon(Action<> closed);
Ref<PopupConfig> EventOver(Action<> closed);  // in the middle of a level
}

// The rest of each is in popups.cpp.

namespace AdventuresLevelIntroPopup {
// Stands before the board while that is loaded.
struct Config : PopupConfig {
    Ref<AdventuresTreeClimbModel> Adventure;
    Ref<AssetConfig> Background;
    Action<> IntroCompletedCallback;  // it covers the screen
    Config(Ref<AdventuresTreeClimbModel> adventure, Ref<AssetConfig> background, Action<> introCompleted);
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

// How a level stands that is not won.
struct AdventuresShortfall {
    int CurrentScore = 0, TargetScore = 0;  // 0: points are no goal
    bool HasFinishLine = false;
    int ShortestFinishLinePathLength = 0;  // 0 once it is reached
};

namespace AdventuresTryAgainPopup {
struct Config : PopupConfig {
    AdventuresShortfall Shortfall;
    Action<> RetryCallback, CancelCallback;
    Config(AdventuresShortfall shortfall, Action<> retry, Action<> cancel);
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
