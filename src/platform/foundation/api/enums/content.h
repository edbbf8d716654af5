// Enumerations for devices, by which the server chooses the content that they download.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class FidelityType : int32_t { High = 0, Low = 1, ExtraHigh = 2 };
ENUM_NAMES(FidelityType, High, Low, ExtraHigh)

enum class FormFactor : int32_t {
    Unknown = 0,
    Smartphone = 1,
    FeaturePhone = 2,
    Tablet = 3,
    PortableMediaPlayer = 4,
    Desktop = 5,
    Console = 6,
    Phablet = 7,
};
ENUM_NAMES(
    FormFactor, Unknown, Smartphone, FeaturePhone, Tablet, PortableMediaPlayer, Desktop, Console, Phablet)

}
