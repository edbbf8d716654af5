#include "platform/network/time_out_yield_instruction.h"

#include "base/routine.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/api/network_events.h"

namespace Kindrel {

void SlowNetwork::Set(bool slow) {
    const bool wasSlow = std::exchange(_slow, slow);
    if (wasSlow != slow) DomainEvents::Raise(SlowNetworkStatusChangedEvent{slow});
}

TimeOutYieldInstruction::TimeOutYieldInstruction(
    const Engine::HttpCall& call, double idleSeconds, SlowNetwork& network)
    : _call(&call), _network(&network), _idleSeconds(idleSeconds), _lastByteTime(Frame::RealNow()) {}

bool TimeOutYieldInstruction::Ready() {
    if (_call->Ready()) {
        _network->Set(false);
        return true;
    }
    if (auto moved = _call->Moved(); moved != _moved) {
        _moved = moved;
        _lastByteTime = Frame::RealNow();
    }
    double idle = Frame::RealNow() - _lastByteTime;
    if (idle > SlowNetwork::WarningThresholdSeconds) _network->Set(true);
    _timedOut = idle >= _idleSeconds;
    return _timedOut;
}

}
