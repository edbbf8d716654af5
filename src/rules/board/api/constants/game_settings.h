// Names of the settings that the server sends, and a few of their defaults.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace Constants::GameSettings {
// A value used directly, not the name of a setting. The same goes for the two defaults that
// follow.
inline constexpr float TossUpRevealSeconds = 0.8f;
// The default for SyncWaitDuration further down. It is a float, so fractions of a second can be
// expressed.
inline constexpr float DefaultSyncWaitDuration = 3.0f;
// The default for LexaroExpressEnabled: without a value from the server, the feature counts as
// off.
inline constexpr bool DefaultLexaroExpressEnabled = false;
// A prefix to put before a token, not a complete name.
inline constexpr std::string_view FacebookBragTokenPrefix = "tk_";
// The three screen properties use underscores, unlike the hyphens in the names of most settings
// below.
inline constexpr std::string_view RequestScreenWidth = "screen_width";
inline constexpr std::string_view RequestScreenHeight = "screen_height";
inline constexpr std::string_view RequestScreenDpi = "screen_dpi";
// The key of the performance level. The two constants after it are the values it can be given
// here, not further keys.
inline constexpr std::string_view ClientPerformanceLevelKey = "clientPerformanceLevel";
inline constexpr std::string_view ClientPerformanceLevelHighValue = "high";
inline constexpr std::string_view ClientPerformanceLevelLowValue = "low";
// The spelling "degregation" is part of all four names. A name spelled in another way would be a
// different setting and wouldn't be found.
inline constexpr std::string_view AppleResolutionThresholdConfigKey = "degregation-res-threshold-apple";
inline constexpr std::string_view AppleOsThresholdConfigKey = "degregation-os-threshold-apple";
inline constexpr std::string_view AndroidResolutionThresholdConfigKey = "degregation-res-threshold-android";
inline constexpr std::string_view AndroidOsThresholdConfigKey = "degregation-os-threshold-android";
// Each platform has its own minimum version. MinClientVersionHardDepKey below has the shorter text
// "min-client-version", without the platform or the deprecation.
inline constexpr std::string_view MinClientVersionHardDepIos = "min-client-version-hard-deprecation-ios";
inline constexpr std::string_view MinClientVersionHardDepAndroid = "min-client-version-hard-deprecation-android";
inline constexpr std::string_view OverrideAppleID = "override-apple-id";
inline constexpr std::string_view OverrideAndroidID = "override-android-id";
inline constexpr std::string_view MinClientVersionHardDepKey = "min-client-version";
inline constexpr std::string_view MinTurnsToFavorite = "favoriting-min-turns";
inline constexpr std::string_view ForcedRandomSeed = "forced-random-seed";
inline constexpr std::string_view FacebookFriendJoinsIncentivization = "fb-friend-joins-incentivization";
// The text says "word-drop" where the constant says DaroRedi, so search the server's settings for
// the text.
inline constexpr std::string_view DaroRediWordCelebrationsConfig = "word-drop-word-celebrations-config";
inline constexpr std::string_view RaradidWordCelebrationsConfig = "raradid-word-celebrations-config";
inline constexpr std::string_view DailyPuzzleCelebrationsConfig = "daily-puzzle-word-celebrations-config";
inline constexpr std::string_view DuelModuleConfig = "duel-module-config";
inline constexpr std::string_view GauntletModuleConfig = "gauntlet-module-config";
// One setting for each number of boards from 1 to 6. The number is inside the text, so a lookup
// for 3 boards needs "gauntlet-difficulty-distribution-3-board". There is no name for 0 or 7
// boards.
inline constexpr std::string_view GauntletDifficultyDistribution1Board = "gauntlet-difficulty-distribution-1-board";
inline constexpr std::string_view GauntletDifficultyDistribution2Board = "gauntlet-difficulty-distribution-2-board";
inline constexpr std::string_view GauntletDifficultyDistribution3Board = "gauntlet-difficulty-distribution-3-board";
inline constexpr std::string_view GauntletDifficultyDistribution4Board = "gauntlet-difficulty-distribution-4-board";
inline constexpr std::string_view GauntletDifficultyDistribution5Board = "gauntlet-difficulty-distribution-5-board";
inline constexpr std::string_view GauntletDifficultyDistribution6Board = "gauntlet-difficulty-distribution-6-board";
inline constexpr std::string_view GauntletSegmentScoreConfig = "gauntlet-segment-score-config";
inline constexpr std::string_view ExpressModuleConfig = "express-module-config";
// The four settings for friends share the beginning "friends-module-", but each is looked up by
// its full name.
inline constexpr std::string_view FriendsModuleConfig = "friends-module-config";
inline constexpr std::string_view FriendsModuleConfigStreamline = "friends-module-config-streamline";
inline constexpr std::string_view FriendsModuleBotConfig = "friends-module-bot-config";
inline constexpr std::string_view FriendsModuleClientConfig = "friends-module-client-config";
inline constexpr std::string_view StartGameFlowShowMenu = "start-game-flow-show-menu";
inline constexpr std::string_view ArenaViewConfig = "arena-view-config";
// The general cooldown. The next two names put "gauntlet-" or "adventure-" in front of the same
// text for their own modes.
inline constexpr std::string_view SegmentedCooldownConfig = "segmented-cooldown-config";
inline constexpr std::string_view GauntletSegmentedCooldownConfig = "gauntlet-segmented-cooldown-config";
inline constexpr std::string_view AdventureSegmentedCooldownConfig = "adventure-segmented-cooldown-config";
inline constexpr std::string_view InboxViewConfig = "inbox-view-config";
inline constexpr std::string_view ProfileViewConfig = "profile-view-config";
inline constexpr std::string_view FtueQuestPushConfig = "ftue-quest-push-config";
// DefaultSyncWaitDuration above belongs to this name.
inline constexpr std::string_view SyncWaitDuration = "sync-wait-duration";
inline constexpr std::string_view LexaroExpressEnabled = "lexaro-express-enabled";
// The four polling delays end in "-v2", which the constants don't show. Without the ending the
// name would be a different setting.
inline constexpr std::string_view GamePollingDelayBots = "game-polling-delay-bots-v2";
inline constexpr std::string_view GamePollingDelayHumans = "game-polling-delay-humans-v2";
inline constexpr std::string_view GamePollingDelayDuels = "game-polling-delay-duels-v2";
inline constexpr std::string_view GamePollingDelaySyncSelf = "game-polling-delay-sync-self-v2";
inline constexpr std::string_view ArenaConfig = "arena-config";
inline constexpr std::string_view SearchPlayersResultsTake = "search-players-results-take";
// The window's length and the number of refunds in it are two settings, and a limit on refunds
// needs both.
inline constexpr std::string_view RefundWindowHours = "refund-window-hours";
inline constexpr std::string_view RefundsInWindow = "refund-refunds-in-window";
inline constexpr std::string_view VIPUserIdsConfig = "vip-user-ids";
inline constexpr std::string_view LexaroMastersFeatureEnabled = "lexaro-masters-feature-enabled";
inline constexpr std::string_view LexaroMastersFeatureUnlockLevel = "lexaro-masters-feature-unlock-level";
// These names begin with the plural "adventures-", whereas the cooldown above begins with
// "adventure-".
inline constexpr std::string_view AdventuresEndGamePurchaseConfig = "adventures-end-game-purchase-config";
inline constexpr std::string_view AdventuresFeatureConfig = "adventures-feature-config";
inline constexpr std::string_view AdventuresDifficultyConfig = "adventures-difficulty-config";
inline constexpr std::string_view AdventuresRackDifficultyConfig = "adventures-rack-difficulty-config";
inline constexpr std::string_view AdventuresRunDifficultyConfig = "adventures-run-difficulty-config";
// The feature has its own switch, apart from the settings for its fee, difficulty and special
// tiles.
inline constexpr std::string_view ShowdownFeatureEnabled = "showdown-feature-enabled";
inline constexpr std::string_view ShowdownEntryFeeConfig = "showdown-entry-fee-config";
inline constexpr std::string_view ShowdownDifficultySegmentConfig = "showdown-difficulty-segment-config";
inline constexpr std::string_view ShowdownSpecialTilesSegmentConfig = "showdown-special-tiles-segment-config";
inline constexpr std::string_view CharmsGracePeriodSeconds = "charms-grace-period-seconds";
// The text shortens "rewarded video" to "rv".
inline constexpr std::string_view CharmsRewardedVideoExtensionMapping = "charms-rv-extension-mapping";
// "chatroom" is one word here, while the game room settings below write "game-room".
inline constexpr std::string_view ChatRoomPageSize = "chatroom-page-size";
// Enabled and visible are separate settings, so a feature can be shown while it is still closed.
// Both names end in "-segmented".
inline constexpr std::string_view MultiplayerFeatureEnabled = "multiplayer-feature-enabled-segmented";
inline constexpr std::string_view MultiplayerFeatureVisible = "multiplayer-feature-visible-segmented";
inline constexpr std::string_view EventsLobbyPromotedGamesSectionConfig = "events-lobby-promoted-games-section-config";
inline constexpr std::string_view GameRoomFeaturedRoom = "game-room-recommendation-featured-room";
// The two settings for standard tournaments don't begin with "game-room-", although their
// constants begin with GameRoom.
inline constexpr std::string_view GameRoomStdTournamentMaxPlayers = "standard-tournament-max-players";
inline constexpr std::string_view GameRoomStdTournamentPlayerTime = "standard-tournament-player-time-s";
inline constexpr std::string_view GameRoomMaxSpecialTournaments = "game-room-max-special-tournaments-count";
inline constexpr std::string_view GameRoomReasonToJoinBuddiesCount = "game-room-reason-to-join-buddies-count";
inline constexpr std::string_view CardItemPackTypeConfig = "card-item-pack-config";
inline constexpr std::string_view CollectionsScrapConfig = "collections-scrap-config";
inline constexpr std::string_view MultiplayerMinClientVersionGameConfigKey = "multiplayer-min-client-version";
// The default for the name above. It is a text, so compare versions part by part as numbers: as
// plain texts, "1.9.0" would sort after "1.40.0" because '9' is greater than '4'.
inline constexpr std::string_view MultiplayerDefaultMinClientVersion = "1.40.0";
inline constexpr std::string_view BannerAdsConfig = "banner-ads-config";
// This name ends in "configuration" written out, not in "config".
inline constexpr std::string_view HomeLobbyButtonConfig = "home-lobby-button-configuration";
}

}
