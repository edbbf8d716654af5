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
    auto& user = Service<UserService>()->User;
    if (user) Load(user->Id);
    _connections +=
        DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>([this](auto& e) { Load(e.User->Id); });
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>([this](auto&) { Load(0); });
    _connections += Clock::Instance()->SecondTicker.Connect([this] { Flush(); });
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
    _lastTimestamp = std::max(_lastTimestamp + 1, Clock::Instance()->ServerTime().Ticks());
    action->Timestamp = _lastTimestamp;
    _pending->ClientActions.push_back(DeepCopy(action));
    Save();
    Flush();
}

// ---- Files. Each player has one. They aren't in the cache, because that may be emptied at any time. ----

void ClientActionLog::Load(int userId) {
    ++_session;
    _underWay.reset();
    _retry.Dispose();
    _file = Engine::Device::DataFolder() / "ClientActions" /
        Concat(userId, Service<DiskBasedCache>()->CacheVersionSuffix, ".dat");
    auto kept = userId ? _storage->GetObject<Ref<ClientActionsRequest>>(_file) : nullptr;
    _pending = kept ? kept : Make<ClientActionsRequest>();
    if (HasPendingClientActionsToSend()) {
        _lastTimestamp = std::max(_lastTimestamp, _pending->ClientActions.back()->Timestamp);
    }
}

void ClientActionLog::Save() {
    if (HasPendingClientActionsToSend()) {
        _storage->SaveObject(_file, _pending);
    } else {
        _storage->DeleteObject(_file);
    }
}

// ---- Sending: the oldest actions first, every second until the server has accepted or refused them ----

void ClientActionLog::Flush() {
    if (!_underWay.expired() || _retry || !HasPendingClientActionsToSend()) return;
    auto underWay = std::make_shared<char>();
    _underWay = underWay;
    auto request = Make<ClientActionsRequest>();
    std::ranges::copy(_pending->ClientActions | std::views::take(ActionBatchLimit),
        std::back_inserter(request->ClientActions));
    // Other requests wait until the actions have been sent, so this one must not wait for others.
    auto send = Api::SendClientActions(request).At(NetworkRequestPriority::Alone);
    auto take = [self = Weak(this), session = _session, underWay](
                    const Ref<ResponseOf<ClientActionsResponse>>& answer) {
        if (self && self->_session == session) self->OnAnswer(answer);
    };
    _network->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(std::move(send), std::move(take)));
}

void ClientActionLog::OnAnswer(const Ref<ResponseOf<ClientActionsResponse>>& answer) {
    _underWay.reset();
    if (!answer->Data) return;
    auto& actions = _pending->ClientActions;
    FailedClientActionsDomainEvent refused{
        .IsRetryable = answer->Data->RetryAfter.has_value(), .FailedActions = {}};
    for (auto& failure : answer->Data->FailedDetails) {
        auto action = std::ranges::find(actions, failure->Id, [](auto& action) { return action->Id; });
        if (action == actions.end()) continue;
        Log::Error("Server failed to process client action",
            {{"type", (*action)->recordType().Name()}, {"id", failure->Id},
                {"error_code", failure->ErrorCode}, {"message", failure->Message}});
        refused.FailedActions.push_back({*action, failure->ErrorCode, failure->Message});
        actions.erase(action);
    }
    const size_t before = actions.size();
    std::erase_if(
        actions, [&](auto& action) { return std::ranges::count(answer->Data->Processed, action->Id) > 0; });
    Save();
    if (answer->Data->RetryAfter) {
        _retry = TickerTimeout(answer->Data->RetryAfter->TotalSeconds(), [this] { Flush(); });
    }
    // If the server has processed any actions, the next ones follow immediately, otherwise in a second.
    if (actions.size() < before) Flush();
    if (!refused.FailedActions.empty()) DomainEvents::Raise(refused);
}

Routine ClientActionLog::Drain(double timeout, Function<void()> onComplete) {
    auto isEmpty = [this] { return !HasPendingClientActionsToSend(); };
    Flush();
    co_await Until(isEmpty, timeout);
    _network->ForceOffline = !isEmpty();
    if (_network->ForceOffline) {
        Log::Warn("The server has not heard of all that was done: offline until it has");
    }
    onComplete();
    co_await Until(isEmpty);
    _network->ForceOffline = false;
}

}
