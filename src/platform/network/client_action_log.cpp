/*
 * Keeps a list of the player's actions in step with a file and sends it to the server in portions.
 * Execute runs the registered function and then Record, which stamps the action, saves the list
 * and starts sending. SendNextActions lets one request run at a time; OnAnswer removes what the
 * server has settled and saves again. A change of user swaps the list and the file and raises
 * _session, so that late answers are dropped.
 */
#include "platform/network/client_action_log.h"

#include "engine/device.h"
#include "platform/foundation/api/records/client_action_routes.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/network/network_request_factory.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/inventory_service.h"
#include "platform/services/user_service.h"

namespace Kindrel {

static void ExecuteTransaction(const TransactionClientAction& action) {
    if (action.Adjustments.empty()) {
        Log::Warn("TransactionClientAction.Adjustments was null or empty - not executed!");
    }
    Service<InventoryService> inventory;
    for (auto& line : action.Adjustments) {
        inventory->AdjustInventoryLocally(line->CommodityKey, line->Quantity);
    }
}

ClientActionLog::ClientActionLog() {
    RegisterExecutor<TransactionClientAction>(ExecuteTransaction);
    // Someone may have signed in before this object existed, and no event will come for that.
    auto& user = Service<UserService>()->User;
    if (user) LoadActions(user->Id);
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>(
        [this](auto& e) { LoadActions(e.User->Id); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>([this](auto&) { LoadActions(0); });
    _connections += Clock::Instance()->SecondTicker.Connect([this] { SendNextActions(); });
}

// ---- Carrying out actions ----

bool ClientActionLog::Execute(const Ref<ClientAction>& action) {
    auto executor = _executors.find(&action->recordType());
    if (executor == _executors.end()) {
        Log::Error("Nobody has registered an executor for this client action",
            {{"type", action->recordType().Name()}});
        return false;
    }
    try {
        executor->second(*action);
    } catch (const std::exception& failure) {
        Log::Error(failure, {{"client_action", action->Id}});
        return false;
    }
    Record(action);
    return true;
}

// The server sorts the actions by their time, so no two may have the same.
void ClientActionLog::Record(const Ref<ClientAction>& action) {
    action->SecondsSinceSessionStart = float(Frame::RealNow());
    // Goes on from the last time if the clock is behind: after 1000, a clock at 990 gives 1001,
    // while one at 1500 gives 1500.
    _lastTimestamp = std::max(_lastTimestamp + 1, Clock::Instance()->ServerTime().Ticks());
    action->Timestamp = _lastTimestamp;
    // A copy, so that the caller can change or reuse its action without altering what is sent.
    _pendingActions->ClientActions.push_back(DeepCopy(action));
    SaveActions();
    SendNextActions();
}

// ---- Files. Each player has one. They aren't in the cache, because that may be emptied at any time. ----

void ClientActionLog::LoadActions(int userId) {
    ++_session;
    // Frees the way for the new user's actions while a request of the previous user may still be
    // running.
    _requestInProgress.reset();
    _retryPause.Dispose();
    _file = Engine::Device::DataFolder() / "ClientActions" /
        Concat(userId, Service<DiskBasedCache>()->CacheVersionSuffix, ".dat");
    auto savedActions = userId ? _storage->GetObject<Ref<ClientActionsRequest>>(_file) : nullptr;
    _pendingActions = savedActions ? savedActions : Make<ClientActionsRequest>();
    if (HasPendingClientActionsToSend()) {
        // The last action has the highest time, as Record only appends with rising times. New
        // actions must come after it even if the clock has been set back.
        _lastTimestamp = std::max(_lastTimestamp, _pendingActions->ClientActions.back()->Timestamp);
    }
}

void ClientActionLog::SaveActions() {
    if (HasPendingClientActionsToSend()) {
        _storage->SaveObject(_file, _pendingActions);
    } else {
        _storage->DeleteObject(_file);
    }
}

// ---- Sending: the oldest actions first, every second until the server has accepted or refused them ----

void ClientActionLog::SendNextActions() {
    if (!_requestInProgress.expired() || _retryPause || !HasPendingClientActionsToSend()) return;
    // Only the answer callback keeps this token once the function returns. When the request is
    // dropped with its callback, the token goes too and sending can resume.
    auto requestInProgress = std::make_shared<char>();
    _requestInProgress = requestInProgress;
    auto request = Make<ClientActionsRequest>();
    std::ranges::copy(_pendingActions->ClientActions | std::views::take(ActionBatchLimit),
        std::back_inserter(request->ClientActions));
    // Other requests wait until the actions have been sent, so this one must not wait for others.
    auto config = Api::SendClientActions(request).At(NetworkRequestPriority::Alone);
    auto onAnswer = [self = Weak(this), session = _session, requestInProgress](
                        const Ref<ResponseOf<ClientActionsResponse>>& answer) {
        if (self && self->_session == session) self->OnAnswer(answer);
    };
    _network->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(std::move(config), std::move(onAnswer)));
}

void ClientActionLog::OnAnswer(const Ref<ResponseOf<ClientActionsResponse>>& answer) {
    // The running callback still holds the token, so without this the call to SendNextActions
    // below would return at once.
    _requestInProgress.reset();
    // Without data nothing is known about the actions: they stay in the list, and the next second
    // tries again.
    if (!answer->Data) return;
    auto& actions = _pendingActions->ClientActions;
    FailedClientActionsDomainEvent refusedActions{
        .IsRetryable = answer->Data->RetryAfter.has_value(), .FailedActions = {}};
    for (auto& failure : answer->Data->FailedDetails) {
        auto action = std::ranges::find(actions, failure->Id, [](auto& action) { return action->Id; });
        if (action == actions.end()) continue;
        Log::Error("Server failed to process client action",
            {{"type", (*action)->recordType().Name()}, {"id", failure->Id},
                {"error_code", failure->ErrorCode}, {"message", failure->Message}});
        refusedActions.FailedActions.push_back({*action, failure->ErrorCode, failure->Message});
        actions.erase(action);
    }
    // Counted after the refused actions are gone, so only processed ones lead to sending again
    // immediately.
    const size_t countBefore = actions.size();
    std::erase_if(
        actions, [&](auto& action) { return std::ranges::count(answer->Data->Processed, action->Id) > 0; });
    SaveActions();
    if (answer->Data->RetryAfter) {
        _retryPause = TickerTimeout(answer->Data->RetryAfter->TotalSeconds(), [this] { SendNextActions(); });
    }
    // If the server has processed any actions, the next ones follow immediately, otherwise in a second.
    if (actions.size() < countBefore) SendNextActions();
    // Raised last, when the list and the file no longer contain the refused actions.
    if (!refusedActions.FailedActions.empty()) DomainEvents::Raise(refusedActions);
}

Routine ClientActionLog::WaitUntilSent(double timeoutSeconds, Function<void()> onComplete) {
    auto isEmpty = [this] { return !HasPendingClientActionsToSend(); };
    SendNextActions();
    co_await Until(isEmpty, timeoutSeconds);
    _network->ForceOffline = !isEmpty();
    if (_network->ForceOffline) {
        Log::Warn("The server has not heard of all that was done: offline until it has");
    }
    onComplete();
    // After a timeout the caller has already gone on, but the client stays offline until the list
    // is empty.
    co_await Until(isEmpty);
    _network->ForceOffline = false;
}

}
