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

RECORD(AdLineItem, networkLineItemId = 1, networkName = 2, estimatedCpm = 3, mediatorCpm = 4,
    paddingPercentage = 5, shouldIgnore = 6, isExact = 7, isAdvancedBidding = 8, isBackfill = 9);
RECORD(AdUnitForecast, adUnitId = 1, lineItems = 2);

static constexpr const char* Kept = "QD.Ads.RTB.AdUnits";
static constexpr const char* KeptSince = "QD.Ads.RTB.LastDownload";

static std::vector<Text> AdUnits() {
    return {RemoteAds::UnitOf(AdType::INTERSTITIAL), RemoteAds::UnitOf(AdType::REWARDED)};
}

bool AdAuction::IsOpen() {
    return RemoteAds::AuctionEnabled() && !RemoteAds::ForecastToken().Empty() &&
        !RemoteAds::ForecastSecret().Empty();
}

// ---- The forecast ----

void AdAuction::LoadForecast() {
    if (!IsOpen()) return;
    Take(PlayerPrefsProxy::GetString(Kept).OrIfEmpty("[]").View());
    const auto since = ParseNumber<double>(PlayerPrefsProxy::GetString(KeptSince));
    const bool isFresh = since &&
        IsFresh(DateTime::FromUnixSeconds(*since), TimeSpan::FromHours(RemoteAds::ForecastHours()),
            DateTime::UtcNow());
    if (!isFresh || !std::ranges::all_of(AdUnits(), [&](auto& unit) { return _forecast.contains(unit); })) {
        _routines.Start(Ask());
    }
}

Routine AdAuction::Ask() {
    Corvane::SdkService<Corvane::ServiceHost> host;
    co_await Until([host] { return host->IsReachable(); });
    const Text key = Corvane::CommonConfig::GetConfig().ApiKey;
    const auto asked = AdUnits();
    auto units = asked;
    std::ranges::sort(units);
    const std::string signedText = Concat(Join(units, ":"), ':', key);
    const auto answer = co_await Engine::Http::Send({
        .url = Concat(host->Address(), "/v2/product/", key, "/ad-units?adUnitId=", Join(asked, "&adUnitId=")),
        .headers = {{"Authorization", Concat("Bearer ", RemoteAds::ForecastToken())},
            {"X-Bidvault-Signature",
                HexLower(HmacSha256(AsBytes(RemoteAds::ForecastSecret().View()), AsBytes(signedText)))}},
        .timeout = RemoteAds::ForecastTimeout(),
    });
    if (!answer.Ok()) co_return Log::Warn("Failed to download adUnits from Bidvault.");
    if (!Take(answer.Text())) co_return;
    PlayerPrefsProxy::PutString(Kept, answer.Text());
    PlayerPrefsProxy::PutString(KeptSince, Concat(DateTime::UtcNow().UnixSeconds()));
}

// Returns false if the forecast can't be read; the last one stays then. If a name is missing anywhere, no
// forecast is left. If two ad units have the same id, the first one counts.
bool AdAuction::Take(std::string_view forecast) try {
    std::map<Text, Ref<AdUnitForecast>> read;
    for (auto& unit : FromJson<std::vector<Ref<AdUnitForecast>>>(forecast)) {
        auto isNamed = [](auto& item) {
            return !item->networkLineItemId.Empty() && !item->networkName.Empty();
        };
        if (unit->adUnitId.Empty() || !std::ranges::all_of(unit->lineItems, isNamed)) {
            _forecast.clear();
            return true;
        }
        read.try_emplace(unit->adUnitId, unit);
    }
    _forecast = std::move(read);
    return true;
} catch (const FormatError& failure) {
    Log::Warn(failure);
    return false;
}

const AdLineItem* AdAuction::ForecastOf(const AdValue& atHand) const {
    const auto unit = _forecast.find(atHand.AdUnitId);
    if (unit == _forecast.end()) return nullptr;
    auto& items = unit->second->lineItems;
    auto item = std::ranges::find_if(items, [&](auto& item) {
        return item->networkLineItemId == atHand.LineItemId && item->networkName == atHand.Network;
    });
    return item == items.end() ? nullptr : item->Get();
}

// ---- The price ----

static std::optional<double> LiveCpm(const AdValue& atHand) {
    const bool isKnown = atHand.Precision == ImpressionPrecision::EXACT ||
        atHand.Precision == ImpressionPrecision::PUBLISHER_DEFINED;
    return isKnown && atHand.Revenue > 0 ? std::optional(atHand.Revenue * 1000) : std::nullopt;
}

static std::optional<double> BaseCpm(const AdValue& atHand, const AdLineItem* forecast) {
    const auto live = LiveCpm(atHand);
    if (!forecast) return live;
    if (forecast->shouldIgnore) return std::nullopt;
    if (forecast->isBackfill) return 0;
    if (atHand.Precision == ImpressionPrecision::EXACT) return live;
    const double base = std::max(live.value_or(0), forecast->estimatedCpm);
    return base > 0 ? std::optional(base) : std::nullopt;
}

// In per cent. The configuration has a padding for each price band, and the bounds belong to the band. If
// several bands match, BELOW comes before BETWEEN, and BETWEEN before ABOVE.
static double PaddingFor(AdType type, double base) {
    const Value paddings = RemoteAds::DemandOf(AdMediator::NIMBUS, type)["paddings"];
    if (!paddings.Is<Value::List>()) return 0;
    std::array<std::optional<double>, 3> found;  // by rank: the first band of each type that matches
    for (auto& band : paddings.As<Value::List>()) {
        if (band["padding"].None()) continue;
        const Text kind = band["paddingType"].ToText();
        const bool isUnder = !band["maxCpm"].None() && base <= band["maxCpm"].To<double>();
        const bool isOver = !band["minCpm"].None() && base >= band["minCpm"].To<double>();
        int rank = -1;
        if (kind == "BELOW" && isUnder) rank = 0;
        if (kind == "BETWEEN" && isUnder && isOver) rank = 1;
        if (kind == "ABOVE" && isOver) rank = 2;
        if (rank >= 0 && !found[rank]) found[rank] = band["padding"].To<double>();
    }
    return found[0].value_or(found[1].value_or(found[2].value_or(0)));
}

std::optional<double> AdAuction::FloorPrice(AdType type, const AdValue* atHand) const {
    if (!atHand) return 0;
    const auto* forecast = ForecastOf(*atHand);
    const auto base = BaseCpm(*atHand, forecast);
    if (!base || *base == 0) return base;
    const std::vector<Text> tags{
        RemoteAds::TagOf(type), Concat("unit_", atHand->AdUnitId), Concat("net_", ToLower(atHand->Network))};
    const double extra = forecast ? forecast->paddingPercentage : RemoteAds::ExtraPadding(tags);
    return *base * (1 + (PaddingFor(type, *base) + extra) / 100);
}

bool AdAuction::IsWonBy(double bid, AdType type, const AdValue* atHand) const {
    const auto floor = FloorPrice(type, atHand);
    return floor && *floor <= bid * 1000;
}

}
