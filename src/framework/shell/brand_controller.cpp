/*
 * Chooses one of two brands, KESTROW or VELMORA, and stores the choice in the player prefs. The
 * constructor reads a stored brand; without one, GetBrand derives it from the store's currency and
 * the locale's region, and a forced call may fall back to the region alone. GetBrand and
 * RecheckBrand both record a result through SaveBrand, which also prepares an analytics event.
 * Instrument sends this event; RecheckBrand calls it itself, but GetBrand leaves that to others.
 */
#include "framework/shell/brand_controller.h"

#include "base/routine.h"
#include "base/unicode.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/services/api/iap_service.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/core/native_info.h"

namespace Harbix {

using enum Lexaro::GameBrand;

static constexpr const char* BrandKey = "LexaroBrand";
static constexpr double MaxWaitSeconds = 5;
// Regions outside North America where stores may charge US dollars, too.
static constexpr std::string_view OtherDollarRegions[] = {"hn", "py", "is", "al", "am", "ar", "bh", "bo",
    "by", "sv", "cr", "do", "ua", "ec", "ni", "gt", "pa", "kh", "kw", "om"};

static Text RegionCode() {
    return BrandController::GetCountryCode(Corvane::NativeInfo::GetLocale());
}

// The currency of the store's prices. Empty until it is known.
static Text StoreCurrency() {
    auto store = CommonServiceFactory::GetServiceIfExists<IIAPService>();
    return store ? store->GetIsoCode() : nullptr;
}

// UNDEFINED until the currency is known.
static Lexaro::GameBrand BrandByCurrency() {
    const std::string currency = ToUpper(StoreCurrency().Or(""));
    if (currency.empty()) return UNDEFINED;
    if (currency == "CAD") return KESTROW;
    // A currency that isn't empty came from the store, so the service exists here.
    if (currency != "USD" || !Service<IIAPService>()->IsDollarCurrency()) return VELMORA;
    // US dollars lead to KESTROW only with a region that is known and not in the table: "en-US"
    // gives KESTROW, "es-EC" and "en" give VELMORA.
    const bool isElsewhere =
        RegionCode() == nullptr || std::ranges::count(OtherDollarRegions, RegionCode().View());
    return isElsewhere ? VELMORA : KESTROW;
}

Text BrandController::GetCountryCode(std::string_view locale) {
    size_t separator = locale.find('-');
    if (separator == locale.npos) separator = locale.find('_');
    // Two characters must follow the separator: "en-US" has 5, and 2 + 3 = 5, so it gives "us";
    // "en" gives null.
    const bool hasRegion = separator != 0 && separator != locale.npos && locale.size() >= separator + 3;
    return hasRegion ? Text(ToLower(locale.substr(separator + 1, 2))) : nullptr;
}

BrandController::BrandController() : _brand(GameBrand(PlayerPrefsProxy::GetInt(BrandKey, int(UNDEFINED)))) {
    // A stored number that is neither brand counts as no choice.
    if (_brand != KESTROW && _brand != VELMORA) _brand = UNDEFINED;
}

Lexaro::GameBrand BrandController::GetBrand(bool forceIfUndefined) {
    if (_brand != UNDEFINED) return _brand;
    if (!_startTime) _startTime = Frame::RealNow();
    if (auto byCurrency = BrandByCurrency(); byCurrency != UNDEFINED) {
        SaveBrand(byCurrency, /*wasForced=*/false);
        return _brand;
    }
    if (!forceIfUndefined) return _brand;
    const double elapsed = Frame::RealNow() - *_startTime;
    auto store = CommonServiceFactory::GetServiceIfExists<IIAPService>();
    // Time runs from the first call that found no brand, and is checked only when a forced call
    // comes in. A store error ends the wait early.
    if (elapsed >= MaxWaitSeconds || (store && store->ErrorAtInitialize())) {
        const bool isNorthAmerican = RegionCode() == "us" || RegionCode() == "ca";
        SaveBrand(isNorthAmerican ? KESTROW : VELMORA, /*wasForced=*/true);
        Log::Warn("Brand timeout", {{"forced_brand", _brand}, {"elapsed", elapsed}});
    }
    return _brand;
}

Text BrandController::GetBrandName() {
    return GetBrand() == UNDEFINED ? "" : ToLower(EnumName(_brand));
}

void BrandController::SaveBrand(GameBrand brand, bool wasForced) {
    _brand = brand;
    _event = Make<ClientBrandAssignmentEvent>();
    _event->iso = StoreCurrency();
    _event->country = RegionCode();
    _event->brand = EnumName(brand);
    _event->isForced = wasForced;
    PlayerPrefsProxy::PutInt(BrandKey, int(brand));
    PlayerPrefsProxy::Save();
}

// If the store's currency is unknown, the brand stays as it is.
void BrandController::RecheckBrand() {
    auto byCurrency = BrandByCurrency();
    // A brand that was forced by region can change here: VELMORA becomes KESTROW once the store
    // reports "CAD".
    if (_brand == UNDEFINED || byCurrency == UNDEFINED || byCurrency == _brand) return;
    SaveBrand(byCurrency, /*wasForced=*/false);
    Instrument();
}

void BrandController::Instrument() {
    // Only SaveBrand makes an event, so a brand read from the prefs sends nothing.
    if (!_event) return;
    AnalyticsModule().Publish(*_event);
    Service<IAnalyticsEventApi>()->TrackDeviceProperty("brand", GetBrandName());
}

void BrandController::ForceToggleBrand() {
    // Without this check, UNDEFINED would turn into KESTROW.
    if (_brand == UNDEFINED) return;
    _brand = _brand == KESTROW ? VELMORA : KESTROW;
    PlayerPrefsProxy::PutInt(BrandKey, int(_brand));
}

}
