// The auction for a place on the screen: a second network may bid against the advert that is at hand. Its bid has to reach a
// floor, which is what that advert earns, or would by the forecast, and a padding on top.
//
//   if (_auction.IsOpen()) _auction.LoadForecast();
//   …
//   if (_auction.IsWonBy(bid, AdType::REWARDED, &atHand)) …
//
// It is open only while the maker's remote configuration says so: type "AdsConfig-android", "bidvault_enabled", with the token
// and the secret that the forecast asks for. The paddings are those of "AdsDemand-android".
#pragma once
#include "base/record.h"
#include "base/routine.h"
#include "sdk/ads/house_network.h"

namespace Harbix {

// What a network offers for an ad unit, and what it is expected to earn; in dollars for a thousand times.
struct AdLineItem : Record {
    Text networkLineItemId, networkName;
    double estimatedCpm = 0, mediatorCpm = 0, paddingPercentage = 0;
    bool shouldIgnore = false, isExact = false, isAdvancedBidding = false, isBackfill = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdUnitForecast : Record {
    Text adUnitId;
    std::vector<Ref<AdLineItem>> lineItems;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

enum class ImpressionPrecision : uint8_t { EXACT, PUBLISHER_DEFINED, ESTIMATED, UNKNOWN };

// What a loaded advert brings each time; in dollars.
struct AdValue {
    Text AdUnitId, LineItemId, Network;
    double Revenue = 0;
    ImpressionPrecision Precision = ImpressionPrecision::UNKNOWN;
};

class AdAuction : public Tracked {
public:
    static bool IsOpen();
    void LoadForecast();  // unless the last one is still fresh; it is kept on this device
    void Take(std::string_view forecast);

    // None: there is no telling, and nobody may bid. Nothing at hand: 0.
    std::optional<double> FloorPrice(AdType type, const AdValue* atHand) const;
    bool IsWonBy(double bid, AdType type, const AdValue* atHand) const;

private:
    Routine Ask();
    const AdLineItem* ForecastOf(const AdValue& atHand) const;

    std::map<Text, Ref<AdUnitForecast>> _forecast;  // by ad unit
    Routines _routines;
};

}
