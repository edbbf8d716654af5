/*
 * Gives each field of the advert records a number beside its name. The structs themselves are in
 * ads.h, and a field that is added there needs an entry here as well.
 */
#include "sdk/ads/api/records/ads.h"

#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/play/api/enums/game.h"
#include "rules/triggers/api/records/rules.h"

namespace Harbix {

// The numbers go from 2 to 4, so a field's position in the list doesn't tell its number.
RECORD(AdsConfig, EnableBanners = 1, EnableInterstitials = 2, InterstitialThreshold = 4, InterstitialCooldown = 5,
    BannerRules = 6, InterstitialRules = 7, IncentivizedAdUnitId = 8, Platform = 9, Device = 10, Debug = 11,
    BannerInitDelayGameLoad = 12, BannerInitDelayLobby = 13, EnableOfferwall = 14, OfferwallRules = 15, LastRefresh = 16,
    InterstitialDailyCap = 17, InterstitialTurnsBetween = 18);

}

namespace Lexaro {

RECORD(AdsBannerConfigGameMode, GameMode = 1, Multiplayer = 2, GameModeLobbyAssetBundleTag = 3);
RECORD(AdsBannerConfig, AllowLobby = 1, AllowedGameModes = 2);
RECORD(IncentivizedAdRewardedEvent, RewardInboxId = 1);
RECORD(RewardedAdResponse, Rewards = 1, ExtraData = 2);

}
