// The road to the collector: it names this installation, then takes the stored batches, one after the other, oldest first.
// What fails is tried again, now and whenever there is a new reason to.
#pragma once
#include "base/routine.h"
#include "base/value.h"
#include "sdk/analytics/batch_store.h"
#include "sdk/core/retry.h"

namespace Corvane {

class CollectorClient {
public:
    CollectorClient(Ref<BatchStore> store, Value::Map registration);

    void Register();  // once a run, and again while there is no token
    void Send();  // all that is stored, unless it is at it already
    void Stop() { _routines.StopAll(); }
    int Sent() const { return _sent; }  // in this run

private:
    enum class Outcome : uint8_t { Accepted, Refused, Failed };  // for good; for now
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
