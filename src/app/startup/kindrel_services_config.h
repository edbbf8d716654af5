// The configuration with which this game starts the platform's services.
#pragma once
#include "framework/mvvm/base_service.h"
#include "platform/services/kindrel_services.h"

namespace Lexaro {

// Uses the limits that were last saved from the server's settings. Also tells the platform's DeviceInfo
// which client this is.
KindrelServicesConfiguration LexaroKindrelServicesConfig();

// Until the returned connection ends, saves the limits for the next start whenever settings arrive.
Connection SubscribeToKindrelServicesSettings();

}
