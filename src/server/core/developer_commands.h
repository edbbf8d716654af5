// What developers do to their account from the client's console, where "developer-commands-enabled" says that they may.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

Routes DeveloperCommandRoutes();

}
