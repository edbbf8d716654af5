/*
 * Queues toasts and shows them one at a time. Changes of the queue, of pauses, of readiness and of
 * popups or the network lead to ProcessQueue, which asks FindObstacle whether the next toast may
 * appear and then shows it, waits or gives up until the next change. A toast that completes goes
 * through DismissToast, which calls ProcessQueue again. The service works between Configure and
 * the teardown; toasts queued without a configuration are kept in a separate list.
 */
#include "framework/shell/toast_service.h"

#include "engine/parts.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/trigger_service.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"

namespace Harbix {

void ToastConfig::Describe(PartFields& f) {
    PART_FIELDS(f, ToastConfig, maxToasts, toastCooldownSecs);
}

ToastService::ToastService() {
    using enum Obstacle;
    auto processQueue = [this](Obstacle) { ProcessQueue(); };
    Service<ITriggerService> triggers;
    _checks.AddCheck<PopupServiceChangedEvent>(
        [](auto& e) { return HasOpenDialog(e) ? POPUP : NONE; }, processQueue);
    _checks.AddCheck<NetworkHealthEvent>(
        [](auto& e) { return e.IsReachable() ? NONE : NO_INTERNET; }, processQueue);
    // The checks from here on have no event, so nothing calls ProcessQueue when their answers
    // change. It polls for them instead.
    _checks.AddCheck([=] {
        if (triggers->FtueRunning()) return FTUE;
        return triggers->HintRunning() ? HINT : NONE;
    });
    _checks.AddCheck([this] { return IsBusy() ? BUSY : NONE; });
    _checks.AddCheck([this] {
        // A maximum of 0 means no limit. With a maximum of 3, the fourth toast waits until the
        // cooldown is over. _config can be used here because FindObstacle reads the checks only
        // when it is set.
        const bool isMaxReached = _config->maxToasts > 0 && _toastsDisplayed >= _config->maxToasts;
        return isMaxReached && !IsCooldownOver() ? MAX_TOASTS : NONE;
    });

    _lasting += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) { OnTeardown(); });
    _lasting += DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>(
        [this](auto& e) { SetReady(e.State == StartupState::COMPLETE); });
}

void ToastService::Configure(Ref<ToastConfig> config) {
    if (!config) return Log().Warn("Loaded ToastConfig is null!");
    _config = std::move(config);
    _paused = false;  // a restart of the client pauses the service, but doesn't resume it
    _toastsDisplayed = 0;
    // _config must be set by now, or QueueToast would put the toasts back into the list for early
    // ones.
    for (auto& toast : std::exchange(_preInitToastList, {})) QueueToast(toast);
}

void ToastService::OnTeardown() {
    // These two come first: DismissToast below calls ProcessQueue, which must find the service
    // uninitialized and show nothing more.
    _ready = false;
    _config = nullptr;
    _wait.StopAll();
    _preInitToastList.clear();
    for (auto& toast : std::exchange(_toastList, {})) toast->Dispose();
    if (_displayed) DismissToast();
}

// ---- The queue ----

void ToastService::QueueToast(Ref<ToastModel> toast) {
    if (!_config) {
        if (_preInitToastList.size() < TOAST_QUEUE_LIMIT) _preInitToastList.push_back(std::move(toast));
        return;
    }
    // A full queue drops the new toast, whatever its priority.
    if (_toastList.size() >= TOAST_QUEUE_LIMIT) return;
    if (TryGetToast([&](auto& other) { return toast->Equals(other); })) return;
    if (!ValidToast(*toast)) return;
    toast->WasQueued = true;
    // Toasts that ignore the cooldown come first. Among the others, a smaller Priority comes first.
    auto sortKey = [](auto& each) { return std::pair(!each->IgnoreCooldown, each->Priority); };
    // upper_bound inserts behind toasts with an equal key, so these keep the order in which they
    // arrived.
    _toastList.insert(std::ranges::upper_bound(_toastList, sortKey(toast), {}, sortKey), toast);
    ProcessQueue();
}

Ref<ToastModel> ToastService::TryGetToast(Callee<bool(const ToastModel&)> selector) const {
    auto found = std::ranges::find_if(_toastList, [&](auto& toast) { return selector(*toast); });
    return found == _toastList.end() ? nullptr : *found;
}

void ToastService::DismissToastsForRefId(const Text& refId) {
    // Reaches waiting toasts only, since a displayed one has already left the list.
    std::erase_if(_toastList, [&](auto& toast) {
        if (toast->RefId != refId) return false;
        toast->Dispose();
        return true;
    });
}

// ---- Whether a toast may be shown ----

