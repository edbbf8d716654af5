// The parts of the remote configuration that concern adverts. They are looked up at each use, so a change
// takes effect at once.
//
//   AdsConfig-android           auctions, reports, and when an advert that is stuck is closed
//   AdsSupplyConfig             how many adverts a place may have (supply.h)
//   AdsDemand-android           which network may provide which types of adverts
//   PlayerShieldConfig-android  which players see no adverts (player_shield.h)
#pragma once
#include "base/value.h"
#include "sdk/ads/house_network.h"
#include "sdk/config/dynamic_config.h"

namespace Harbix::RemoteAds {

inline constexpr const char* PackageVersion = "10.2.4";  // of this package
inline constexpr const char* TuningType = "AdsConfig-android";
inline constexpr const char* SupplyType = "AdsSupplyConfig";
inline constexpr const char* DemandType = "AdsDemand-android";
inline constexpr const char* ShieldType = "PlayerShieldConfig-android";

// Called while the SDK's packages start. Only registered types are ever requested.
void Register();

Text TagOf(AdType type);  // "type_interstitial"

using Corvane::DynamicSetting;

// All delays are in seconds, and are read with the tag of an advert type.
// If FirstLoadDelay is below 0, nothing is loaded until the game asks for an advert.
inline const DynamicSetting<double> FirstLoadDelay{TuningType, "init_delay_seconds"};
inline const DynamicSetting<double> DismissDelay{TuningType, "fullscreen_artificial_dismiss_delay_seconds"};
inline const DynamicSetting<double> ExtraDismissDelay{
    TuningType, "fullscreen_artificial_dismiss_extra_delay_seconds", 5};
inline const DynamicSetting<double> BidTimeout{TuningType, "nimbus_timeout_seconds", 5};
inline const DynamicSetting<double> BidderCloseDelay{TuningType, "nimbus_close_delay_seconds", 5};
inline const DynamicSetting<double> MinBidderVideoSeconds{
    TuningType, "nimbus_min_video_duration_seconds", 15};
inline const DynamicSetting<double> MaxBidderVideoSeconds{
    TuningType, "nimbus_max_video_duration_seconds", 30};

inline const DynamicSetting<bool> AuctionEnabled{TuningType, "bidvault_enabled"};
inline const DynamicSetting<Text> ForecastToken{TuningType, "bidvault_auth_token"};
inline const DynamicSetting<Text> ForecastSecret{TuningType, "bidvault_signature_secret"};
inline const DynamicSetting<double> ForecastHours{TuningType, "bidvault_cache_refresh_interval_hours", 8};
inline const DynamicSetting<double> ForecastTimeout{TuningType, "bidvault_request_timeout_seconds", 5};
inline const DynamicSetting<double> ExtraPadding{TuningType, "rtb_extra_padding_percent"};

inline const DynamicSetting<double> SampledSessions{TuningType, "events_sampling_ratio", 1};
inline const DynamicSetting<Text> MandatoryEvents{
    TuningType, "events_mandatory", "sys.ad_will_display,sys.ad_display_failed"};

inline const DynamicSetting<bool> AdTypeEnabled{SupplyType, "ads_enabled", true};
inline const DynamicSetting<Value> SupplyOfPlace{SupplyType, "properties"};
inline const DynamicSetting<Value> AccountOfNetwork{DemandType, "general_config"};
inline const DynamicSetting<Value> NetworksOfType{DemandType, "adtype_config"};
inline const DynamicSetting<Value> ShieldRules{ShieldType, ""};  // each rule has a key of its own

// Whether a network may provide adverts of a type. If the configuration says nothing about the type, every
// network may.
bool CanProvide(AdMediator mediator, AdType type);
inline bool HasProvider(AdType type) {
    if (type == AdType::OFFERWALL) return CanProvide(AdMediator::TAPJOY, type);
    return CanProvide(AdMediator::MAX, type) || CanProvide(AdMediator::NIMBUS, type);
}
Value DemandOf(AdMediator mediator, AdType type);  // the entry for this network and type, or none
Text AdUnitOf(AdType type);  // the ad unit, by which the networks know this type
Text DemandInfo();  // which properties decide about the demand, as JSON

}
