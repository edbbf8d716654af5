/*
 * Describes the metagame to the app as a table of functions, startup calls and one link. The parts
 * step ties data repositories and components to the names that screen files use, and the services
 * step binds each interface to its implementation. The services step also hands four loading tasks
 * to the settings service. These tasks look up their services when they run, by which time the
 * bindings have been made. The start list then initializes some of the services at three
 * successive stages, while the others get no startup call from this table.
 */
#include "metagame/register.h"

#include "app/startup/config_settings_service.h"
#include "engine/parts.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/reward_popups.h"
#include "metagame/avatar/lobby_header.h"
#include "metagame/avatar/player_avatar.h"
#include "metagame/liveops/dynamic_config_service.h"
#include "metagame/liveops/event_promos.h"
#include "metagame/liveops/live_ops_popups.h"
#include "metagame/liveops/rule_service.h"
#include "metagame/liveops/trigger_service.h"
#include "metagame/liveops/trigger_views.h"
#include "metagame/progression/bot_service.h"
#include "metagame/progression/commodity_icon_service.h"
#include "metagame/progression/commodity_service.h"
#include "metagame/progression/commodity_themes.h"
#include "metagame/progression/feature_binders.h"
#include "metagame/progression/feature_coordinator.h"
#include "metagame/progression/feature_module.h"
#include "metagame/progression/feature_popups.h"
#include "metagame/progression/ingame_badges_service.h"
#include "metagame/progression/level_up_service.h"
#include "metagame/progression/metagame_object_service.h"
#include "metagame/progression/packaged_manifests.h"
#include "metagame/progression/player_service.h"
#include "metagame/progression/profile_service.h"
#include "metagame/progression/rules_player_data.h"
#include "metagame/progression/tokenization_service.h"
#include "metagame/rewards/fly_ups.h"
#include "metagame/rewards/level_up_popup.h"
#include "metagame/rewards/reward_header.h"
#include "metagame/rewards/reward_service.h"
#include "metagame/rewards/reward_views.h"
#include "metagame/rule_data/event_data_service.h"
#include "metagame/score/score_service.h"
#include "metagame/score/score_views.h"
#include "rules/triggers/rule_engine.h"

namespace Lexaro {

// The button with which a new player begins. It moves the introduction on and closes the
// overlay that contains it.
class OnboardingPlayButtonHelper final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _accept); }
    void PlayPressed() {
        // The step comes first, because removing the parent takes this button with it. Nothing
        // that needs the button may follow the removal.
        Service<ITriggerService>()->FtueNextStep();
        node->Parent()->Destroy();
    }
    Observable<Action<>> _accept{{this, &OnboardingPlayButtonHelper::PlayPressed}};
};

static void RegisterMetagame() {
    // The text is the name under which the repository is registered, here the same as its class
    // name.
    Assets::RegisterData<CommodityThemeRepository>("CommodityThemeRepository");
    Assets::RegisterData<DynamicLiveOpsPurchaseRepository>("DynamicLiveOpsPurchaseRepository");
    Assets::RegisterData<RewardRepository>("RewardRepository");
    // These components are registered directly by class. The calls below register further groups,
    // each through a function of its own.
    REGISTER_PARTS(FeaturePopupContent, HarbixCostVM, HarbixRewardRarityVM, GameTriggerBinder,
        GameTriggerDebug, HarbixRewardVM, LevelUpPopupContent, LobbyHeaderVM, LockedFeaturePopupContent,
        OnboardingPlayButtonHelper, LiveOpsPopupContent, LexaroMastersPromotionPopupContent, PlayerAvatar,
        PlayerAvatarLoader, PlayerCardModuleVM, RewardFlyUpBinder, RewardFlyUpTargetVM, RewardFlyupVM,
        RewardGemSaleVM, RewardHeaderElementVM, RewardHeaderVM);
    RegisterEventPromoViews();
    RegisterFeatureBinders();
    RegisterRewardPopups();
    RegisterScoreCards();
    RegisterScoreMeter();
    RegisterScorePopup();
}

