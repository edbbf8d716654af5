// Registers this installation at the collector, and sends it the stored batches one after the other, the
// oldest first. Requests that fail are repeated.
#pragma once
#include "base/routine.h"
#include "base/value.h"
#include "sdk/analytics/batch_store.h"
#include "sdk/core/retry.h"

namespace Corvane {

class CollectorClient {
public:
    CollectorClient(Ref<BatchStore> store, Value::Map registration);

    // Gets this installation's token from the collector, and then calls Send().
    void Register();
    void Send();  // sends all stored batches, unless this is already under way
    void Stop() { _routines.StopAll(); }
    int Sent() const { return _sent; }  // batches that the collector has accepted in this run

private:
    // Refused: the collector will never accept the request. Failed: a later attempt may succeed.
    enum class Outcome : uint8_t { Accepted, Refused, Failed };
    struct Exchange;
    Routine RegisterUntilKnown();
    Routine SendAll();
    Routine Post(Ref<Exchange> exchange);

    Ref<BatchStore> _store;
    Value::Map _registration;
    int _sent = 0;
    RoutineHandle _registering, _sending;
    Routines _routines;
};

}
