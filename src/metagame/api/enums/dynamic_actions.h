// The actions that the server can take for a player as part of its dynamic content.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Harbix {

enum class DynamicActionType : int32_t {
    UNKNOWN = 0,
    CREDIT_INVENTORY = 1,
    BOT_INVITE = 2,
    REWARD_INBOX = 3,
    CHALLENGE_ASSIGN = 4,
    AUTO_INVITE = 5,
    REJECT_ADS_MOPUB_GDPR = 6,
    BOT_ID_INVITE = 7,
    BOT_NAME_INVITE = 8,
};
ENUM_NAMES(DynamicActionType, UNKNOWN, CREDIT_INVENTORY, BOT_INVITE, REWARD_INBOX, CHALLENGE_ASSIGN,
    AUTO_INVITE, REJECT_ADS_MOPUB_GDPR, BOT_ID_INVITE, BOT_NAME_INVITE)

}
