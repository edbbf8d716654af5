/*
 * Measures how long an HTTP call goes without moving a byte: each poll compares the byte count
 * with the last one, restarts the idle time if it differs, and reports to the shared SlowNetwork,
 * which raises an event only when its state flips.
 */
#include "platform/network/time_out_yield_instruction.h"

#include "base/routine.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/api/network_events.h"

namespace Kindrel {

void SlowNetwork::SetSlow(bool isSlow) {
    const bool wasSlow = std::exchange(_isSlow, isSlow);
    if (wasSlow != isSlow) DomainEvents::Raise(SlowNetworkStatusChangedEvent{isSlow});
}

TimeOutYieldInstruction::TimeOutYieldInstruction(
    const Engine::HttpCall& call, double maxIdleSeconds, SlowNetwork& network)
    : _call(&call), _network(&network), _maxIdleSeconds(maxIdleSeconds), _lastByteTime(Frame::RealNow()) {}

bool TimeOutYieldInstruction::Ready() {
    if (_call->Ready()) {
        _network->SetSlow(false);
        return true;
    }
    if (auto transferredBytes = _call->TransferredBytes(); transferredBytes != _transferredBytes) {
        _transferredBytes = transferredBytes;
        _lastByteTime = Frame::RealNow();
    }
    // New bytes restart the idle time but don't clear the slow state. Only a call that has ended
    // does.
    double idleSeconds = Frame::RealNow() - _lastByteTime;
    if (idleSeconds > SlowNetwork::WarningThresholdSeconds) _network->SetSlow(true);
    _timedOut = idleSeconds >= _maxIdleSeconds;
    return _timedOut;
}

}
