// Settings of the modes. Times are in seconds, unless the name says otherwise.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

// Each setting is an inline variable, so the files that include this header share one object
// instead of getting a copy each. The first argument is the key and the second the default value;
// a setting without a second argument names no default here. A key need not resemble its variable:
// this one begins with ab- and says ftue where the variable says Tutorial, so look for both when
// you rename either.
inline const Setting<bool> AdventuresLobbyTutorial{"ab-adventures-lobby-ftue", true};
inline const Setting<int> AdventuresBlankTileScore{"adventures-blank-tile-score"};
inline const Setting<int> AdventuresBoardIdleTime{"adventures-board-idle-time", 30};
inline const Setting<bool> AdventuresEnabled{"adventures-enabled"};
inline const Setting<bool> AdventuresEndNotificationEnabled{"adventures-end-notification-enabled", true};
inline const Setting<int> AdventuresEndNotificationLevelsComplete{
    "adventures-end-notification-levels-complete", 60};
// 259200 seconds are 3 days: 3 × 24 × 3600.
inline const Setting<int> AdventuresEndNotificationOffsetSeconds{
    "adventures-end-notification-offset-seconds", 259200};
inline const Setting<bool> AdventuresEndToastEnabled{"adventures-end-toast-enabled", true};
// Counted in days, as the name says. To compare it with a time in seconds, multiply by 86400: 60
// days are 5,184,000 seconds.
inline const Setting<int> AdventuresEventPlayedOffsetDays{"adventures-event-played-offset-days", 60};
inline const Setting<bool> AdventuresLivesFullNotificationEnabled{
    "adventures-lives-full-notification-enabled", true};
inline const Setting<bool> AdventuresLivesFullToastEnabled{"adventures-lives-full-toast-enabled", true};
// Has to stay a float, since as an int the default of 0.8 would become 0.
inline const Setting<float> AdventuresSoCloseScoreThreshold{"adventures-soclose-score-threshold", 0.8f};
inline const Setting<bool> AdventuresStartNotificationEnabled{"adventures-start-notification-enabled", true};
inline const Setting<bool> AdventuresStartToastEnabled{"adventures-start-toast-enabled", true};
// After the end of a round, the server waits this long for words that are still on their way.
inline const Setting<int> ArenaLateWordsSeconds{"arena-late-words-seconds", 60};
// 480 seconds are 8 minutes. A player who takes 20 turns has 24 seconds for each of them on
// average.
inline const Setting<int> BlitzPlayerSeconds{"blitz-player-seconds", 480};  // for all of a player's turns
inline const Setting<bool> BlitzQuickMatchEnabled{"blitz-quick-match-enabled"};
inline const Setting<bool> DailyPuzzleBypassHintPriceAvailable{"daily-puzzle-bypass-hint-price-available"};
inline const Setting<bool> DailyPuzzleEnabled{"daily-puzzle-enabled"};
// The gauntlet has the same default of 60 under a key of its own, so a change here doesn't reach
// GauntletCooldownAdsThreshold.
inline const Setting<int> DuelsCooldownAdsThreshold{"duels-cooldown-ads-threshold", 60};
inline const Setting<bool> DuelsForceCompleteAllowed{"duels-force-complete-allowed"};  // for development
inline const Setting<bool> EventsLobbyFeatureEnabled{"events-lobby-feature-enabled"};
inline const Setting<int> EventsLobbyV2UnlockLevel{"events-lobby-v2-unlock-level", 4};
// The sections of the events lobby, or the events in one of these sections.
inline const Setting<std::vector<Text>> EventsLobbyList{
    "events-lobby-{containers|containers-v2|game-modes|special-events|promoted-event|recommended-events|"
    "all-games}-configuration"};