// The settings service loads the manifests during startup, together with the settings.
static void AddManifestTasks() {
    Service<ConfigSettingsService> settings;
    // Unpacking happens within this call, so the task reports its own success as soon as
    // UnpackManifests returns. The three tasks after it pass `done` on instead, and the service
    // that receives it has to answer.
    settings->AddStartupTask("LoadConfigsFromAssetBundles", [](Answer<bool> done) {
        UnpackManifests();
        done(true);
    });
    settings->AddStartupTask("LoadCommodityManifest",
        [](Answer<bool> done) { Service<IHarbixCommodityService>()->LoadManifest(std::move(done)); });
    settings->AddStartupTask("LoadMetaManifest",
        [](Answer<bool> done) { Service<IMetagameObjectService>()->LoadRootManifest(std::move(done)); });
    settings->AddStartupTask("LoadLevelsManifest",
        [](Answer<bool> done) { Service<ILevelUpService>()->LoadManifest(std::move(done)); });
}

static void RegisterMetagameServices() {
    using Services = CommonServiceFactory;
    Services::Register<IEventDataService>(Make<EventDataService>());  // exists at once, to hear all events
    // The form with two types names the class and leaves it to the factory to create the object.
    // The form with an argument takes an object that has been made already.
    Services::Register<IIngameBadgesService, IngameBadgesService>();
    // Exists at once, because labels use this service only if it exists already.
    Services::Register<ITokenizationService>(Make<TokenizationService>());
    Services::Register<IDynamicContentRuleService, DynamicContentRuleService>();
    Services::Register<ILiveOpsPopupService, LiveOpsPopupService>();
    Services::Register<ITriggerService, TriggerService>();
    Services::Register<IDynamicConfigService, DynamicConfigService>();
    Services::Register<IDynamicEventPromoService, DynamicEventPromoService>();
    Services::Register<ILexaroProfileService, LexaroProfileService>();
    Services::Register<ILexaroPlayerService, LexaroPlayerService>();
    Services::Register<IBotService, BotService>();
    // One object serves both interfaces, so the framework and the metagame see the same
    // commodities. Two separate registrations by class would give each interface an object and a
    // state of its own. It is made here because both calls need the same reference.
    const auto commodities = Make<CommodityService>();
    Services::Register<IHarbixCommodityService>(commodities);
    Services::Register<ICommonCommodityService>(commodities);
    Services::Register<ICommodityIconService, CommodityIconService>();
    Services::Register<IMetagameObjectService, MetagameObjectService>();
    Services::Register<ICommonMetagameObjectService, CommonMetagameObjectService>();
    Services::Register<ICommonInventoryService, UserInventoryService>();
    Services::Register<IPlayerStatsService, LexaroPlayerStatsService>();
    Services::Register<IScoreService, ScoreService>();
    Services::Register<ILevelUpService, LevelUpService>();
    Services::Register<IFeatureCoordinator, FeatureCoordinator>();
    Services::Register<IRewardService, RewardService>();
    Services::Register<IRuleEngineService, LexaroRuleEngineService>();
    RegisterScorePopupRoute();
    // The tasks capture nothing and only name the commodity, object and level-up interfaces that
    // were bound above. A task for a further manifest belongs in AddManifestTasks, and its service
    // in this list.
    AddManifestTasks();
}

// The header's extern declaration has to be visible here. Without it, a constant at namespace
// scope would be private to this source file, and the list of features couldn't refer to it.
const Feature MetagameFeature{
    .parts = RegisterMetagame,
    .services = RegisterMetagameServices,
    .popups =
        [] {
            // Both calls let rules open popups. They share a lambda because the entry takes one
            // function.
            LockedFeaturePopupContent::RegisterPopupsForRules();
            FeatureModule::RegisterPopupsForRules();
        },
    .start = {{StartStage::USER, Initialize<IEventDataService>},
        {StartStage::USER, Initialize<ILexaroProfileService>},
        {StartStage::USER, Initialize<ILexaroPlayerService>},
        {StartStage::USER, Initialize<IIngameBadgesService>},
        {StartStage::USER, Initialize<ICommodityIconService>},
        {StartStage::GAMES, Initialize<ITriggerService>}, {StartStage::GAMES, Initialize<IBotService>},
        {StartStage::LATE, Initialize<IRewardService>}},
    .links = {{TopLevelRoute::PROFILE, NavigationViews::POPUP_PROFILE, "", Link::TAKEN}},
};

}
