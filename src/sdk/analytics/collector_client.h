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
    int SentBatchCount() const {
        return _sentBatchCount;
    }  // batches that the collector has accepted in this run

private:
    // Refused: the collector will never accept the request. Failed: a later attempt may succeed.
    enum class Outcome : uint8_t { Accepted, Refused, Failed };
    struct Request;
    Routine RequestToken();
    Routine SendBatches();
    Routine Post(Ref<Request> request);

    Ref<BatchStore> _store;
    Value::Map _registration;
    int _sentBatchCount = 0;
    RoutineHandle _registerRoutine, _sendRoutine;
    Routines _routines;
};

}
