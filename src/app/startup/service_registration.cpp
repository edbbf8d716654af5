#include "app/startup/service_registration.h"

#include "app/games/api/game_card_service.h"
#include "app/games/cards/game_card_service.h"
#include "app/games/register.h"
#include "app/lobby/api/navigation_service.h"
#include "app/lobby/footer_config_service.h"
#include "app/lobby/home_lobby_service.h"
#include "app/lobby/join_game_service.h"
#include "app/lobby/navigation_service.h"
#include "app/lobby/tooltips/tooltip_service.h"
#include "app/options/register.h"
#include "app/popups/connection_watch.h"
#include "app/popups/lexaro_errors_service.h"
#include "app/popups/lexaro_toast_service.h"
#include "app/popups/register.h"
#include "app/startup/account_service.h"
#include "app/startup/api/identity_providers.h"
#include "app/startup/auth_service.h"
#include "app/startup/clear_cache.h"
#include "app/startup/config_settings_service.h"
#include "app/startup/later_services.h"
#include "app/startup/startup_service.h"
#include "app/startup/teardown_service.h"
#include "base/strings.h"
#include "education/api/exercise_service.h"
#include "education/coaching/register.h"
#include "education/exercises/register.h"
#include "education/onboarding_service.h"
#include "education/tutorial/ftue_service.h"
#include "education/welcome/register.h"
#include "education/welcome/terms_of_service.h"
#include "framework/assets/asset_service.h"
#include "framework/assets/audio_service.h"
#include "framework/assets/localization_service.h"
#include "framework/assets/tokenization_service.h"
#include "framework/shell/display_service.h"
#include "framework/shell/loading_screen.h"
#include "framework/shell/native_popups_service.h"
#include "framework/shell/popups_service.h"
#include "match/aids/hints/hint_service.h"
#include "match/aids/meter/word_power_meter_service.h"
#include "match/board/tiles/manifest_service.h"
#include "match/core/dictionary_service.h"
#include "match/core/game_service.h"
#include "match/core/turn_service.h"
#include "match/summary/match_history.h"
#include "match/summary/match_summary_service.h"
#include "match/summary/next_game_service.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/iap_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/reward_service.h"
#include "metagame/api/vanity_service.h"
#include "metagame/challenges/daily_point_chest_service.h"
#include "metagame/challenges/quest_service.h"
#include "metagame/challenges/register.h"
#include "metagame/collections/register.h"
#include "metagame/cosmetics/register.h"
#include "metagame/liveops/dynamic_config_service.h"
#include "metagame/liveops/event_promos.h"
#include "metagame/liveops/live_ops_popups.h"
#include "metagame/liveops/rule_service.h"
#include "metagame/liveops/trigger_service.h"
#include "metagame/progression/bot_service.h"
#include "metagame/progression/commodity_icon_service.h"
#include "metagame/progression/commodity_service.h"
#include "metagame/progression/feature_coordinator.h"
#include "metagame/progression/ingame_badges_service.h"
#include "metagame/progression/level_up_service.h"
#include "metagame/progression/metagame_object_service.h"
#include "metagame/progression/player_service.h"
#include "metagame/progression/profile_service.h"
#include "metagame/progression/rules_facades.h"
#include "metagame/rewards/reward_service.h"
#include "metagame/rule_data/event_data_service.h"
#include "metagame/rule_data/rule_data_service.h"
#include "metagame/score/score_service.h"
#include "metagame/score/score_views.h"
#include "metagame/store/development_store.h"
#include "metagame/store/iap_service.h"
#include "metagame/store/register.h"
#include "modes/adventures/register.h"
#include "modes/api/arena_service.h"
#include "modes/api/blitz_clocks.h"
#include "modes/api/daily_puzzle_service.h"
#include "modes/api/duels_service.h"
#include "modes/arenas/register.h"
#include "modes/api/masters_service.h"
#include "modes/daily_puzzle/register.h"
#include "modes/api/event_card.h"
#include "modes/minigames/register.h"
#include "modes/api/events_lobby_service.h"
#include "modes/events/register.h"
#include "modes/leagues/register.h"
#include "modes/masters/register.h"
#include "modes/streamline/register.h"
#include "modes/api/express_service.h"
#include "modes/api/game_type_entry_service.h"
#include "modes/api/gauntlet_service.h"
#include "modes/api/leagues_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/streamline_service.h"
#include "modes/api/tournament_service.h"
#include "modes/blitz/register.h"
#include "modes/ladders/register.h"
#include "modes/multiplayer/register.h"
#include "modes/round_extension/register.h"
#include "modes/showdown/register.h"
#include "modes/variants/express_service.h"
#include "modes/variants/register.h"
#include "platform/foundation/api/parallel_service.h"
#include "platform/games/deep_link_service.h"
#include "platform/games/game_data_service.h"
#include "platform/games/lexaro_network_request_factory.h"
#include "platform/games/peer_data_service.h"
#include "platform/games/session_service.h"
#include "platform/network/network_health_service.h"
#include "platform/network/pusher_service.h"
#include "rules/board/letter_sets.h"
#include "rules/modes/game_modules.h"
#include "rules/play/api/player_services.h"
#include "rules/triggers/rule_engine.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/bots/base_bot.h"
#include "rules/words/word_dictionary_factory.h"
#include "sdk/ads/api/ad_tracking_service.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/api/board_ads.h"
#include "sdk/ads/api/offer_wall.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/cpra_service.h"
#include "sdk/care/api/customer_care.h"
#include "sdk/care/api/error_reporter.h"
#include "sdk/care/api/local_notifications.h"
#include "social/api/contacts.h"
#include "social/api/game_rooms_service.h"
#include "social/api/inbox_service.h"
#include "social/api/rewarded_invites_service.h"
#include "social/api/share_service.h"
#include "social/api/social_player_service.h"
#include "social/chat/register.h"
#include "social/friends/register.h"
#include "social/friends/social_player_service.h"
#include "social/inbox/register.h"
#include "social/rooms/register.h"
#include "wire/serializers.h"
#include "tools/api/game_command_service.h"

