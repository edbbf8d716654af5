// Records about adverts: the configuration that the server sends, and rewards.
#pragma once
#include "platform/foundation/api/setting.h"
#include "base/record.h"
#include "platform/foundation/api/enums/session.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

struct GrantedRewardDto;
struct InventoryExtraData;

}

namespace Harbix {

// A declaration is enough here because the configuration holds its rules through Ref. Code that
// looks into a rule has to include the full record, as ads.cpp does.
struct RuleDto;

// By default banners, interstitials and the offer wall are all off, so a configuration that was
// never filled in allows none of them.
struct AdsConfig : Record {
    bool EnableBanners = false;
    bool EnableInterstitials = false;
    int InterstitialThreshold = 0;
    TimeSpan InterstitialCooldown;
    std::vector<Ref<RuleDto>> BannerRules;
    std::vector<Ref<RuleDto>> InterstitialRules;
    Text IncentivizedAdUnitId;
    ::Kindrel::Platform Platform{};
    Text Device;
    bool Debug = false;
    int BannerInitDelayGameLoad = 0;
    int BannerInitDelayLobby = 0;
    bool EnableOfferwall = false;
    std::vector<Ref<RuleDto>> OfferwallRules;
    // The default is the moment at which the object is created, not an empty date. A configuration
    // without this value therefore looks as if it had just been refreshed.
    DateTime LastRefresh = DateTime::UtcNow();
    int InterstitialDailyCap = 0;
    int InterstitialTurnsBetween = 0;

    // Defined by RECORD in ads.cpp. The override below lets code that only knows the base class
    // Record reach this description.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro {

struct AdsBannerConfigGameMode : Record {
    ::Lexaro::GameMode GameMode{};
    bool Multiplayer = false;
    Text GameModeLobbyAssetBundleTag;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdsBannerConfig : Record {
    bool AllowLobby = false;
    std::vector<Ref<AdsBannerConfigGameMode>> AllowedGameModes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct IncentivizedAdRewardedEvent : Record {
    Text RewardInboxId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RewardedAdResponse : Record {
    std::vector<Ref<GrantedRewardDto>> Rewards;
    Ref<InventoryExtraData> ExtraData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
// No default is given, so a reader has to allow for a missing configuration.
inline const Setting<Ref<AdsBannerConfig>> BannerPlaces{"ads-banner-placement-eligibility"};
}

}
