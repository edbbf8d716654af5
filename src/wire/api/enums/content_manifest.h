// Flags of the files in the content manifest.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

// Each flag has its own bit, so they combine by adding: 9 is SmallThumbnail with
// IsBundledWithClient. Only 64 and 128 are free in uint8_t.
enum class ContentItemFlags : uint8_t {
    None = 0,
    SmallThumbnail = 1,
    MediumThumbnail = 2,
    LargeThumbnail = 4,
    IsBundledWithClient = 8,
    WhitelistedUrl = 16,
    PictorrUrl = 32,
};
ENUM_NAMES(ContentItemFlags, None, SmallThumbnail, MediumThumbnail, LargeThumbnail, IsBundledWithClient,
    WhitelistedUrl, PictorrUrl)

}
