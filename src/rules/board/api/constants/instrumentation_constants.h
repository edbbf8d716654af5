// Names of properties of analytics events.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace InstrumentationConstants {
inline constexpr std::string_view ITEM_CATEGORY_KEY = "item_category";
inline constexpr std::string_view TRANSACTION_SUBTYPE_2 = "transaction_subtype_2";
// The endings are irregular: this text and the next end in "_key", but the third is
// "reference_subtype_3". Don't build these names from a number.
inline constexpr std::string_view REFERENCE_SUBTYPE_KEY = "reference_subtype_key";
inline constexpr std::string_view REFERENCE_SUBTYPE_2_KEY = "reference_subtype_2_key";
inline constexpr std::string_view REFERENCE_SUBTYPE_3_KEY = "reference_subtype_3";
inline constexpr std::string_view REFERENCE_PLAY_ID_KEY = "reference_play_id";
}

}