bool ToastService::HasOpenDialog(const PopupServiceChangedEvent& e) {
    return std::ranges::any_of(
        e.Popups, [](Popup* popup) { return !popup->Content || !popup->Content->belongsToPlace; });
}

bool ToastService::Paused() const {
    return _paused || _holdCount > 0 || !Service<IStartupService>()->IsComplete();
}

void ToastService::SetPaused(bool paused) {
    _paused = paused;
    ProcessQueue();
}

Connection ToastService::Hold() {
    // Holds are counted, so overlapping ones keep the queue stopped until the last is released.
    // The connection may outlive the service, hence the weak reference.
    ++_holdCount;
    return Connection([self = Weak(this)] {
        if (!self) return;
        --self->_holdCount;
        self->ProcessQueue();
    });
}

void ToastService::SetReady(bool ready) {
    _ready = ready;
    ProcessQueue();
}

bool ToastService::IsCooldownOver() const {
    // A waiting toast that ignores the cooldown ends it for the whole queue.
    return TryGetToast([](auto& toast) { return toast.IgnoreCooldown; }) ||
        Clock::Instance()->DeviceTime() - _lastToastTime >= TimeSpan::FromSeconds(_config->toastCooldownSecs);
}

std::vector<Ref<ToastModel>>::const_iterator ToastService::FindNextToast() const {
    return std::ranges::find_if(_toastList, [this](auto& toast) { return FitsCurrentPlace(*toast); });
}

ToastService::Obstacle ToastService::FindObstacle() const {
    if (!_config || !_ready) return Obstacle::INITIALIZING;
    if (_toastList.empty()) return Obstacle::EMPTY_QUEUE;
    if (Paused()) return Obstacle::PAUSED;
    auto nextToast = FindNextToast();
    // Toasts are waiting, but none fits the current place. The loop below needs a toast to look
    // at, so this must come first.
    if (nextToast == _toastList.end()) return Obstacle::BUSY;
    for (Obstacle obstacle : _checks.GetResults()) {
        const bool isIgnored = obstacle == Obstacle::NO_INTERNET && (*nextToast)->SkipConnectivityCheck;
        if (obstacle != Obstacle::NONE && !isIgnored) return obstacle;
    }
    return Obstacle::NONE;
}

void ToastService::ProcessQueue() {
    // Drops an earlier wait, as the obstacle is determined anew below.
    _wait.StopAll();
    if (_displayed) {
        // Only a toast that ignores the cooldown may replace one that doesn't.
        const bool isReplaceable =
            !_displayed->IgnoreCooldown && !_toastList.empty() && _toastList.front()->IgnoreCooldown;
        if (!isReplaceable) return;
    }
    Obstacle obstacle = FindObstacle();
    const bool needsPolling = obstacle == Obstacle::FTUE || obstacle == Obstacle::HINT ||
        obstacle == Obstacle::MAX_TOASTS || obstacle == Obstacle::BUSY;
    if (needsPolling) _wait.Start(WaitForObstacleToEnd(obstacle));
    if (obstacle != Obstacle::NONE) return;

    // This must be asked before the toast leaves the list, because IsCooldownOver looks there for
    // one that ignores the cooldown.
    if (IsCooldownOver()) _toastsDisplayed = 0;
    auto position = FindNextToast();
    // Copied before erase, which invalidates the iterator.
    auto nextToast = *position;
    _toastList.erase(position);
    // A toast may have become invalid while it waited. It is dropped and the next one gets its
    // turn.
    if (!nextToast->IsToastValid()) {
        nextToast->Dispose();
        return ProcessQueue();
    }
    ++_toastsDisplayed;
    ShowToast(nextToast);
}

// For reasons that end without an event.
Routine ToastService::WaitForObstacleToEnd(Obstacle obstacle) {
    // Another obstacle may have taken the place of this one, so ProcessQueue decides again instead
    // of showing a toast directly.
    co_await Until([this, obstacle] { return FindObstacle() != obstacle; });
    ProcessQueue();
}

// ---- The displayed toast ----

void ToastService::ShowToast(Ref<ToastModel> toast) {
    LogInfo()
        .WithDimension("message", toast->Message.Key)
        .WithDimension("type", toast->Type())
        .Message("Show Toast");
    if (_displayed) _displayed->Dispose();
    _displayed = std::move(toast);
    _completed = _displayed->ToastCompleted.Connect([this] { DismissToast(); });
}

void ToastService::DismissToast() {
    // The cooldown runs from the end of the display, not from its beginning.
    _lastToastTime = Clock::Instance()->DeviceTime();
    _completed = {};
    // _displayed must be null before ProcessQueue runs, or the queue would still count as
    // occupied.
    std::exchange(_displayed, nullptr)->Dispose();
    ProcessQueue();
}

}