namespace Lexaro {

using Services = CommonServiceFactory;

// One object under several names.
template <class... Names, class T>
static void RegisterAs(const Ref<T>& service) { (Services::Register<Names>(service), ...); }

template <class I, class T>
static void RegisterFeature(FeatureName feature) {
    auto service = Make<T>();
    Services::Register<I>(service);
    Services::GetService<IFeatureCoordinator>()->SetFeatureService(feature, service);
}

// They come with the settings.
static void AwaitManifests(ConfigSettingsService& settings) {
    settings.AddStartupTask("commodities", [](Answer<bool> done) { Services::GetService<IHarbixCommodityService>()->LoadManifest(std::move(done)); });
    settings.AddStartupTask("metagame", [](Answer<bool> done) { Services::GetService<IMetagameObjectService>()->LoadRootManifest(std::move(done)); });
    settings.AddStartupTask("levels", [](Answer<bool> done) { Services::GetService<ILevelUpService>()->LoadManifest(std::move(done)); });
}

void RegisterMain() {
    Services::Register<ISerializer, Serializers>();
    Services::Register<INetworkService>(Services::GetService<NetworkService>());
    Services::Register<Corvane::IErrorReporterApi, Absent<Corvane::IErrorReporterApi>>();
    Services::Register<IPlatformStore, DevelopmentStore>();
    RegisterAs<IAPService, IIAPService>(Make<IAPService>());
    Services::Register<IAssetService, AssetService>();
    Services::Register<ILocalizationService, LocalizationService>();
    Services::GetService<ILocalizationService>()->Initialize();
    Services::Register<IAudioService, AudioService>();
    Services::Register<IDisplayService, DisplayService>();
    Services::Register<IPopupsService, PopupsService>();
    Services::Register<INativePopupsService, NativePopupsService>();
    Services::Register<ILoadingScreenService, LoadingScreenService>();
    Services::Register<IDataEventService, DataEventService>();
    Services::Register<IAnalyticsEventApi, Absent<IAnalyticsEventApi>>();
    Services::Register<IScreenContextService, Absent<IScreenContextService>>();
    Services::Register<IStartupService, StartupService>();
    Services::Register<INavigationService, LexaroNavigationService>();
    RegisterAs<FtueService, IFtueService>(Make<FtueService>());
    Services::Register<IHintService, HintService>();
    Services::Register<ITriggerService, TriggerService>();
}

void RegisterCoreClient() {
    RegisterAs<LexaroNetworkRequestFactory, HarbixNetworkRequestFactory, NetworkRequestFactory>(Make<LexaroNetworkRequestFactory>());
    RegisterAs<ConfigSettingsService, IConfigSettingsService>(Make<ConfigSettingsService>());
    Services::Register<INetworkHealthService, NetworkHealthService>();
    Services::Register<IAuthService, AuthService>();
    Services::Register<IAccountService, AccountService>();
    Services::Register<IMobilePlatformService, Absent<IMobilePlatformService>>();
    Services::Register<IAdTrackingService, Absent<IAdTrackingService>>();
    Services::Register<ICPRAService, Absent<ICPRAService>>();
    RegisterAs<PusherService, IPusherService>(Make<PusherService>());
    Services::Register<ITeardownService, TeardownService>();
    Services::Register<IErrorsService, LexaroErrorsService>();
    Services::Register<IToastService, LexaroToastService>();
    Services::Register<ConnectionWatch, ConnectionWatch>();
    Services::Register<IIngameBadgesService, IngameBadgesService>();
    Services::Register<IDynamicContentRuleService, DynamicContentRuleService>();
    Services::Register<ILiveOpsPopupService, LiveOpsPopupService>();
    Services::Register<IEventDataService>(Make<EventDataService>());  // it listens from now on
    RoutePopups();
    RouteOptionsPopups();
    Services::Register<IDeepLinkService, DeepLinkService>();
    Services::Register<IHomeLobbyService, HomeLobbyService>();
    Services::Register<IJoinGameService, JoinGameService>();
    Services::Register<ILexaroOnboardingService, LexaroOnboardingService>();
    Services::Register<ICustomerSupportApi, Absent<ICustomerSupportApi>>();
    Services::Register<IPushNotificationService, Absent<IPushNotificationService>>();
    Services::Register<ILocalNotificationService, Absent<ILocalNotificationService>>();
    Services::Register<IOfferWallService, Absent<IOfferWallService>>();
    RegisterLeaguesService();
    Services::Register<IGameCommandService, Absent<IGameCommandService>>();
    RegisterDailyPuzzleServices();
    RegisterEventsLobbyService();
    RegisterEventCardServices();
    RegisterCollectionsService();
    RegisterMastersService();
    Services::Register<IRewardedInvitesService, Absent<IRewardedInvitesService>>();
    Services::Register<IFacebookService, Absent<IFacebookService>>();
    Services::Register<IAddressBookService, Absent<IAddressBookService>>();
    Services::Register<IShareService, Absent<IShareService>>();
    Services::Register<IDynamicConfigService, DynamicConfigService>();
    Services::Register<IDynamicEventPromoService, DynamicEventPromoService>();
    RegisterMinigameServices();
    Services::Register<ILexaroProfileService, LexaroProfileService>();
    Services::Register<ILexaroPlayerService, LexaroPlayerService>();
    Services::Register<IBotService, BotService>();
    RegisterAs<IHarbixCommodityService, ICommonCommodityService>(Make<CommodityService>());
    Services::Register<ICommodityIconService, CommodityIconService>();
    RegisterCharmsService();
    Services::Register<IMetagameObjectService, MetagameObjectService>();
    Services::Register<ICommonMetagameObjectService, CommonMetagameObjectService>();
    Services::Register<IScoreService, ScoreService>();
    RouteScorePopup();
    Services::Register<ILevelUpService, LevelUpService>();
    Services::Register<IFeatureCoordinator, FeatureCoordinator>();
    auto terms = Make<TermsOfServiceService>();
    Services::Register<ITermsOfServiceService>(terms);
    Services::GetService<IFeatureCoordinator>()->SetFeatureService(FeatureName::TERMS_OF_SERVICE, terms);
    Services::Register<IRewardService, RewardService>();
    Services::Register<IAdsService, Absent<IAdsService>>();
    Services::Register<ISocialPlayerService, SocialPlayerService>();
    RegisterStreamlineService();
    Services::Register<IRuleEngineService, LexaroRuleEngineService>();
    Services::Register<IRuleDataService, RuleDataService>();
    AwaitManifests(*Services::GetService<ConfigSettingsService>());
    Services::Register<ILexaroTurnService, LexaroTurnService>();
    Services::Register<ILexaroGameService, LexaroGameService>();
    Services::Register<IDictionaryService, DictionaryService>();
    Services::Register<ILivePVPService, Absent<ILivePVPService>>();
    Services::Register<IDailyPointChestService, DailyPointChestService>();
    RegisterFeature<IEottNextGameService, EottNextGameService>(FeatureName::EOTT_NEXT_GAME);
    Services::Register<ITooltipService, TooltipService>();
    Services::Register<IParallelService, ParallelService>();
    RegisterShowdownServices();
    RegisterFeature<IWordPowerMeterService, WordPowerMeterService>(FeatureName::WORD_POWER_METER);
    Services::Register<ILexaroExpressService, LexaroExpressService>();
    RegisterEducationServices();
    Services::Register<ITournamentService, Absent<ITournamentService>>();
    RegisterArenaServices();
    RegisterAdventuresServices();
    RegisterLadderServices();
    RegisterRoundExtensionServices();
    Services::Register<IQuestService, QuestService>();
    RegisterExerciseService();
    RouteChallengePopups();
    Services::Register<IBoardAdsController, Absent<IBoardAdsController>>();
    RegisterStoreServices();
    Services::Register<IPlayerStatsService, LexaroPlayerStatsService>();
    Services::Register<IMatchSummaryService, MatchSummaryService>();
    Services::Register<ICommonInventoryService, UserInventoryService>();
    Services::Register<IGameDataService, GameDataService>();
    Services::Register<IPeerDataUpdaterService, PeerDataUpdaterService>();
    Services::Register<IGameCardService, GameCardService>();
    RouteNewGamePopups();
    RegisterBlitzServices();
    RegisterMultiplayerServices();
    RegisterGameTypeEntryService();
    RegisterChatServices();
    RegisterGameRoomsService();
    RegisterFriendsServices();
    RegisterMatchHistoryService();
    RegisterInboxService();
    RegisterVanityService();
    Services::Register<ITokenizationService>(Make<TokenizationService>());  // labels ask only for one that is there
    Later::Services::RegisterIn<Services>();
}

void RegisterRules(const std::filesystem::path& data) {
    Services::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    Services::Register<GameModulesFactory>(AllGameModules());
    Services::Register<IBadWordFilter>(Make<AllLanguageBadWordFilter>(data / "bad_words.txt"));
    BaseBot::IsOffensive = IsOffensiveWord;
    LetterSets::InitializeAllSets(data / "bags");
}

// ---- Who is initialised when ----

template <class T>
static void Initialize(Answer<> ready = nullptr) { Services::GetService<T>()->Initialize(std::move(ready)); }

static void Initialize(FeatureName feature) { Services::GetService<IFeatureCoordinator>()->InitializeFeature(feature); }

void InitializeAnonymous() {
    Initialize<IErrorsService>();
    Initialize<IDeepLinkService>();
    Initialize<ClearCacheService>();
    Initialize<IAssetService>();
}

void InitializeSession() {
    Initialize<ILexaroPurchaseService>();
    Initialize<IAccountService>();
    Initialize<IAuthService>();
    Initialize<SessionService>();
    Initialize<INetworkHealthService>();
}

void InitializeConfigured() {
    Initialize<IStreamlineGameModeService>();
    Initialize<ITeardownService>();
    Initialize<SpriteAtlasService>();
}

void InitializeForUser() {
    Initialize<IEventDataService>();
    Initialize<ILexaroProfileService>();
    Initialize<ILexaroPlayerService>();
    Initialize<IIngameBadgesService>();
    Initialize<ICommodityIconService>();
    Initialize(FeatureName::TERMS_OF_SERVICE);
}

void InitializeForGames(ParallelActionTask& awaited) {
    NamePopups();
    NameNewGamePopups();
    LockedFeaturePopupContent::NameForRules();
    NameOptionsPopups();
    NameModePopups();
    NameStreamlinePopups();
    NameWelcomePopups();
    NameBlitzPopups();
    NameAdventuresPopups();
    Initialize<ITriggerService>(awaited.Add());
    Initialize<IBotService>(awaited.Add());
}

void InitializeAssets([[maybe_unused]] ParallelActionTask& awaited) {
    Initialize<ILocalizationService>(awaited.Add());
}

void InitializeForProfile(ParallelActionTask& awaited) {
    Initialize<LexaroManifestService>(awaited.Add());
}

void InitializeLate() {
    Initialize<IHomeLobbyService>();
    Initialize<LobbyFooterConfigService>();
    Initialize<IEventsLobbyService>();
    Initialize<ILexaroOnboardingService>();
    Initialize<IBlitzService>();
    Initialize<IDuelsLeaderboardService>();
    Initialize<IGauntletService>();
    Initialize<IMultiplayerService>();
    Initialize<IGameCardService>();
    Initialize<IDailyPuzzleService>();
    Initialize<ILexaroArenaService>();
    Initialize<ICollectionsService>();
    Initialize<IRewardService>();
    Initialize(FeatureName::ADVENTURES);
    for (auto feature : {FeatureName::EDUCATION, FeatureName::SHOWDOWN, FeatureName::EOTT_NEXT_GAME, FeatureName::WORD_POWER_METER}) Initialize(feature);
    Initialize<IPrizeBoxService>();
    Initialize<ICharmsService>();
    Initialize<IVanityService>();
    Initialize<ISocialPlayerService>();
    InitializeChat();
    Initialize<IGameRoomsService>();
    Initialize<IFriendsPageService>();
    Initialize<MatchHistoryService>();
    Initialize<ChallengesService>();
    Initialize<IDailyPointChestService>();
    Initialize<IQuestService>();
    Initialize<IExerciseService>();
    Initialize<IEventCardService>();
    Initialize<IInboxService>();
    Initialize<ILeaguesService>();
    Initialize<ILexaroMastersService>();
    Initialize<IToastService>();
    Initialize<ILexaroExpressService>();
    Initialize<IGameTypeEntryConfigService>();
}

void InitializeComplete() {
    Initialize<ConnectionWatch>();
}

}
