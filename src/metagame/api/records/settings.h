// Settings for what players own, earn and buy.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

// If this is set, features stay locked until the player reaches their level. The server checks it, too.
inline const Setting<bool> LevelLocksHold{"level-locks-hold", true};
inline const Setting<bool> ChallengesAdUnlockEnabled{"challenges-ad-unlock-enabled"};
inline const Setting<bool> CharmsEnabled{"charms-enabled"};
inline const Setting<std::vector<double>> CharmsLocalNotificationSecondsBeforeExpiration{
    "charms-local-notification-seconds-before-expiration-list", [] { return std::vector{3600.0}; }};
inline const Setting<int> CharmsMaxNotificationsCount{"charms-max-notifications-count", 10};
inline const Setting<OrderedMap<Text, int>> CharmsRewardedVideoExtensionMapping{
    "charms-rv-extension-mapping"};
inline const Setting<std::vector<double>> CharmsToastNotificationSecondsBeforeExpiration{
    "charms-toast-notification-seconds-before-expiration", [] { return std::vector{600.0}; }};
inline const Setting<bool> CollectionsDownloadActiveAssets{"collections-download-active-assets"};
inline const Setting<bool> CollectionsEnabled{"collections-enabled"};
inline const Setting<Text> CollectionsFreePackStoreListingId{"collections-free-pack-store-listing-id"};
inline const Setting<int> DynamicContentQueueThreshold{"DynamicContentInstrumentation.QueueThreshold", 5};
inline const Setting<float> DynamicContentRulesRequestsSecondsDelay{"dyncon-rules-requests-seconds-delay", 3};
inline const Setting<bool> EottNextGameButtonFeatureEnabled{"eott-next-game-button-feature-enabled"};
inline const Setting<int> EventDataMaxOccurrenceDays{"event-data-max-occurrence-days", 60};
inline const Setting<OrderedMap<Text, Text>> EventsLobbyRepresentativeCharmMapping{
    "events-lobby-representative-charm-mapping"};
inline const Setting<int> IapMaxRetries{"iap-max-retries"};
// For development: clients can credit their own inventory with whatever they ask for.
inline const Setting<bool> InventoryAdjustMayCredit{"inventory-adjust-may-credit"};
inline const Setting<OrderedMap<Text, Text>> LocalPaymentConversion{"local-payment-conversion"};
// A store without real payments gives away what would cost money. If this is set, each player gets only one
// such gift a week.
inline const Setting<bool> OneGiftAWeek{"one-gift-a-week"};
inline const Setting<int> PrepurchaseThresholdCoins{"prepurchase-threshold-coins", 2500};
inline const Setting<int> PrepurchaseThresholdGems{"prepurchase-threshold-gems", 50};
inline const Setting<float> PrizeBoxRewardVideoLoadingTimeout{"pricebox-reward-video-loading-timeout", 10.f};
inline const Setting<bool> PrizeBoxSkipButtonEnabled{"prizebox-skip-button-enabled"};
inline const Setting<OrderedMap<Text, bool>> ProfileViewConfig{"profile-view-config"};
inline const Setting<float> PurchaseUnknownErrorDelaySeconds{"purchase-unknown-error-delay-seconds", 10.f};
inline const Setting<int> RewardedVideoMaxRewardsPerSessionOnTimeout{
    "rv-max-rewards-per-session-on-timeout", 5};
inline const Setting<std::vector<Text>> StoreLobbySections{"store-lobby-sections"};
inline const Setting<bool> TermsOfServiceFeatureEnabled{"terms-of-service-feature-enabled"};
inline const Setting<bool> WpmFeatureEnabled{"wpm-feature-enabled"};

}
