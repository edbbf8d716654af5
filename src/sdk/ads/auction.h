// The auction between two advert networks. If the first network has an advert, the second one may bid
// against it. The bid must reach a floor price: what the first advert earns, or will probably earn
// according to a forecast, plus a padding.
//
//   if (_auction.IsOpen()) _auction.LoadForecast();
//   …
//   if (_auction.IsWonBy(bid, AdType::REWARDED, &loadedAdvert)) …
//
// There are auctions only if the remote configuration allows them. This needs three properties of the type
// "AdsConfig-android": "bidvault_enabled", and the token and the secret for requesting the forecast. The
// paddings are in the type "AdsDemand-android".
#pragma once
#include "base/record.h"
#include "base/routine.h"
#include "sdk/ads/house_network.h"

namespace Harbix {

// A network's offer for an ad unit, and what it will probably earn, in dollars for 1,000 impressions.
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

// What a loaded advert earns when it is shown once, in dollars.
struct AdValue {
    Text AdUnitId, LineItemId, Network;
    double Revenue = 0;
    ImpressionPrecision Precision = ImpressionPrecision::UNKNOWN;
};

class AdAuction : public Tracked {
public:
    static bool IsOpen();
    // Uses the forecast that is stored on this device. If it is too old or incomplete, this requests a new
    // one.
    void LoadForecast();
    bool ReadForecast(std::string_view forecast);

    // For 1,000 impressions. 0 if there is no advert to bid against. Empty if the price is unknown: then
    // all bids lose.
    std::optional<double> FloorPrice(AdType type, const AdValue* loadedAdvert) const;
    bool IsWonBy(double bid, AdType type, const AdValue* loadedAdvert) const;

private:
    Routine DownloadForecast();
    const AdLineItem* ForecastOf(const AdValue& loadedAdvert) const;

    std::map<Text, Ref<AdUnitForecast>> _forecast;  // by ad unit
    Routines _routines;
};

}
