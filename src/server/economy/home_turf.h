// A home to furnish. No item for one is given or sold yet, so nobody has any to place or to use up.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

Routes HomeTurfRoutes();

}
