/*
 * Works out the price that a rival bid has to reach, and keeps the forecast on which it partly
 * rests. LoadForecast starts with the stored text and, if that is old or incomplete, starts a
 * download whose answer goes through the same ReadForecast. FloorPrice looks up the loaded advert
 * in the forecast, chooses a base price and adds the paddings, and IsWonBy compares a bid with the
 * result. Until a download has finished, prices come from the earlier forecast or from the
 * advert's own revenue. Revenues and bids are for one impression, all other prices for 1,000.
 */
#include "sdk/ads/auction.h"

#include "base/encoding.h"
#include "base/hash.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/http.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/log.h"
#include "sdk/ads/remote_ads.h"
#include "sdk/core/common_config.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"

namespace Harbix {

// The field names are also the keys in the forecast's JSON, so renaming a field would stop it from
// being read.
RECORD(AdLineItem, networkLineItemId = 1, networkName = 2, estimatedCpm = 3, mediatorCpm = 4,
    paddingPercentage = 5, shouldIgnore = 6, isExact = 7, isAdvancedBidding = 8, isBackfill = 9);
RECORD(AdUnitForecast, adUnitId = 1, lineItems = 2);

static constexpr const char* ForecastKey = "QD.Ads.RTB.AdUnits";
static constexpr const char* ForecastDateKey = "QD.Ads.RTB.LastDownload";

static std::vector<Text> AdUnits() {
    return {RemoteAds::AdUnitOf(AdType::INTERSTITIAL), RemoteAds::AdUnitOf(AdType::REWARDED)};
}

bool AdAuction::IsOpen() {
    return RemoteAds::AuctionEnabled() && !RemoteAds::ForecastToken().Empty() &&
        !RemoteAds::ForecastSecret().Empty();
}

// ---- The forecast ----

void AdAuction::LoadForecast() {
    if (!IsOpen()) return;
    // If nothing is stored, "[]" gives an empty forecast instead of a format error. The ad units
    // are then missing below, which starts a download.
    ReadForecast(PlayerPrefsProxy::GetString(ForecastKey).OrIfEmpty("[]").View());
    const auto downloadTime = ParseNumber<double>(PlayerPrefsProxy::GetString(ForecastDateKey));
    const bool isFresh = downloadTime &&
        IsFresh(DateTime::FromUnixSeconds(*downloadTime), TimeSpan::FromHours(RemoteAds::ForecastHours()),
            DateTime::UtcNow());
    // A recent forecast is not enough: if the remote configuration names a new ad unit, the stored
    // text lacks it and has to be replaced.
    if (!isFresh || !std::ranges::all_of(AdUnits(), [&](auto& unit) { return _forecast.contains(unit); })) {
        _routines.Start(DownloadForecast());
    }
}

Routine AdAuction::DownloadForecast() {
    Corvane::SdkService<Corvane::ServiceHost> host;
    // This wait has no time limit. The timeout below only covers the request itself.
    co_await Until([host] { return host->IsReachable(); });
    const Text key = Corvane::CommonConfig::GetConfig().ApiKey;
    const auto requestedUnits = AdUnits();
    // The signature covers the ids in sorted order, while the address keeps the order of AdUnits.
    // For the units "b" and "a", the address asks for b and then a, but the signed text is "a:b:"
    // followed by the key.
    auto sortedUnits = requestedUnits;
    std::ranges::sort(sortedUnits);
    const std::string signedText = Concat(Join(sortedUnits, ":"), ':', key);
    const auto answer = co_await Engine::Http::Send({
        .url = Concat(
            host->Address(), "/v2/product/", key, "/ad-units?adUnitId=", Join(requestedUnits, "&adUnitId=")),
        .headers = {{"Authorization", Concat("Bearer ", RemoteAds::ForecastToken())},
            {"X-Bidvault-Signature",
                HexLower(HmacSha256(AsBytes(RemoteAds::ForecastSecret().View()), AsBytes(signedText)))}},
        .timeoutSeconds = RemoteAds::ForecastTimeout(),
    });
    if (!answer.Ok()) co_return Log::Warn("Failed to download adUnits from Bidvault.");
    // An unreadable answer must not replace the stored text or renew its date. The next
    // LoadForecast can then try again.
    if (!ReadForecast(answer.Text())) co_return;
    PlayerPrefsProxy::PutString(ForecastKey, answer.Text());
    PlayerPrefsProxy::PutString(ForecastDateKey, Concat(DateTime::UtcNow().UnixSeconds()));
}

// Returns false if the forecast can't be read; the last one stays then. If a name is missing anywhere, no
// forecast is left. If two ad units have the same id, the first one counts.
bool AdAuction::ReadForecast(std::string_view forecast) try {
    // Filled separately, so that a format error leaves the forecast in use untouched.
    std::map<Text, Ref<AdUnitForecast>> unitsById;
    for (auto& unit : FromJson<std::vector<Ref<AdUnitForecast>>>(forecast)) {
        auto isNamed = [](auto& item) {
            return !item->networkLineItemId.Empty() && !item->networkName.Empty();
        };
        if (unit->adUnitId.Empty() || !std::ranges::all_of(unit->lineItems, isNamed)) {
            _forecast.clear();
            // True means that the text was readable, so DownloadForecast stores it even though no
            // forecast is left. The next LoadForecast then misses the ad units and requests them
            // again.
            return true;
        }
        unitsById.try_emplace(unit->adUnitId, unit);
    }
    _forecast = std::move(unitsById);
    return true;
} catch (const FormatError& failure) {
    Log::Warn(failure);
    return false;
}

// The id and the network must both match. The result points into the forecast, so it must not be
// kept beyond the next ReadForecast.
const AdLineItem* AdAuction::ForecastOf(const AdValue& loadedAdvert) const {
    const auto unit = _forecast.find(loadedAdvert.AdUnitId);
    if (unit == _forecast.end()) return nullptr;
    auto& items = unit->second->lineItems;
    auto item = std::ranges::find_if(items, [&](auto& item) {
        return item->networkLineItemId == loadedAdvert.LineItemId &&
            item->networkName == loadedAdvert.Network;
    });
    return item == items.end() ? nullptr : item->Get();
}

// ---- The price ----

static std::optional<double> LiveCpm(const AdValue& loadedAdvert) {
    const bool isKnown = loadedAdvert.Precision == ImpressionPrecision::EXACT ||
        loadedAdvert.Precision == ImpressionPrecision::PUBLISHER_DEFINED;
    // Revenue is for one impression: 0.002 dollars become a price of 2. Estimated or unknown
    // revenue, or none, gives no price.
    return isKnown && loadedAdvert.Revenue > 0 ? std::optional(loadedAdvert.Revenue * 1000) : std::nullopt;
}

// An empty result makes all bids lose, while 0 lets any bid from 0 upwards win. The order of the
// checks matters: an ignored item has no price even if its revenue is exact, and a backfill item
// costs 0 whatever it earns.
static std::optional<double> BaseCpm(const AdValue& loadedAdvert, const AdLineItem* forecast) {
    const auto live = LiveCpm(loadedAdvert);
    if (!forecast) return live;
    if (forecast->shouldIgnore) return std::nullopt;
    if (forecast->isBackfill) return 0;
    // Exact revenue beats the forecast even if it is lower. If it is 0, the price is unknown and
    // the estimate doesn't step in.
    if (loadedAdvert.Precision == ImpressionPrecision::EXACT) return live;
    const double base = std::max(live.value_or(0), forecast->estimatedCpm);
    return base > 0 ? std::optional(base) : std::nullopt;
}

// In per cent. The configuration has a padding for each price band, and the bounds belong to the band. If
// several bands match, BELOW comes before BETWEEN, and BETWEEN before ABOVE.
static double PaddingFor(AdType type, double base) {
    const Value paddings = RemoteAds::DemandOf(AdMediator::NIMBUS, type)["paddings"];
    if (!paddings.Is<Value::List>()) return 0;
    std::array<std::optional<double>, 3> paddingByRank;  // by rank: the first band of each type that matches
    for (auto& band : paddings.As<Value::List>()) {
        // Skipped before the ranking, so that a band without a padding can't take the place of a
        // later one of its type.
        if (band["padding"].None()) continue;
        const Text kind = band["paddingType"].ToText();
        // Both bounds are inclusive, and a missing bound never matches. A base of 5 is under a
        // maxCpm of 5 and also over a minCpm of 5.
        const bool isUnder = !band["maxCpm"].None() && base <= band["maxCpm"].To<double>();
        const bool isOver = !band["minCpm"].None() && base >= band["minCpm"].To<double>();
        int rank = -1;
        if (kind == "BELOW" && isUnder) rank = 0;
        if (kind == "BETWEEN" && isUnder && isOver) rank = 1;
        if (kind == "ABOVE" && isOver) rank = 2;
        if (rank >= 0 && !paddingByRank[rank]) paddingByRank[rank] = band["padding"].To<double>();
    }
    return paddingByRank[0].value_or(paddingByRank[1].value_or(paddingByRank[2].value_or(0)));
}

std::optional<double> AdAuction::FloorPrice(AdType type, const AdValue* loadedAdvert) const {
    if (!loadedAdvert) return 0;
    const auto* forecast = ForecastOf(*loadedAdvert);
    const auto baseCpm = BaseCpm(*loadedAdvert, forecast);
    if (!baseCpm || *baseCpm == 0) return baseCpm;
    const std::vector<Text> tags{RemoteAds::TagOf(type), Concat("unit_", loadedAdvert->AdUnitId),
        Concat("net_", ToLower(loadedAdvert->Network))};
    // An item's own padding replaces the remote one, even if it is 0.
    const double extra = forecast ? forecast->paddingPercentage : RemoteAds::ExtraPadding(tags);
    // The two percentages are added before they are applied. A base of 3 with a band padding of 10
    // and an extra of 25 gives 3 * 1.35 = 4.05.
    return *baseCpm * (1 + (PaddingFor(type, *baseCpm) + extra) / 100);
}

bool AdAuction::IsWonBy(double bid, AdType type, const AdValue* loadedAdvert) const {
    const auto floor = FloorPrice(type, loadedAdvert);
    // A bid of 0.00375 counts as 3.75 and wins against a floor of exactly 3.75.
    return floor && *floor <= bid * 1000;
}

}
