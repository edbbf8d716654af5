#include "sdk/ads/ad_reports.h"

#include "base/culture.h"
#include "base/guid.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/random.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/config/dynamic_config.h"
#include "sdk/core/service_factory.h"

namespace Harbix {

static Text PropertyOf(const char* key, const char* otherwise) {
    const auto config = Corvane::SdkService<Corvane::DynamicRemoteConfig>()->GetConfigType("AdsConfig-android");
    const auto property = config.GetConfigProperty(key);
    return property ? property->value : Text(otherwise);
}

// The extras as they travel: {"place":"Arena"}
static Text ExtrasOf(const Placement& placement) {
    std::vector<std::string> pairs;
    for (auto& [key, value] : placement.Extras) pairs.push_back(Concat('"', key, "\":\"", value, '"'));
    return pairs.empty() ? Text() : Text(Concat('{', Join(pairs, ","), '}'));
}

AdReports::AdReports() {
    const double ratio = ParseNumber<double>(PropertyOf("events_sampling_ratio", "1")).value_or(1);
    _isSampled = ratio > 0 && ThreadSafeRandom::Random().NextDouble() <= ratio;
    for (auto type : {AdType::BANNER, AdType::OFFERWALL, AdType::INTERSTITIAL, AdType::REWARDED}) _reports[type].Time = DateTime::UtcNow();
}

// ---- The events ----

void AdReports::Send(const char* event, AdType type, Value::Map facts) const {
    const Text name = Concat("sys.", event);
    bool isMandatory = false;
    for (auto& each : Split(PropertyOf("events_mandatory", "sys.ad_will_display,sys.ad_display_failed").View(), ",")) isMandatory |= Trim(each.View()) == name.View();
    if (!_isSampled && !isMandatory) return;
    if (type != AdType::NONE) {
        auto& report = _reports.at(type);
        facts.Set("ad_type", ToLower(EnumName(type)));
        facts.Set("ad_unit_id", Concat("house-", ToLower(EnumName(type))));
        facts.Set("ad_mediator", "max"), facts.Set("ad_network", "house");
        facts.Set("load_placement", "load"), facts.Set("load_funnel_id", report.LoadId.Or("unknown"));
        if (!report.ItemId.Empty()) facts.Set("creative_id", report.ItemId);
        if (!report.DisplayId.Empty()) {
            facts.Set("display_funnel_id", report.DisplayId), facts.Set("display_placement", report.Placement);
            facts.Set("display_placement_extras", report.PlacementExtras);
        }
    }
    Service<IAnalyticsEventApi>()->TrackCustomEvent(name, facts);
}

void AdReports::Initialized() const { Send("ad_init_completed", AdType::NONE, {{"ad_tracking_enabled", false}, {"is_tracked_session", _isSampled}}); }
void AdReports::ConsentChanged(bool granted) const { Send(granted ? "ad_gdpr_granted" : "ad_gdpr_revoked", AdType::NONE, {}); }

// ---- The last of each kind ----

Text AdReports::LastOf(AdType type) const {
    auto& report = _reports.at(type);
    std::string text = Concat(Format("{0:T}", report.Time), " - Status: ", report.Status);
    const std::pair<const char*, Text> parts[] = {{"Network", "house"}, {"Placement", report.Placement}, {"ItemId", report.ItemId}, {"FailReason", report.FailReason}};
    for (auto& [name, value] : parts) {
        if (!value.Empty()) text += Concat(" | ", name, ": ", value);
    }
    return text;
}

void AdReports::Change(AdType type, const char* status) {
    auto& report = _reports.at(type);
    report.Time = DateTime::UtcNow();
    report.Status = status;
    Log::Info("AdReportTracker", {{"type", EnumName(type)}, {"ad_report", LastOf(type)}});
    if (type == AdType::BANNER) return;  // which changes all the time: it goes with the next of another kind
    Service<Corvane::IErrorReporterApi> reporter;
    for (auto& [each, last] : _reports) reporter->SetCustomData("ads", EnumName(each), LastOf(each));
}

// ---- Loading ----

void AdReports::LoadRequested(AdType type) {
    auto& report = _reports.at(type);
    report.LoadId = Guid::New().ToString();
    report.LoadBegan = DateTime::UtcNow();
    Send("ad_load_requested", type, {});
}

static int64_t MillisecondsSince(std::optional<DateTime> begin) { return begin ? int64_t((DateTime::UtcNow() - *begin).TotalMilliseconds()) : 0; }

void AdReports::Loaded(AdType type) {
    Change(type, "Available");
    Send("ad_loaded", type, {{"duration", MillisecondsSince(_reports.at(type).LoadBegan)}, {"impression_revenue", 0.0}, {"impression_precision", "exact"}});
}

void AdReports::LoadFailed(AdType type, const Text& reason) {
    _reports.at(type).FailReason = reason;
    Change(type, "LoadFailed");
    Send("ad_load_failed", type, {{"duration", MillisecondsSince(_reports.at(type).LoadBegan)}, {"reason", reason}});
}

// ---- Showing ----

void AdReports::DisplaySkipped(AdType type, const Placement& placement, const Text& reason) {
    Send("ad_display_opp_skipped", AdType::NONE, {{"ad_type", ToLower(EnumName(type))}, {"display_placement", placement.Primary},
        {"display_placement_extras", ExtrasOf(placement)}, {"reason", reason}});
}

void AdReports::DisplayRequested(AdType type, const Placement& placement) {
    auto& report = _reports.at(type);
    report.DisplayId = Guid::New().ToString();
    report.Placement = placement.Primary, report.PlacementExtras = ExtrasOf(placement);
    report.ItemId = report.FailReason = nullptr;
    Change(type, "BeforeShowCall");
    Send("ad_display_requested", type, {});
}

void AdReports::WillDisplay(AdType type, const HouseAdvert& advert) {
    _reports.at(type).ItemId = ToLower(advert.Title);
    Change(type, "WillShow");
    Send("ad_will_display", type, {{"is_tracked_session", _isSampled}});
}

void AdReports::Displayed(AdType type) {
    Change(type, "Shown");
    Send("ad_displayed", type, {{"impression_revenue", 0.0}, {"impression_precision", "exact"}});
}

void AdReports::DisplayFailed(AdType type, const Text& reason) {
    _reports.at(type).FailReason = reason;
    Change(type, "ShowFailed");
    Send("ad_display_failed", type, {{"reason", reason}});
}

void AdReports::Clicked(AdType type) { Send("ad_clicked", type, {}); }

void AdReports::Competition(AdType type, bool isOutbid) const {
    Send("ad_competition", type, {{"competition_id", Guid::New().ToString()}, {"engine_version", "2.0.0"}, {"engine_status", "rtb_enabled"},
                                  {"mediator_won", isOutbid ? "nimbus" : "max"}});
}

void AdReports::Rewarded(AdType type) {
    Change(type, "RewardedReward");
    Send("ad_rewarded", type, {});
}

void AdReports::Dismissed(AdType type) {
    Change(type, "ShowFinished");
    Send("ad_dismissed", type, {{"reason", "NONE"}});
}

}
