/*
 * Stores the address and raises Changed after a real change only, so that handlers already read
 * the new one.
 */
#include "sdk/core/service_host.h"

#include "engine/device.h"

namespace Corvane {

void ServiceHost::SetAddress(Text address) {
    if (address == _address) return;
    _address = std::move(address);
    Changed.Raise();
}

bool ServiceHost::IsReachable() const {
    return !_address.Empty() && Engine::Device::Network() != Engine::Reachability::None;
}

}
