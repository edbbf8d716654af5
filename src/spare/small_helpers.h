// Small functions that belong to no service.
#pragma once
#include "base/enum_names.h"
#include "base/value.h"
#include "metagame/api/enums/dynamic_content.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/random.h"
#include "platform/services/api/records/client_storage.h"
#include "spare/records/users.h"

namespace Harbix {

// Random numbers for anything that doesn't affect a game.
namespace RandomUtil {

// Returns a number from minValue to maxValue - 1, or minValue if both are equal.
inline int Int(int minValue, int maxValue) {
    return ThreadSafeRandom::Random().Next(minValue, maxValue);
}
inline bool RandomBool() {
    return Int(0, 2) == 1;
}
inline int SmallInt() {
    return Int(0, 9'999'999);
}
inline int LargeInt() {
    return Int(1'073'741'823, 2'147'483'647);
}
int64_t RandomLong();
// Returns a roughly normal number from -1 to 1, with the mean 0 and the standard deviation 1/6.
double NormalDouble();

template <std::ranges::random_access_range R>
auto PickOne(const R& values) {
    if (std::ranges::empty(values)) throw InvalidArgument("values");
    return values[size_t(Int(0, int(std::ranges::size(values))))];
}

}

// Returns "br" for "pt_BR", and null if the locale has no country, as in "en".
Text LocaleToCountryCode(std::string_view localeIdentifier);

// Returns the archive in which dynamic content lies. For popups of live events, `assetBundle` is only the
// name of the event.
Text FixDynamicContent(const Text& assetBundle, DynamicComponentType kind);

// The address of a profile picture is valid only for a limited time.
void SetExpiry(ProfilePictureUrlModel& picture, TimeSpan span);
bool IsExpired(const ProfilePictureUrlModel& picture);

// These functions tell whether a sign-in or another request to Facebook has failed or was cancelled.
namespace FacebookExtensions {

bool IsError(const Text& error, const Value::Map& result);
Text GetErrorText(const Text& error);
bool IsCanceled(const Value::Map& result);

}

}
