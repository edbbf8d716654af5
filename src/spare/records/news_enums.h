// Enumerations for news items.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

// TopAndBottom is 2, a value of its own and not a combination of flags: Top | Bottom would give 1.
enum class NewsItemCtaPlacementType : int32_t { Top = 0, Bottom = 1, TopAndBottom = 2 };
// The names are listed by hand, so a new enumerator needs adding here too.
ENUM_NAMES(NewsItemCtaPlacementType, Top, Bottom, TopAndBottom)

enum class NewsItemCtaType : int32_t { ReadMore = 0, Deeplink = 1, Product = 2 };
ENUM_NAMES(NewsItemCtaType, ReadMore, Deeplink, Product)

enum class NewsItemStatus : int32_t { Unread = 0, Read = 1, Deleted = 2, Claimed = 3 };
ENUM_NAMES(NewsItemStatus, Unread, Read, Deleted, Claimed)

enum class NewsItemType : int32_t { Mail = 0, Deeplink = 1, Overlay = 2 };
ENUM_NAMES(NewsItemType, Mail, Deeplink, Overlay)

}
