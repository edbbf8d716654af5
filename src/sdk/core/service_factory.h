// The registry of the SDK's services. It is separate from that of the game's services, and is emptied
// when the SDK shuts down.
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/common_service_factory.h"

namespace Corvane {

struct SdkServices {
    static constexpr const char* Name = "CorvaneServiceFactory";
    static constexpr bool KeepsTransient = true;
    static constexpr bool ClearsFound = true;
};
using CorvaneServiceFactory = ServiceFactory<SdkServices>;

template <class T>
using SdkService = Service<T, CorvaneServiceFactory>;

}
