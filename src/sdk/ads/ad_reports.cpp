/*
 * Turns the steps of an ad, from load to dismissal, into analytics events, and keeps a short
 * status text per ad type for the log and the error reporter. A load request stores an entry per
 * type and mediator, and a display request stores one per type. ReportUpcomingDisplay copies the
 * load into the display, which is how later events carry the ids of both funnels. A display
 * request must therefore come before the other reports about that display, apart from a skipped
 * one. Events pass through SendEvent, which drops those that are not mandatory when the session is
 * not sampled, while the status text is kept in either case.
 */
#include "sdk/ads/ad_reports.h"

#include "base/culture.h"
#include "base/guid.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/random.h"
#include "sdk/ads/remote_ads.h"
#include "sdk/ads/supply.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/config/dynamic_config.h"

namespace Harbix {

template <class E>
static Text LowerName(E value) {
    return ToLower(EnumName(value));
}

// Only MAX has a known network type here; any other mediator, NIMBUS included, is sent as
// "unknown".
static const char* NetworkTypeOf(AdMediator mediator) {
    return mediator == AdMediator::MAX ? "traditional" : "unknown";
}

// The extras as JSON, such as {"place":"Arena"}.
static Text ExtrasOf(const Placement& placement) {
    // Without extras the result is an empty text, not "{}".
    std::vector<std::string> pairs;
    for (auto& [key, value] : placement.Extras) pairs.push_back(Concat('"', key, "\":\"", value, '"'));
    return pairs.empty() ? Text() : Text(Concat('{', Join(pairs, ","), '}'));
}

// Takes the left map by value, so chains of + build a new map and leave the operands alone. The
// right map is applied last.
static Value::Map operator+(Value::Map facts, const Value::Map& more) {
    for (auto& [key, value] : more) facts.Set(key, value);
    return facts;
}

// Tells which property of the remote configuration has decided. If there is none, `defaultDescription`
// describes the decision.
static Value::Map PropertyFacts(
    const char* prefix, const char* defaultDescription, const Ref<Corvane::ConfigProperty>& property) {
    // With the prefix "supply_config" the keys are supply_config_id, supply_config_description and
    // supply_config_version. Without a property the id is empty and the version is 1. A property
    // that has an empty description is sent with an empty one, so the default stands only for a
    // missing property.
    return {{Concat(prefix, "_id"), property ? property->id.OrIfEmpty("") : Text("")},
        {Concat(prefix, "_description"),
            property ? property->description.OrIfEmpty("") : Text(defaultDescription)},
        {Concat(prefix, "_version"), property ? property->version : 1}};
}
static Value::Map EnabledFacts(AdType type) {
    return PropertyFacts(
        "ad_enabled_config", "Ads Enabled", RemoteAds::AdTypeEnabled.Find({RemoteAds::TagOf(type)}));
}
// The placement is looked up with a prefix: "Arena" is searched as "placement_Arena", next to the
// tag of the ad type.
static Value::Map SupplyFacts(AdType type, const Text& placement) {
    return PropertyFacts("supply_config", "Supply Config",
        RemoteAds::SupplyOfPlace.Find({RemoteAds::TagOf(type), Concat("placement_", placement)}));
}
static Value::Map UnitFacts(AdType type, bool isRefresh) {
    return {{"from_refresh", isRefresh}, {"ad_unit_id", RemoteAds::AdUnitOf(type)}};
}

AdReports::AdReports() {
    const double ratio = RemoteAds::SampledSessions();
    // Drawn once per object, so its events are sampled together or not at all. With a ratio of
    // 0.25 a draw of 0.2 is sampled and one of 0.3 is not. The test for ratio > 0 matters because
    // a draw of exactly 0 would otherwise pass a ratio of 0.
    _isSampled = ratio > 0 && ThreadSafeRandom::Random().NextDouble() <= ratio;
    for (auto type : {AdType::BANNER, AdType::OFFERWALL, AdType::INTERSTITIAL, AdType::REWARDED}) {
        // Indexing alone creates the entry. LastStepOf reads with at(), which needs it, and
        // RecordStep can then send a text for types that have had no step yet.
        _reports[type];
    }
}

// A sampled session reports everything. Otherwise the name must be in the comma-separated list of
// mandatory events, where spaces around a name do not matter.
bool AdReports::IsReported(const Text& event) const {
    if (_isSampled) return true;
    const Text mandatory = RemoteAds::MandatoryEvents();
    return std::ranges::any_of(
        Split(mandatory.View(), ","), [&](auto& each) { return Trim(each.View()) == event.View(); });
}

void AdReports::SendEvent(const char* event, const Value::Map& facts) {
    // The prefix is added before the check, so the mandatory list has to hold full names such as
    // "sys.ad_loaded".
    const Text name = Concat("sys.", event);
    if (IsReported(name)) Service<IAnalyticsEventApi>()->TrackCustomEvent(name, facts);
}

// ---- Facts that several events have in common ----

Value::Map AdReports::LoadFacts(AdType type, const Load& load) const {
    return {{"ad_type", LowerName(type)}, {"load_placement", "load"}, {"load_placement_extras", nullptr},
        {"load_funnel_id", load.Id}};
}

// Needs a display stored by ReportDisplayRequest, because at() does not create a missing entry.
Value::Map AdReports::DisplayFacts(AdType type) const {
    auto& display = _displays.at(type);
    return {{"ad_type", LowerName(type)}, {"display_placement", display.Placement},
        {"display_placement_extras", display.Extras}, {"display_funnel_id", display.Id}};
}

// Adds the load behind the display to DisplayFacts. The mediator and the load are filled in by
// ReportUpcomingDisplay, so these facts are complete only after that call.
Value::Map AdReports::ShownFacts(AdType type) const {
    auto& display = _displays.at(type);
    return DisplayFacts(type) +
        Value::Map{{"ad_mediator", LowerName(display.Mediator)}, {"ad_network", "house"},
            {"load_funnel_id", display.Loaded.Id}, {"load_placement", "load"},
            {"load_placement_extras", nullptr}} +
        UnitFacts(type, display.IsRefresh);
}

Value::Map AdReports::AdvertFacts(AdType type) const {
    return ShownFacts(type) + Value::Map{{"creative_id", _displays.at(type).Loaded.Creative}};
}

void AdReports::ReportInitialization() {
    SendEvent("ad_init_completed",
        {{"ad_tracking_enabled", false}, {"ad_demand_config", RemoteAds::DemandInfo()},
            {"is_tracked_session", _isSampled}});
}
void AdReports::ReportConsent(bool granted) {
    SendEvent(granted ? "ad_gdpr_granted" : "ad_gdpr_revoked", {});
}

// ---- The last step for each type ----

Text AdReports::LastStepOf(AdType type) const {
    // Builds a line such as "12:30:05 - Status: Shown | Network: house | Placement: Arena". The
    // time is in UTC, and parts without a value are left out.
    auto& report = _reports.at(type);
    std::string text = Concat(Format("{0:T}", report.Time), " - Status: ", report.Status);
    const std::pair<const char*, Text> parts[] = {{"Network", report.Network},
        {"Placement", report.Placement}, {"ItemId", report.ItemId}, {"FailReason", report.FailReason}};
    for (auto& [name, value] : parts) {
        if (!value.Empty()) text += Concat(" | ", name, ": ", value);
    }
    return text;
}

// Callers change the other fields of the report first, since the text is built and sent from here.
void AdReports::RecordStep(AdType type, const char* status) {
    auto& report = _reports[type];
    report.Status = status;
    report.Time = DateTime::UtcNow();
    Log::Info("AdReportTracker", {{"type", EnumName(type)}, {"ad_report", LastStepOf(type)}});
    // Banners change all the time. Their last step is sent with the next step of another type.
    if (type == AdType::BANNER) return;
    Service<Corvane::IErrorReporterApi> reporter;
    // Sends the texts of all types, not just the one that changed, which is how the banner text
    // gets out.
    for (auto& [each, last] : _reports) reporter->SetCustomData("ads", EnumName(each), LastStepOf(each));
}

// ---- Loading ----

void AdReports::ReportSkippedLoad(AdType type, const Text& detail, const Text& reason) {
    // This load is not stored in _loads, so its fresh id appears in this event only and a pending
    // load of the same type is untouched.
    const Load load{.Id = Guid::New().ToString()};
    SendEvent("ad_load_opp_skipped",
        LoadFacts(type, load) + Value::Map{{"reason", reason}, {"reason_detail", detail}} +
            EnabledFacts(type));
}

void AdReports::ReportLoadRequest(AdType type, AdMediator mediator, double floorPrice, bool isRefresh) {
    // Replaces the previous load of this type and mediator. ReportLoad and ReportLoadFailure read
    // the entry back, so their events share the funnel id made here.
    auto& load = _loads[{type, mediator}] = {
        .Id = Guid::New().ToString(), .FloorPrice = floorPrice, .IsRefresh = isRefresh};
    SendEvent("ad_load_requested",
        LoadFacts(type, load) + UnitFacts(type, isRefresh) +
            Value::Map{{"ad_mediator", LowerName(mediator)}} + EnabledFacts(type));
}

static int64_t MillisecondsSince(DateTime begin) {
    // The cast drops fractions: 1234.9 becomes 1234.
    return int64_t((DateTime::UtcNow() - begin).TotalMilliseconds());
}

void AdReports::ReportLoad(AdType type, AdMediator mediator, const HouseNetwork::Offer& offer) {
    auto& load = _loads[{type, mediator}];
    load.Revenue = offer.Revenue;
    // An offer may come without an advert; the creative is then empty.
    load.Creative = offer.Advert ? ToLower(offer.Advert->Title) : "";
    const bool isBanner = type == AdType::BANNER;
    const bool isBid = mediator == AdMediator::NIMBUS;
    // Starts a new report, so the placement, item and failure of an earlier ad do not show up
    // beside this load.
    _reports[type] = {.Network = isBanner ? "house" : ""};
    RecordStep(type, isBanner ? "Loaded" : "Available");
    SendEvent("ad_loaded",
        LoadFacts(type, load) + UnitFacts(type, load.IsRefresh) +
            Value::Map{{"ad_mediator", LowerName(mediator)}, {"ad_network", "house"},
                {"ad_network_type", NetworkTypeOf(mediator)}, {"duration", MillisecondsSince(load.StartTime)},
                {"creative_id", load.Creative}, {"impression_revenue", offer.Revenue},
                {"impression_precision", "exact"}, {"floor_price_nimbus", float(load.FloorPrice)},
                {"auction_id", isBid ? load.Id : Text("")},
                {"ad_network_extras", R"({"unified_id_status":false})"}, {"network_placement_id", "house"}});
}

void AdReports::ReportLoadFailure(AdType type, AdMediator mediator, const Text& reason) {
    auto& load = _loads[{type, mediator}];
    // Clears the old report as well, leaving the reason as the only part after the status.
    _reports[type] = {.FailReason = reason};
    RecordStep(type, "LoadFailed");
    SendEvent("ad_load_failed",
        LoadFacts(type, load) + UnitFacts(type, load.IsRefresh) +
            Value::Map{{"ad_mediator", LowerName(mediator)}, {"duration", MillisecondsSince(load.StartTime)},
                {"reason", reason}, {"reason_detail", ""}});
}

// ---- Showing ----

void AdReports::ReportSkippedDisplay(
    AdType type, const Placement& placement, const Text& reason, const Text& detail) {
    // No display is stored for a skipped opportunity, so the funnel id is made on the spot and the
    // current display of this type stays as it is.
    SendEvent("ad_display_opp_skipped",
        Value::Map{{"ad_type", LowerName(type)}, {"display_placement", placement.Primary},
            {"display_placement_extras", ExtrasOf(placement)}, {"display_funnel_id", Guid::New().ToString()},
            {"reason", reason}, {"reason_detail", detail}, {"from_expiration", false}} +
            SupplyFacts(type, placement.Primary));
}

void AdReports::ReportDisplayRequest(AdType type, const Placement& placement, bool isRefresh) {
    // Replaces the whole display, which also drops the competition and the load of the previous
    // one.
    _displays[type] = {.Id = Guid::New().ToString(),
        .Placement = placement.Primary,
        .Extras = ExtrasOf(placement),
        .IsRefresh = isRefresh};
    // A banner keeps what its load has recorded, such as the network "house", and only gets a new
    // placement. Other types start from an empty report.
    if (type != AdType::BANNER) _reports[type] = {};
    _reports[type].Placement = placement.Primary;
    RecordStep(type, "BeforeShowCall");
    SendEvent("ad_display_requested",
        DisplayFacts(type) + UnitFacts(type, isRefresh) + SupplyFacts(type, placement.Primary));
}

void AdReports::ReportCompetition(AdType type, const AdCompetition& competition) {
    // Stored in the display so that ReportDisplay can name the competitor and ReportDisplayFailure
    // can send the same competition id.
    auto& display = _displays.at(type);
    display.CompetitionId = Guid::New().ToString();
    display.Competition = competition;
    auto funnel = [&](AdMediator mediator) {
        // Uses find() so that asking for a mediator that has loaded nothing gives an empty id and
        // adds no entry to _loads.
        const auto load = _loads.find({type, mediator});
        return load == _loads.end() ? Text("") : load->second.Id;
    };
    const bool hasAdvert = competition.Revenue > 0;
    SendEvent("ad_competition",
        {{"ad_type", LowerName(type)}, {"competition_id", display.CompetitionId}, {"duration", int64_t(0)},
            {"ad_unit_id", RemoteAds::AdUnitOf(type)}, {"engine_version", "2.0.0"},
            {"engine_status", competition.Status}, {"mediator_won", LowerName(competition.Winner)},
            {"load_funnel_id_max", funnel(AdMediator::MAX)},
            {"load_funnel_id_nimbus", funnel(AdMediator::NIMBUS)},
            {"ad_network_type", hasAdvert ? "traditional" : "unknown"},
            {"floor_price_nimbus", float(competition.FloorPrice)},
            {"impression_revenue_max", competition.Revenue},
            {"impression_revenue_nimbus", competition.BidderRevenue},
            {"ad_network", hasAdvert ? "house" : "unknown"},
            {"network_placement_id", hasAdvert ? "house" : ""}});
}

void AdReports::ReportUpcomingDisplay(AdType type, AdMediator mediator) {
    auto& display = _displays.at(type);
    display.Mediator = mediator;
    // A copy, so a new load request for the same type and mediator cannot change the facts of the
    // ad on display.
    display.Loaded = _loads[{type, mediator}];
    _reports[type].ItemId = display.Loaded.Creative;
    _reports[type].Network = "house";
    RecordStep(type, "WillShow");
    SendEvent("ad_will_display",
        AdvertFacts(type) +
            Value::Map{{"network_placement_id", "house"}, {"impression_precision", "exact"},
                {"impression_revenue", display.Loaded.Revenue}, {"ad_network_type", NetworkTypeOf(mediator)},
                {"is_tracked_session", _isSampled}});
}

void AdReports::ReportDisplay(AdType type) {
    auto& display = _displays.at(type);
    auto& competition = display.Competition;
    // The advert that has lost the auction, if there were two.
    double rivalRevenue = 0;
    const char* rivalMediator = "none";
    // Both sides need revenue above 0. With 0.02 against a bidder's 0.03 and NIMBUS as the winner,
    // the competitor is "max" with 0.02. If either is 0, the event says "none" with 0 and an empty
    // precision.
    const bool hasRival = competition.Revenue > 0 && competition.BidderRevenue > 0;
    if (hasRival) {
        const bool isWonByBidder = competition.Winner == AdMediator::NIMBUS;
        rivalRevenue = isWonByBidder ? competition.Revenue : competition.BidderRevenue;
        rivalMediator = isWonByBidder ? "max" : "nimbus";
    }
    const Text offerWallTag = RemoteAds::DemandOf(display.Mediator, type)["contentCardTag"].ToText();
    RecordStep(type, "Shown");
    SendEvent("ad_displayed",
        AdvertFacts(type) +
            Value::Map{{"tapjoy_tag", offerWallTag.OrIfEmpty("")},
                {"impression_revenue", display.Loaded.Revenue}, {"impression_precision", "exact"},
                {"ad_network_type", NetworkTypeOf(display.Mediator)},
                {"competition_id", display.CompetitionId.Or("")},
                {"impression_revenue_competitor", rivalRevenue},
                {"impression_precision_competitor", hasRival ? "exact" : ""},
                {"ad_mediator_competitor", rivalMediator},
                {"floor_price_nimbus", float(competition.FloorPrice)}, {"network_placement_id", "house"},
                {"ad_network_extras", R"({"from_callback":"onAdShown"})"}});
}

void AdReports::ReportDisplayFailure(AdType type, const Text& reason) {
    auto& display = _displays.at(type);
    // Sets only the reason, so the text still tells the placement and any network and item
    // recorded before the failure.
    _reports[type].FailReason = reason;
    RecordStep(type, "ShowFailed");
    // Built on DisplayFacts rather than ShownFacts, so the event carries no load funnel id and no
    // creative.
    SendEvent("ad_display_failed",
        DisplayFacts(type) +
            Value::Map{{"ad_mediator", LowerName(display.Mediator)}, {"reason", reason},
                {"reason_detail", ""}, {"competition_id", display.CompetitionId.Or("")}} +
            UnitFacts(type, display.IsRefresh));
}

void AdReports::ReportClick(AdType type) {
    // A click records no step, so the status text stays at the previous one.
    SendEvent("ad_clicked", ShownFacts(type));
}

void AdReports::ReportReward(AdType type) {
    // The placement comes from the stored display. RewardFor picks by a random number drawn here;
    // if it returns null, the event has an empty item and a quantity of 0.
    const auto supply = AdsSupplyConfig::For(type, _displays.at(type).Placement);
    const auto* reward = supply.RewardFor(ThreadSafeRandom::Random().NextDouble());
    RecordStep(type, "RewardedReward");
    SendEvent("ad_rewarded",
        AdvertFacts(type) +
            Value::Map{{"reward_item", reward ? reward->Currency : Text("")},
                {"reward_quantity", reward ? reward->Quantity : 0}});
}

void AdReports::ReportDismissal(AdType type, const Text& reason, const Value::Map& more) {
    RecordStep(type, "ShowFinished");
    // The caller's extra facts are applied last. The display stays stored until the next request
    // for this type replaces it.
    SendEvent("ad_dismissed", AdvertFacts(type) + Value::Map{{"reason", reason}} + more);
}

}
