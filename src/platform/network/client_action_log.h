// What the player does while this device has no server: it counts here at once, is kept on the disk, and is told as soon as the
// server answers again. What arrives twice counts once, by its id. Made only with "offline" switched on.
//
//   auto trade = Make<TransactionClientAction>();
//   trade->Adjustments = {…};
//   Service<ClientActionLog>()->Execute(trade);
#pragma once
#include "base/routine.h"
#include "platform/foundation/api/records/client_actions.h"
#include "platform/foundation/clock.h"
#include "platform/network/network_service.h"
#include "platform/services/local_storage.h"

namespace Kindrel {

struct FailedClientAction {
    Ref<::Kindrel::ClientAction> ClientAction;
    int ErrorCode = 0;
    Text Message;
};
struct FailedClientActionsDomainEvent {
    bool IsRetryable = false;
    // the server has refused them: what they changed here is to be undone
    std::vector<FailedClientAction> FailedActions;
};

class ClientActionLog : public Tracked {
public:
    static constexpr size_t ActionBatchLimit = 20;
    ClientActionLog();

    // What such an action does here. A later one replaces an earlier one.
    template <class A>
    void RegisterExecutor(Function<void(const A&)> execute) {
        _executors.insert_or_assign(&A::record, [execute = std::move(execute)](const ClientAction& action) {
            execute(static_cast<const A&>(action));
        });
    }
    // false: nobody knows how, or it failed; then nobody is told of it
    bool Execute(const Ref<ClientAction>& action);
    void Record(const Ref<ClientAction>& action);  // one that has done its work

    bool HasPendingClientActionsToSend() const { return !_pending->ClientActions.empty(); }
    // Tells the server everything. If that takes longer, the client counts as offline until it is told.
    void DrainPendingClientActions(double timeout, Function<void()> onComplete) {
        _draining = _routines.Start(Drain(timeout, std::move(onComplete)));
    }

private:
    void Load(int userId);
    void Save();
    void Flush();
    Routine Drain(double timeout, Function<void()> onComplete);
    void OnAnswer(const Ref<ResponseOf<ClientActionsResponse>>& answer);

    std::map<const RecordType*, Function<void(const ClientAction&)>> _executors;
    Ref<ClientActionsRequest> _pending = Make<ClientActionsRequest>();  // oldest first
    int64_t _lastTimestamp = 0;
    int _session = 0;  // counts sign-ins: an answer to somebody else's actions is none of ours
    std::weak_ptr<char> _underWay;  // gone with the request, also when that is dropped unanswered
    TickerTimeout _retry;  // the server has asked for patience
    std::filesystem::path _file;
    Service<LocalStorage> _storage;
    Service<NetworkService> _network;
    Connections _connections;
    RoutineHandle _draining;
    Routines _routines;
};

}
