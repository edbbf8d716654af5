// How this game starts the platform's services.
#pragma once
#include "framework/mvvm/base_service.h"
#include "platform/services/kindrel_services.h"

namespace Lexaro {

// With the limits that the server's settings asked for the last time. Tells the platform, too, what this client is.
KindrelServicesConfiguration LexaroKindrelServicesConfig();

// Keeps those limits for the next start whenever settings come, until the connection ends.
Connection FollowKindrelServicesSettings();

}
