// A little something from friend to friend: content/server/friend_gift.json. It waits in the inbox.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

Routes GiftRoutes();

}