inline const Setting<bool> GameRoomsTournamentsChatEnabled{"game-rooms-tournaments-chat-enabled", true};
// How the client restarts after a change to or from the streamlined game: a SwapReloadType.
inline const Setting<int> GameModeChangeReloadType{"gamemode-change-reload-type", 1};
// 300 seconds are 5 minutes. ShowdownCacheExpiringTime defaults to an hour, so don't expect both
// caches to expire at the same pace.
inline const Setting<int> GauntletCacheExpiringTime{"gauntlet-cache-expiring-time", 300};
inline const Setting<int> GauntletCooldownAdsThreshold{"gauntlet-cooldown-ads-threshold", 60};
inline const Setting<bool> GauntletFeatureEnabled{"gauntlet-feature-enabled"};
inline const Setting<int> GauntletShowBoardSwapFtueLevel{"gauntlet-show-board-swap-ftue-level", 4};
// Players who haven't played for so many days aren't shown the result of a league. −1: no limit.
inline const Setting<int> HideArenaDemotionInactiveDays{"hide-arena-demotion-inactive-days", -1};
inline const Setting<bool> LexaroExpressEnabled{"lexaro-express-enabled"};
inline const Setting<std::vector<int>> LexaroExpressTurnMessage{"lexaro-express-turn-message"};
inline const Setting<std::vector<Text>> LexaroMastersChestsWithoutBadges{
    "lexaro-masters-chests-without-badges"};
inline const Setting<bool> LexaroMastersEndNotificationEnabled{
    "lexaro-masters-end-notification-enabled", true};
// One hour, against the three days of the matching setting for adventures.
inline const Setting<int> LexaroMastersEndNotificationOffsetSeconds{
    "lexaro-masters-end-notification-offset-seconds", 3600};
inline const Setting<bool> LexaroMastersFeatureEnabled{"lexaro-masters-feature-enabled", true};
inline const Setting<int> LexaroMastersFeatureUnlockLevel{"lexaro-masters-feature-unlock-level", 9};
inline const Setting<bool> LexaroMastersStartNotificationEnabled{
    "lexaro-masters-start-notification-enabled", true};
inline const Setting<bool> LexaroMastersToastTileReadyToCollectEnabled{
    "lexaro-masters-toast-tile-ready-to-collect-enabled", true};
// The defaults rise from this setting through the next two: 20 in the background, 30 when
// inactive, 90 when offline. They are three independent keys, so look at the other two when you
// change one, or the order is lost.
inline const Setting<float> LivePvpCheckBackgroundTime{"livepvp-check-background-time", 20};
inline const Setting<float> LivePvpCheckInactiveTime{"livepvp-check-inactive-time", 30};
inline const Setting<float> LivePvpCheckOfflineTime{"livepvp-check-offline-time", 90};
inline const Setting<float> LivePvpCheckThinkingTime{"livepvp-check-thinking-time", 3};
inline const Setting<float> LivePvpEnterRequestTimeout{"livepvp-enter-request-timeout", 10.f};
inline const Setting<bool> LivePvpFeatureEnabled{"livepvp-feature-enabled"};
inline const Setting<bool> LivePvpGameCardOnlineNowToggle{"livepvp-gamecard-online-now-toggle"};
// Ten times the default of LivePvpInviteWaitingTimeSeconds. The two waits have separate keys, and
// changing one leaves the other as it is.
inline const Setting<int> LivePvpInviteWaitingTimeOfflineSeconds{
    "livepvp-invite-waiting-time-offline-seconds", 100};
inline const Setting<int> LivePvpInviteWaitingTimeSeconds{"livepvp-invite-waiting-time-seconds", 10};
inline const Setting<bool> LivePvpMatchMeLiveInPlayWithFriendToggle{
    "livepvp-match-me-live-in-play-with-friend-toggle", true};
inline const Setting<bool> LivePvpMatchMeLiveToggle{"livepvp-match-me-live-toggle", true};
// This limit is a count and the next one a time, and each is set by itself. Five retries spread
// evenly over the 30 seconds would come every 6 seconds.
inline const Setting<int> LivePvpMatchMeMaxRetries{"livepvp-match-me-max-retries", 5};
inline const Setting<int> LivePvpMatchMeMaxWaitingTime{"livepvp-match-me-max-waiting-time", 30};
// By the rule of this file a time in seconds, although the name says frequency: 600 is 10 minutes.
// A larger value therefore means fewer notifications.
inline const Setting<int> LivePvpOpponentOnlineNotificationFrequency{
    "livepvp-opponent-online-notification-frequency", 600};
