// Where the services of the SDK find each other: apart from the game's own, emptied when the SDK shuts down.
#pragma once
#include "platform/foundation/common_service_factory.h"

namespace Corvane {
using namespace Kindrel;

struct SdkServices {
    static constexpr bool KeepsTransient = true;
    static constexpr bool ClearsFound = true;
};
using CorvaneServiceFactory = ServiceFactory<SdkServices>;

}
