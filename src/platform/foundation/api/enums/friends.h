/*
 * Numbers the kinds of phantom users from 1, leaving 0 unnamed.
 */
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class PhantomUserType : int32_t { Facebook = 1, SMS = 2, Email = 3 };
ENUM_NAMES(PhantomUserType, Facebook, SMS, Email)

}
