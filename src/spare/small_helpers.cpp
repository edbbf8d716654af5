/*
 * Independent helpers for random numbers, locales, content paths, expiry times and Facebook
 * answers are defined here. They keep no state of their own; the random ones draw from the shared
 * generator, and the expiry ones both use the server's clock, so that the two times can be
 * compared.
 */
#include "spare/small_helpers.h"

#include "base/unicode.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/log.h"
#include "spare/records/users.h"

namespace Harbix {

int64_t RandomUtil::RandomLong() {
    // All 64 bits are random, so the result can be negative as well as positive.
    std::array<uint8_t, sizeof(int64_t)> bytes;
    ThreadSafeRandom::Random().NextBytes(bytes);
    return std::bit_cast<int64_t>(bytes);
}

double RandomUtil::NormalDouble() {
    // The sum of twelve uniform numbers is nearly normal, with the mean 6 and the standard deviation 1.
    double sum = 0;
    for (int i = 0; i < 12; ++i) sum += ThreadSafeRandom::Random().NextDouble();
    // Subtracting the mean and dividing by 6 maps the sums 0 to 12 onto -1 to 1. A sum of 9, for
    // example, gives 0.5.
    return (sum - 6) / 6;
}

Text LocaleToCountryCode(std::string_view localeIdentifier) {
    // The country is read by position, after a two-letter language and one separator of any kind:
    // characters 3 and 4 of "pt_BR" are "BR". The length check keeps substr within the text.
    if (localeIdentifier.size() >= 5) return ToLower(localeIdentifier.substr(3, 2));
    Log::Warn("Could not find country code for default language", {{"locale", localeIdentifier}});
    return nullptr;
}

Text FixDynamicContent(const Text& assetBundle, DynamicComponentType kind) {
    using enum DynamicComponentType;
    static constexpr DynamicComponentType popups[] = {LIVE_OPS_POPUP_CONFIG, LIVE_OPS_POPUP_CONFIG_R13,
        LIVE_OPS_PURCHASE_POPUP_CONFIG_R13, LIVE_OPS_BUNDLE_PURCHASE_POPUP_CONFIG_R13};
    return std::ranges::count(popups, kind) ? Text(Concat("dlc/events/", assetBundle, ".ab")) : assetBundle;
}

void SetExpiry(ProfilePictureUrlModel& picture, TimeSpan span) {
    picture.ExpiryDate = Clock::Instance()->ServerTime() + span;
}

bool IsExpired(const ProfilePictureUrlModel& picture) {
    if (!picture.ExpiryDate) Log::Warn("ProfilePicture Model set with no Expiry");
    // A picture without an expiry date counts as not expired, and one is still valid at the exact
    // moment of its expiry.
    return picture.ExpiryDate && Clock::Instance()->ServerTime() > *picture.ExpiryDate;
}

bool FacebookExtensions::IsError(const Text& error, const Value::Map& result) {
    return !error.Empty() || result.Contains("error");
}

Text FacebookExtensions::GetErrorText(const Text& error) {
    return error.OrIfEmpty("Unable to Login to Facebook. It may be unavailable at this time.");
}

bool FacebookExtensions::IsCanceled(const Value::Map& result) {
    Value cancelled = result.Get("cancelled");
    // The type is checked before the value is read. A flag that is false or isn't a bool doesn't
    // settle the matter, so the message is looked at next.
    if (cancelled.Is<bool>() && cancelled.As<bool>()) return true;
    // The message is compared in its URL-encoded form, with plus signs in place of spaces.
    return result.Get("error_message").ToText() == "User+canceled+the+Dialog+flow";
}

}
