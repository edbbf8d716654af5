#include "sdk/ads/api/records/ads.h"

#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/play/api/enums/game.h"
#include "rules/triggers/api/records/rules.h"

namespace Harbix {

const RecordType AdsConfig::record = RecordType::Of<AdsConfig>("AdsConfig", nullptr, {
    {1, "EnableBanners", &AdsConfig::EnableBanners},
    {2, "EnableInterstitials", &AdsConfig::EnableInterstitials},
    {4, "InterstitialThreshold", &AdsConfig::InterstitialThreshold},
    {5, "InterstitialCooldown", &AdsConfig::InterstitialCooldown},
    {6, "BannerRules", &AdsConfig::BannerRules},
    {7, "InterstitialRules", &AdsConfig::InterstitialRules},
    {8, "IncentivizedAdUnitId", &AdsConfig::IncentivizedAdUnitId},
    {9, "Platform", &AdsConfig::Platform},
    {10, "Device", &AdsConfig::Device},
    {11, "Debug", &AdsConfig::Debug},
    {12, "BannerInitDelayGameLoad", &AdsConfig::BannerInitDelayGameLoad},
    {13, "BannerInitDelayLobby", &AdsConfig::BannerInitDelayLobby},
    {14, "EnableOfferwall", &AdsConfig::EnableOfferwall},
    {15, "OfferwallRules", &AdsConfig::OfferwallRules},
    {16, "LastRefresh", &AdsConfig::LastRefresh},
    {17, "InterstitialDailyCap", &AdsConfig::InterstitialDailyCap},
    {18, "InterstitialTurnsBetween", &AdsConfig::InterstitialTurnsBetween},
});

}

namespace Lexaro {

const RecordType AdsBannerConfigGameMode::record = RecordType::Of<AdsBannerConfigGameMode>("AdsBannerConfigGameMode", nullptr, {
    {1, "GameMode", &AdsBannerConfigGameMode::GameMode},
    {2, "Multiplayer", &AdsBannerConfigGameMode::Multiplayer},
    {3, "GameModeLobbyAssetBundleTag", &AdsBannerConfigGameMode::GameModeLobbyAssetBundleTag},
});

const RecordType AdsBannerConfig::record = RecordType::Of<AdsBannerConfig>("AdsBannerConfig", nullptr, {
    {1, "AllowLobby", &AdsBannerConfig::AllowLobby},
    {2, "AllowedGameModes", &AdsBannerConfig::AllowedGameModes},
});

const RecordType IncentivizedAdRewardedEvent::record = RecordType::Of<IncentivizedAdRewardedEvent>("IncentivizedAdRewardedEvent", nullptr, {
    {1, "RewardInboxId", &IncentivizedAdRewardedEvent::RewardInboxId},
});

const RecordType RewardedAdResponse::record = RecordType::Of<RewardedAdResponse>("RewardedAdResponse", nullptr, {
    {1, "Rewards", &RewardedAdResponse::Rewards},
    {2, "ExtraData", &RewardedAdResponse::ExtraData},
});

}
