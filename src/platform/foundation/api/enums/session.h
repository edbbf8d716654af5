// Enumerations for builds, platforms and app stores.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

// The order is no ranking: Internal comes after Production, so compare for equality, not with less
// or greater.
enum class BuildType : int32_t { Unknown = 0, Debug = 1, Production = 2, Internal = 3 };
ENUM_NAMES(BuildType, Unknown, Debug, Production, Internal)

enum class Platform : int32_t {
    // These are plain numbers, not bit flags. Combining iOS and Android with a bitwise or gives 3,
    // which is Blackberry.
    Unknown = 0,
    iOS = 1,
    Android = 2,
    Blackberry = 3,
    WindowsPhone = 4,
    WindowsCE = 5,
    SymbianOS = 6,
    NokiaOS = 7,
    WebOS = 8,
    Meego = 9,
    Bada = 10,
    Windows = 11,
    Mac = 12,
    Other = 13,
    // The numbers 14 and 15 have no name, so a loop from Unknown to Mobile meets values without an
    // enumerator.
    Linux = 16,
    Facebook = 17,
    tvOS = 18,
    Web = 19,
    Standalone = 20,
    Mobile = 21,
    Server = 100,
    All = 999999,
};
ENUM_NAMES(Platform, Unknown, iOS, Android, Blackberry, WindowsPhone, WindowsCE, SymbianOS, NokiaOS, WebOS,
    Meego, Bada, Windows, Mac, Other, Linux, Facebook, tvOS, Web, Standalone, Mobile, Server, All)

enum class PlatformStore : int32_t {
    Unknown = 0,
    AppleAppStore = 1,
    GoogleCheckout = 2,
    AmazonMarketplace = 3,
    // Facebook is 4 as a store but 17 as a platform, so the two enumerations can't be cast into
    // each other.
    Facebook = 4,
    Flexion = 5,
    Xsolla = 6,
    Zintera = 7,
};
ENUM_NAMES(PlatformStore, Unknown, AppleAppStore, GoogleCheckout, AmazonMarketplace, Facebook, Flexion,
    Xsolla, Zintera)

}
