// Carries out actions of the player on this device, even without a connection. The actions are saved to disk
// and sent as soon as the server can be reached. If one arrives twice, the server recognises it by its id.
// The service exists only if KindrelServicesConfiguration::IsOfflineEnabled is set.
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
    // Refused by the server. What they have changed on this device must be undone.
    std::vector<FailedClientAction> FailedActions;
};

class ClientActionLog : public Tracked {
public:
    static constexpr size_t ActionBatchLimit = 20;  // actions in one request
    ClientActionLog();

    // Registers the function that carries out actions of this type. It replaces an earlier one.
    template <class A>
    void RegisterExecutor(Function<void(const A&)> execute) {
        _executors.insert_or_assign(&A::record, [execute = std::move(execute)](const ClientAction& action) {
            execute(static_cast<const A&>(action));
        });
    }
    // Carries out an action, and records it for the server. Returns false if there is no function for its
    // type, or if the function has failed. Then the action isn't recorded.
    bool Execute(const Ref<ClientAction>& action);
    void Record(const Ref<ClientAction>& action);  // for an action that has been carried out already

    bool HasPendingClientActionsToSend() const { return !_pendingActions->ClientActions.empty(); }
    // Sends all actions, and calls `onComplete` when this is done or the timeout is over. In the latter case,
    // the client counts as offline until all actions are sent.
    void DrainPendingClientActions(double timeoutSeconds, Function<void()> onComplete) {
        _drainRoutine = _routines.Start(WaitUntilSent(timeoutSeconds, std::move(onComplete)));
    }

private:
    void LoadActions(int userId);  // 0: nobody is signed in
    void SaveActions();
    void SendNextActions();
    Routine WaitUntilSent(double timeoutSeconds, Function<void()> onComplete);
    void OnAnswer(const Ref<ResponseOf<ClientActionsResponse>>& answer);

    std::map<const RecordType*, Function<void(const ClientAction&)>> _executors;
    Ref<ClientActionsRequest> _pendingActions = Make<ClientActionsRequest>();  // oldest first
    int64_t _lastTimestamp = 0;
    // Counts sign-ins, so that answers to the actions of another user are ignored.
    int _session = 0;
    // Expires with the request that is being sent, even if that is dropped without an answer.
    std::weak_ptr<char> _requestInProgress;
    TickerTimeout _retryPause;  // the pause that the server has asked for
    std::filesystem::path _file;
    Service<LocalStorage> _storage;
    Service<NetworkService> _network;
    Connections _connections;
    RoutineHandle _drainRoutine;
    Routines _routines;
};

}