// 0: no notification, 1: a popup, 2: a toast
inline const Setting<int> LivePvpOpponentOnlineNotificationType{
    "livepvp-opponent-online-notification-type", 1};
// Also a time and not a rate: 10 means one signal every 10 seconds. Nine such intervals fit into
// the 90 seconds of LivePvpCheckOfflineTime; the closer this value comes to that one, the fewer
// lost signals it takes to reach the limit.
inline const Setting<float> LivePvpSendAliveFrequency{"livepvp-send-alive-frequency", 10};
// The upper bound stands before the lower one. With 0.25 and 0.75 seconds, the rate lies between
// four sends a second and four in three seconds. Keep the minimum at or below the maximum when you
// change either.
inline const Setting<float> LivePvpSendTilesIntervalMax{"livepvp-send-tiles-interval-max", 0.75f};
inline const Setting<float> LivePvpSendTilesIntervalMin{"livepvp-send-tiles-interval-min", 0.25f};
inline const Setting<bool> LivePvpShowOpponentPlayPreview{"livepvp-show-opponent-play-preview", true};
inline const Setting<int> MaxArenasListCount{"max-arenas-list-count", 3};
// Enabled and visible are separate switches with separate keys, so one can be on while the other
// is off. Neither names a default here.
inline const Setting<bool> MultiplayerFeatureEnabledSegmented{"multiplayer-feature-enabled-segmented"};
inline const Setting<bool> MultiplayerFeatureVisibleSegmented{"multiplayer-feature-visible-segmented"};
inline const Setting<bool> MultiplayerFriendsPageBigButtonVisibleSegmented{
    "multiplayer-friends-page-big-button-visible-segmented"};
inline const Setting<bool> MultiplayerFtueSkippable{"multiplayer-ftue-skippable", true};
inline const Setting<std::vector<int>> MultiplayerPreselectionBotsIds{"multiplayer-preselection-bots-ids"};
// 600 seconds are 10 minutes.
inline const Setting<float> NonActivePlayerKeySeconds{"non-active-player-key-seconds", 600};
inline const Setting<float> PeerDataTimeout{"peer-data-timeout", 5.f};
inline const Setting<int> ShowdownCacheExpiringTime{"showdown-cache-expiring-time", 3600};
inline const Setting<bool> ShowdownDebugEnabled{"showdown-debug-enabled"};  // for development
inline const Setting<bool> ShowdownFeatureEnabled{"showdown-feature-enabled"};
inline const Setting<bool> ShowdownProfileViewEnabled{"showdown-profile-view-enabled"};
inline const Setting<int> ShowdownVideoAdCutTime{"showdown-videoad-cut-time", 20};
// Names no default, while EventsLobbyV2UnlockLevel starts at 4 and LexaroMastersFeatureUnlockLevel
// at 9.
inline const Setting<int> StreamlineAlertSpotsUnlockLevel{"streamline-alert-spots-unlock-level"};
inline const Setting<bool> StreamlineAutomaticVaudryConversionEnabled{
    "streamline-automatic-vaudry-conversion-enabled", true};
// Names no default, although the settings for the choices below default to true. Those defaults
// alone don't tell whether the mode itself is on.
inline const Setting<bool> StreamlineModeEnabled{"streamline-mode-enabled"};
inline const Setting<bool> StreamlineShowSettingsChoice{"streamline-show-settings-choice", true};
inline const Setting<bool> StreamlineShowStartChoice{"streamline-show-start-choice", true};
inline const Setting<bool> StreamlineShowStartChoiceVaudry{"streamline-show-start-choice-vaudry", true};
inline const Setting<bool> StreamlineSkipAuthGateEnabled{"streamline-skip-auth-gate-enabled", true};
inline const Setting<float> SyncWaitDuration{"sync-wait-duration", 3.f};
inline const Setting<bool> UseLobbyEventsV2{"use-lobby-events-v2"};
// A switch in the negative: true hides the language, and hiding is the default. To show Turkish,
// the value has to be false.
inline const Setting<bool> WordSearchHideTurkishLanguage{"word-search-hide-turkish-language", true};

}
