// Enumerations for adverts that the client and the server share.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// Unknown is zero, so a value-initialised status counts as neither accepted nor rejected.
enum class AdsMopubGdprStatus : int32_t { Unknown = 0, Accepted = 1, Rejected = 2 };
ENUM_NAMES(AdsMopubGdprStatus, Unknown, Accepted, Rejected)

enum class AdsOpportunityId : int32_t {
    // The numbers are written out and leave gaps of ten, so a new place fits in between without
    // renumbering the others.
    NONE = 0,
    GLOBAL_TURN = 10,
    PVP_TURN = 20,
    CLASSIC_TURN = 30,
    BLITZ_TURN = 40,
    MULTIPLAYER_TURN = 50,
    EDUCATION_TURN = 60,
    ADVENTURES_TURN = 70,
    EXPRESS_TURN = 80,
    GAUNTLET_CHANGE_BOARD = 90,
};
// A new enumerator has to be added to this list too.
ENUM_NAMES(AdsOpportunityId, NONE, GLOBAL_TURN, PVP_TURN, CLASSIC_TURN, BLITZ_TURN, MULTIPLAYER_TURN,
    EDUCATION_TURN, ADVENTURES_TURN, EXPRESS_TURN, GAUNTLET_CHANGE_BOARD)

}
