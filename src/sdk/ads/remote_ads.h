// What the maker's remote configuration says of adverts. It is asked anew each time, so a new answer holds at once.
//
//   AdsConfig-android           how they are run: the auction, what is told of them, when one is ended that never ends
//   AdsSupplyConfig             how many there are for a place (supply.h)
//   AdsDemand-android           which network may serve which kind
//   PlayerShieldConfig-android  who sees none (player_shield.h)
#pragma once
#include "base/value.h"
#include "sdk/ads/house_network.h"

namespace Corvane {
struct ConfigProperty;
}

namespace Harbix::RemoteAds {

inline constexpr const char* Version = "10.2.4";  // of this package
inline constexpr const char *Tuning = "AdsConfig-android", *Supply = "AdsSupplyConfig", *Demand = "AdsDemand-android", *Shield = "PlayerShieldConfig-android";

void Register();  // while the packages start: only what is registered is ever asked for

Ref<Corvane::ConfigProperty> Find(const char* type, const char* key, const std::vector<Text>& tags = {});
Text Setting(const char* key, const std::vector<Text>& tags = {});  // of the first type; null when it says nothing
double Number(const char* key, double otherwise, const std::vector<Text>& tags = {});
bool IsTrue(const Text& value);  // in any case, with blanks around it

Text TagOf(AdType type);  // "type_interstitial"

// As long as nothing is said of the demand, every network serves every kind.
bool Serves(AdMediator mediator, AdType type);
inline bool IsServed(AdType type) {
    if (type == AdType::OFFERWALL) return Serves(AdMediator::TAPJOY, type);
    return Serves(AdMediator::MAX, type) || Serves(AdMediator::NIMBUS, type);
}
Value DemandOf(AdMediator mediator, AdType type);  // what is said of the two; none when nothing is
Text UnitOf(AdType type);                          // under which the networks know this kind
Text DemandInfo();                                 // which properties decide on the demand, for a report

}
