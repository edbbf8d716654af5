// Helpers that belong to no service.
#pragma once
#include "base/enum_names.h"
#include "base/value.h"
#include "metagame/api/enums/dynamic_content.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/random.h"
#include "platform/services/api/records/client_storage.h"
#include "spare/records/users.h"

namespace Harbix {

// Draws on which no game depends.
namespace RandomUtil {

// never maxValue, unless both are one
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
double NormalDouble();  // about 0, by a sixth on average, never beyond ±1

template <std::ranges::random_access_range R>
auto PickOne(const R& values) {
    if (std::ranges::empty(values)) throw InvalidArgument("values");
    return values[size_t(Int(0, int(std::ranges::size(values))))];
}

}

Text LocaleToCountryCode(std::string_view localeIdentifier);  // "pt_BR" → "br"; none for "en"

// The archive that a feature names: popups of live events lie in their event's.
Text FixDynamicContent(const Text& assetBundle, DynamicComponentType kind);

// How long the address of a friend's picture holds.
void SetExpiry(ProfilePictureUrlModel& picture, TimeSpan span);
bool IsExpired(const ProfilePictureUrlModel& picture);

// How the social network says that a sign-in or a request came to nothing.
namespace FacebookExtensions {

bool IsError(const Text& error, const Value::Map& result);
Text GetErrorText(const Text& error);
bool IsCanceled(const Value::Map& result);

}

}
