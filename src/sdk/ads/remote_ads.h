// What the maker's remote configuration says of adverts. It is asked anew each time, so a new answer holds at once.
//
//   AdsConfig-android           how they are run: the auction, what is told of them, when one is ended that never ends
//   AdsSupplyConfig             how many there are for a place (supply.h)
//   AdsDemand-android           which network may serve which kind
//   PlayerShieldConfig-android  who sees none (player_shield.h)
#pragma once
#include "base/value.h"
#include "sdk/ads/house_network.h"
#include "sdk/config/dynamic_config.h"

namespace Harbix::RemoteAds {

inline constexpr const char* Version = "10.2.4";  // of this package
inline constexpr const char *Tuning = "AdsConfig-android", *Supply = "AdsSupplyConfig",
                            *Demand = "AdsDemand-android", *Shield = "PlayerShieldConfig-android";

void Register();  // while the packages start: only what is registered is ever asked for

Text TagOf(AdType type);  // "type_interstitial"

using Corvane::DynamicSetting;

// Delays in seconds, named with the tag of the kind.
// below 0: not before one is asked for
inline const DynamicSetting<double> FirstLoadDelay{Tuning, "init_delay_seconds"};
inline const DynamicSetting<double> DismissDelay{Tuning, "fullscreen_artificial_dismiss_delay_seconds"};
inline const DynamicSetting<double> ExtraDismissDelay{
    Tuning, "fullscreen_artificial_dismiss_extra_delay_seconds", 5};
inline const DynamicSetting<double> BidTimeout{Tuning, "nimbus_timeout_seconds", 5};
inline const DynamicSetting<double> BidderCloseDelay{Tuning, "nimbus_close_delay_seconds", 5};
inline const DynamicSetting<double> BidderLeastVideo{Tuning, "nimbus_min_video_duration_seconds", 15},
    BidderMostVideo{Tuning, "nimbus_max_video_duration_seconds", 30};

inline const DynamicSetting<bool> AuctionEnabled{Tuning, "bidvault_enabled"};
inline const DynamicSetting<Text> ForecastToken{Tuning, "bidvault_auth_token"},
    ForecastSecret{Tuning, "bidvault_signature_secret"};
inline const DynamicSetting<double> ForecastHours{Tuning, "bidvault_cache_refresh_interval_hours", 8},
    ForecastTimeout{Tuning, "bidvault_request_timeout_seconds", 5};
inline const DynamicSetting<double> ExtraPadding{Tuning, "rtb_extra_padding_percent"};

inline const DynamicSetting<double> SampledSessions{Tuning, "events_sampling_ratio", 1};
inline const DynamicSetting<Text> MandatoryEvents{
    Tuning, "events_mandatory", "sys.ad_will_display,sys.ad_display_failed"};

inline const DynamicSetting<bool> KindEnabled{Supply, "ads_enabled", true};
inline const DynamicSetting<Value> SupplyOfPlace{Supply, "properties"};
inline const DynamicSetting<Value> AccountOfNetwork{Demand, "general_config"},
    NetworksOfKind{Demand, "adtype_config"};
inline const DynamicSetting<Value> ShieldRules{Shield, ""};  // each has a key of its own

// As long as nothing is said of the demand, every network serves every kind.
bool Serves(AdMediator mediator, AdType type);
inline bool IsServed(AdType type) {
    if (type == AdType::OFFERWALL) return Serves(AdMediator::TAPJOY, type);
    return Serves(AdMediator::MAX, type) || Serves(AdMediator::NIMBUS, type);
}
Value DemandOf(AdMediator mediator, AdType type);  // what is said of the two; none when nothing is
Text UnitOf(AdType type);  // under which the networks know this kind
Text DemandInfo();  // which properties decide on the demand, for a report

}
