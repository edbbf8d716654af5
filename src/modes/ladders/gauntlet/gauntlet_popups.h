// The configs that open the gauntlet's popups. The screen files are in popups/gauntlet.
#pragma once
#include "framework/shell/api/popup_config.h"
#include "metagame/api/purchase_item.h"
#include "modes/api/gauntlet_service.h"
#include "modes/ladders/gauntlet/gauntlet_map.h"

namespace Lexaro {

struct PayAheadRequest;

// The commodity that lets the player keep the progress after a loss without paying.
inline constexpr const char* FREE_LOSS_AVERSION = "FreeEntry.GAUNTLET.LossAversionBypass";

struct GauntletPopupConfig : PopupConfig {
    explicit GauntletPopupConfig(Text asset) : PopupConfig(std::move(asset), "popups/gauntlet.ab") {
        UnloadBanner = true;
    }
};

// For popups that need no data, because their screen files contain all texts.
inline Ref<PopupConfig> GauntletNotice(Text asset) {
    return Make<GauntletPopupConfig>(std::move(asset));
}

// Introduces a level, and covers the screen until the board is ready.
struct GauntletLevelIntroConfig : GauntletPopupConfig {
    GauntletLevel Level;
    int NumBoards = 0, TargetScore = 0;
    Function<void(Answer<bool> entered)> OpenBoard;

    GauntletLevelIntroConfig() : GauntletPopupConfig("LevelStart") {}
};

struct GauntletMatchSummaryConfig : GauntletPopupConfig {
    ::Lexaro::GameOverReason GameOverReason;
    int CurrentScore, TargetScore;
    Ref<HarbixRewardModel> Reward;  // null if the level was lost or has no reward

    GauntletMatchSummaryConfig(
        ::Lexaro::GameOverReason reason, int currentScore, int targetScore, Ref<HarbixRewardModel> reward)
        : GauntletPopupConfig("GauntletMatchSummary"),
          GameOverReason(reason),
          CurrentScore(currentScore),
          TargetScore(targetScore),
          Reward(std::move(reward)) {}
};

// After a lost level, offers to keep the progress for a price.
struct LossAversionConfig : GauntletPopupConfig {
    int RemainingLevels = 0;  // up to the next safe zone
    Ref<HarbixCostModel> LossAversionCost;
    Ref<PurchaseItemModel> LossAversionVideoAdItem;  // may be null
    std::vector<Ref<HarbixRewardModel>> UnclaimedRewards;
    Function<void(bool keepProgress, Ref<PayAheadRequest> video)> OnClose;

    LossAversionConfig() : GauntletPopupConfig("SafeZoneLossAversion") {}
};

struct SafeZoneReachedConfig : GauntletPopupConfig {
    std::vector<Ref<HarbixRewardModel>> UnclaimedRewards;

    explicit SafeZoneReachedConfig(std::vector<Ref<HarbixRewardModel>> rewards)
        : GauntletPopupConfig("SafeZoneReachedPopup"), UnclaimedRewards(std::move(rewards)) {}
};

// Explains a safe zone that the player has tapped on the map.
struct GauntletSafeZoneConfig : GauntletPopupConfig {
    GauntletMapSafeZoneVM::SafeZoneStatus SafeZoneStatus;

    explicit GauntletSafeZoneConfig(GauntletMapSafeZoneVM::SafeZoneStatus status)
        : GauntletPopupConfig("GauntletSafeZonePopup"), SafeZoneStatus(status) {}
};

void RegisterGauntletPopups();
void RegisterGauntletBoard();

}
