// User ids that don't belong to an account.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace Constants::UserConstants {
inline constexpr int SEARCHING_USER_ID = -1;
inline constexpr int SEARCHING_USER_2_ID = -5;
inline constexpr int SEARCHING_USER_3_ID = -6;
// These stand for opponents who haven't been found yet.
inline constexpr std::array SEARCHING_USERS{SEARCHING_USER_ID, SEARCHING_USER_2_ID, SEARCHING_USER_3_ID};

constexpr bool IsRealUser(int userId) {
    return userId > 0;
}
}

}
