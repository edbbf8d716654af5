/*
 * Builds the popup that announces an unlocked feature and the one that explains a locked feature.
 * The first reports to its config's Callback where the player goes, then closes the popups and
 * navigates. For locked features a single table ties each feature to its screen asset, and both
 * links to a feature and the server's rules get their configs from it through ConfigFor. Once
 * open, the locked popup works out its levels and progress from the level-up service and the
 * player's own profile.
 */
#include "metagame/progression/feature_popups.h"

#include "engine/parts.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/triggers.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// ---- Unlocked features ----

void FeaturePopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    if (ConfigAs<Config>().Model.Feature == FeatureLocks::EXERCISES) {
        Service<ITriggerService>()->CheckTrigger(Triggers::EnterExerciseUnlocked);
    }
}

void FeaturePopupContent::OnOutroAfterAcceptComplete() {
    // The view is copied before the popups are destroyed, so the navigation below needs nothing
    // from this popup's config.
    const NavigationViews view = ConfigAs<Config>().Model.DeepLink;
    // If the feature opens in a popup, the player stays on this screen, and a match there goes on.
    ConfigAs<Config>().Callback(NavigationModel::GetRoute(view) != NavigationRoute::POPUP);
    Service<IPopupsService>()->DestroyAllPopups(PopupSkeleton.Get());
    // The start of a duel takes two navigations, first to the lobby and then to the view itself.
    // Their order matters, because the last call decides where the player ends up.
    if (view == NavigationViews::POPUP_DUELS_MATCH_START) {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    }
    Service<INavigationService>()->Navigate(view);
}

// ---- Locked features ----

static constexpr struct {
    FeatureLocks feature;
    // A null id keeps the popup from the server's rules, but ConfigFor still finds it by its
    // feature.
    const char *id, *asset, *archive;
} LockedPopups[] = {
    {FeatureLocks::ADVENTURES, "InfoPopupLockedAdventures", "LockedAdventuresPopupContent",
        "popups/lockedunlockedadventures.ab"},
    {FeatureLocks::ARENAS, "InfoPopupLockedArena", "LockedArenasPopupContent",
        "popups/lockedunlockedarenas.ab"},
    {FeatureLocks::DAILY_PUZZLE, "InfoPopupLockedDailyPuzzle", "LockedDailyPuzzlePopupContent",
        "popups/lockedunlockeddailypuzzle.ab"},
    {FeatureLocks::DUELS, "InfoPopupLockedDuels", "LockedDuelsPopupContent", "popups/lockedunlockedduels.ab"},
    {FeatureLocks::EXERCISES, "InfoPopupLockedExercises", "LockedExercisesPopupContent",
        "popups/lockedunlockedexercises.ab"},
    {FeatureLocks::GAME_ROOMS, "InfoPopupLockedGameRooms", "LockedGameRoomsPopupContent",
        "popups/lockedunlockedgamerooms.ab"},
    {FeatureLocks::GAUNTLET, "InfoPopupLockedGauntlet", "LockedGauntletPopupContent",
        "popups/lockedunlockedgauntlet.ab"},
    {FeatureLocks::LEAGUES, "InfoPopupLockedLeagues", "LockedLeaguesPopupContent", "popups/lockedleagues.ab"},
    {FeatureLocks::META, "InfoPopupLockedMeta", "LockedMetaPopupContent", "popups/lockedunlockedmeta.ab"},
    {FeatureLocks::SHOWDOWN, "InfoPopupLockedShowdown", "LockedShowdownPopupContent",
        "popups/lockedunlockedshowdown.ab"},
    {FeatureLocks::LEXARO_SCORE, nullptr, "LockedLexaroScorePopupContent",
        "popups/lockedunlockedlexaroscore.ab"},
};

Ref<DynamicGamePopupConfig> LockedFeaturePopupContent::ConfigFor(FeatureLocks feature) {
    // A feature without a row, such as WORD_POWER_METER, ends the search at the end of the table
    // and gives null.
    auto* popup = std::ranges::find(LockedPopups, feature, [](auto& row) { return row.feature; });
    return popup == std::end(LockedPopups) ? nullptr
                                           : Make<DynamicGamePopupConfig>(popup->asset, popup->archive);
}

Ref<PopupConfig> LockedFeaturePopupContent::ConfigIfLocked(FeatureLocks feature) {
    // Null means either that the feature is open or that it is locked but has no popup, and a
    // caller can't tell which.
    return Service<ILevelUpService>()->CheckFeatureLocked(feature) ? ConfigFor(feature) : nullptr;
}

void LockedFeaturePopupContent::RegisterPopupsForRules() {
    for (auto& popup : LockedPopups) {
        if (popup.id) {
            // The config is looked up again by feature, so a feature needs exactly one row: a
            // second one would be registered with the first one's asset.
            Service<IDynamicContentRuleService>()->RegisterGamePopup(popup.id, ConfigFor(popup.feature));
        }
    }
}

void LockedFeaturePopupContent::Describe(PartFields& f) {
    PopupContent::Describe(f);
    PART_FIELDS(f, LockedFeaturePopupContent, _feature);
}

void LockedFeaturePopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _unlockLevel, _level, _progress, _onPopupClose);
    PopupContent::Fields(binder);
}

void LockedFeaturePopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    Service<ILevelUpService> levels;
    auto& self = *Service<ILexaroProfileService>()->Self();
    _unlockLevel.Set(levels->GetLevelToUnlock(_feature));
    _level.Set(self.Level);
    const int startXp = levels->GetMinMaxXP(self.Level).Min;
    const int goalXp = levels->GetMinMaxXP(_unlockLevel).Min;
    // If the player's level starts at 300 XP and the unlock level at 700, 500 XP gives 200 / 400 =
    // 0.5. The divisor is at least 1, so two equal starts don't divide by zero, and the clamp
    // covers experience outside the span.
    _progress.Set(std::clamp(float(self.Xp - startXp) / float(std::max(goalXp - startXp, 1)), 0.f, 1.f));
}

void LockedFeaturePopupContent::OnClose() {
    PopupContent::OnClose();
    _onPopupClose.Raise();
}

}
