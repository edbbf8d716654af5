/*
 * Offers the routes over which clients hand in log entries.
 */
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

Routes ClientLogRoutes();

}
