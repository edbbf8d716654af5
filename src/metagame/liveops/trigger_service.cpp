/*
 * Decides what a trigger starts. CheckTriggers cleans the names, lets the rule manager run server
 * actions, and then offers the triggers to tutorials, server content and hints; the first taker
 * normally ends the search. Popups, a covered board and a lost connection narrow what may start.
 * The state shared between calls is mostly _currentTriggers, which decides whether a popup that
 * has finished loading may still open, and _dynamicPopupCount, which holds hints back. Init must
 * have created _manager before any trigger can have an effect.
 */
#include "metagame/liveops/trigger_service.h"

#include "base/unicode.h"
#include "framework/mvvm/telemetry_events.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/expando.h"
#include "match/board/api/board_events.h"
#include "metagame/api/feature_locks.h"
#include "metagame/api/triggers.h"
#include "modes/api/blitz_clocks.h"
#include "platform/network/api/network_health_service.h"
#include "platform/services/api/account_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Harbix {

// Returns an empty text for a feature without a trigger of its own, which CheckTrigger below
// reports as an error. META and SOCIAL share one trigger.
Text ITriggerService::GetTriggerForFeature(Lexaro::FeatureLocks feature) {
    using enum Lexaro::FeatureLocks;
    switch (feature) {
        case ADVENTURES: return Triggers::ClickLockedAdventures;
        case ARENAS: return Triggers::ClickLockedArenas;
        case DAILY_LOOT: return Triggers::ClickLockedDailyLoot;
        case DAILY_PUZZLE: return Triggers::ClickLockedDailyPuzzle;
        case DUELS: return Triggers::ClickLockedDuels;
        case EXERCISES: return Triggers::ClickLockedExercises;
        case GAME_ROOMS: return Triggers::ClickLockedGameRooms;
        case GAUNTLET: return Triggers::ClickLockedGauntlet;
        case META:
        case SOCIAL: return Triggers::ClickLockedMeta;
        case SHOWDOWN: return Triggers::ClickLockedShowdown;
        case STORE: return Triggers::ClickLockedStore;
        default: return "";
    }
}

bool ITriggerService::CheckTrigger(
    Lexaro::FeatureLocks feature, Answer<bool> callback, bool allowDynamic, bool ignoreRules) {
    Text trigger = GetTriggerForFeature(feature);
    if (trigger.Empty()) {
        Log::Error("No trigger found for feature", {{"feature", feature}});
        return false;
    }
    return CheckTrigger(trigger, std::move(callback), allowDynamic, ignoreRules);
}

}

namespace Lexaro {

TriggerService::TriggerService() {
    _lasting += DomainEvents::RegisterDomainEventHandler<DynamicRuleUpdateEvent>([this](auto& update) {
        // Hints are refreshed only when DATA rules were added. The event that Clear raises has no
        // UpdateIds, so it is passed over.
        if (!update.UpdateIds.empty() && update.Touches(DynamicContainerType::DATA)) _hints->RefreshHints();
    });
    _lasting += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([this](auto& event) {
        // If the content's popup opened on top of another one, the count is 2. Closing either
        // leaves 1, which is less than 2, so hints are allowed again.
        if (std::ssize(event.Popups) < _dynamicPopupCount) _dynamicPopupCount = 0;
    });
    _lasting += DomainEvents::RegisterDomainEventHandler<BoardCoveredEvent>(
        [this](auto& board) { _isBoardCovered = board.IsCovered; });
    _lasting += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>(
        [this](auto&) { _hints->TeardownStart(); });
}

void TriggerService::Init() {
    static constexpr const char* TelemetryProcess = "DCRuleManager.Init";
    _hints->Initialize();
    // Must exist before the rules are loaded: with a saved copy, the rule service applies it and
    // checks a trigger while its Init is still running, and CheckTriggers turns down everything
    // without a manager.
    _manager.emplace();
    // Set before the call below, which may answer at once; set afterwards, it would overwrite the
    // result.
    _state = ServiceState::REQUESTING;
    StartTelemetryProcessEvent::Raise(TelemetryProcess, "service");
    Service<IDynamicContentRuleService>()->Init(
        [self = Weak(this), done = std::move(OnInitCallback)](bool loaded) {
            EndTelemetryProcessEvent::Raise(TelemetryProcess);
            if (self) self->_state = loaded ? ServiceState::SUCCESS : ServiceState::ERROR;
            done();
        });
    _ftue->Initialize();
}

void TriggerService::PollForUpdates() {
    if (_manager) _manager->Update();
}

// ---- Triggers ----

bool TriggerService::HasContentFor(const Text& trigger) const {
    Service<IDynamicContentRuleService> rules;
    // DATA rules count whatever their priority. Popups are looked up with GetByTrigger, so one
    // with a negative priority doesn't count unless the developer preference allows it.
    return _ftue->DependsOn(trigger) ||
        !rules->GetAllByTrigger(trigger, DynamicContainerType::DATA).empty() ||
        rules->GetByTrigger(trigger, DynamicContainerType::NATIVE_POPUP);
}

bool TriggerService::CheckTriggers(
    const std::vector<Text>& requestedTriggers, Answer<bool> callback, bool allowDynamic, bool ignoreRules) {
    // Signed-out and banned players get nothing, not even server actions.
    if (!_manager || Service<IAccountService>()->IsBanned()) {
        callback(false);
        return false;
    }
    std::vector<Text> triggers;
    for (auto& trigger : requestedTriggers) {
        // From here on triggers are in upper case, so CurrentTriggers returns them that way too.
        if (!trigger.Empty()) triggers.push_back(ToUpper(trigger));
    }
    // After loading, a live ops popup opens only if its trigger is still a current one. Triggers without any
    // content don't replace the current ones, so they don't cancel that popup.
    if (std::ranges::any_of(triggers, [this](auto& trigger) { return HasContentFor(trigger); })) {
        _currentTriggers = triggers;
    }
    // Server actions are checked for each trigger, whether or not something is covering the screen
    // or a tutorial starts afterwards.
    for (auto& trigger : triggers) _manager->CheckServerActions(trigger);

    Service<IPopupsService> popups;
    const bool isCovered = popups->IsPopupOpen() || popups->IsLoadingAnyPopup() || _isBoardCovered;
    bool hasBegun = OfferToTutorials(triggers, isCovered);
    // A running tutorial, even one from an earlier call, keeps content and hints away, and so does
    // a missing connection. The caller hears true only if a tutorial started in this call.
    if (FtueRunning() || !NetworkHealthHelper::IsInternetReachable()) {
        callback(hasBegun);
        return hasBegun;
    }

    // Shared because either the content, once it is shown, or the end of this method calls it.
    auto sharedCallback = Make<Answer<bool>>(std::move(callback));
    if (OfferToContent(triggers, allowDynamic ? nullptr : sharedCallback)) {
        // With allowDynamic, the caller doesn't wait for the content, so the callback must not be called.
        if (allowDynamic) sharedCallback->Forget();
        // With allowDynamic, content that takes the trigger doesn't count as begun: if no tutorial
        // started, the result is false. Without allowDynamic the result is true, and the callback
        // follows when the content is shown.
        return hasBegun || !allowDynamic;
    }
    if (!hasBegun && !HintRunning()) hasBegun = OfferToHints(triggers, isCovered, ignoreRules);
    (*sharedCallback)(hasBegun);
    return hasBegun;
}

bool TriggerService::OfferToTutorials(const std::vector<Text>& triggers, bool isCovered) {
    // The order of the list matters: the first trigger that starts a sequence wins, and the rest
    // aren't tried.
    for (auto& trigger : triggers) {
        if (isCovered && !_ftue->CanStartOverPopups(trigger)) continue;
        if (!_ftue->TryStartSequence(trigger)) continue;
        LogInfo().WithDimension("clean_trigger", trigger).Message("FTUE - Triggered");
        HintClose(/*force=*/true, /*raiseEvent=*/true);
        return true;
    }
    return false;
}

bool TriggerService::OfferToContent(const std::vector<Text>& triggers, const Ref<Answer<bool>>& onShown) {
    Service<IPopupsService> popups;
    const int popupsBefore = popups->PopupCount();
    for (auto& trigger : triggers) {
        // Triggers that a hint or tutorial depends on are reserved for them, so server content
        // can't take them.
        if (_hints->DependsOn(trigger) || _ftue->DependsOn(trigger)) continue;
        GameTriggerInvokedEvent invoked;
        invoked.Trigger = trigger;
        DomainEvents::Raise(invoked);
        if (!_manager) continue;
        const bool isTaken = _manager->CheckTriggerForPopup(trigger, [onShown] {
            if (onShown) (*onShown)(true);
        });
        if (!isTaken) continue;
        LogInfo().WithDimension("clean_trigger", trigger).Message("Dynamic - Triggered");
        // The content may take a trigger without a popup being open yet, so the count changes only
        // if there are more popups than before: going from 1 to 2 stores 2.
        if (popups->PopupCount() > popupsBefore) _dynamicPopupCount = popups->PopupCount();
        HintClose(/*force=*/true, /*raiseEvent=*/true);
        return true;
    }
    return false;
}

bool TriggerService::OfferToHints(const std::vector<Text>& triggers, bool isCovered, bool ignoreRules) {
    // The player has just left a timed match and should go back to it, so no hints now.
    if (Service<INavigationService>()->CurrentScene() != NavigationRoute::GAME &&
        Service<IBlitzService>()->IsFastClockRunning()) {
        return false;
    }
    // Hints give way to more than tutorials do: a popup from the server's content, an expanded
    // panel or a visible toast also counts as cover. The parameter is a copy, so the caller's
    // value stays the same.
    isCovered |= _dynamicPopupCount > 0 || Expando::IsExpanded() || Service<IToastService>()->ToastVisible();
    for (auto& trigger : triggers) {
        if (isCovered && !_hints->CanShowOverPopups(trigger)) continue;
        if (!_hints->CheckHint(trigger, ignoreRules)) continue;
        LogInfo().WithDimension("clean_trigger", trigger).Message("Hint - Triggered");
        return true;
    }
    return false;
}

// ---- Hints and tutorials ----

bool TriggerService::HintDisplay(HintRequest&& request) {
    // This path bypasses CheckTriggers, so it has to keep hints away from content popups and
    // tutorials itself.
    if (_dynamicPopupCount > 0 || FtueRunning()) return false;
    _hints->DisplayHint(std::move(request));
    return true;
}

void TriggerService::HintClose(bool force, bool raiseEvent) {
    if (!HintRunning()) return;
    const bool hasStopped = _hints->Stop(force);
    // The event is raised only if the hint really stopped; Stop may report that it didn't.
    if (hasStopped && raiseEvent) HintCloseEvent::Raise();
}

void TriggerService::FtueTryCompleteStep(
    FtueSequences sequence, const Text& triggerSuffix, const Text& step, int ftueId) {
    const Text name = EnumName(sequence);
    // The suffix tells apart several triggers of one sequence: a sequence named INTRO with the
    // suffix _A gives INTRO_A. A trigger that is already complete is left alone.
    const Text trigger = name + triggerSuffix;
    if (!_ftue->IsComplete(trigger, name)) {
        _ftue->CompleteStep(sequence, trigger, /*number=*/0, step, ftueId);
    }
}

void TriggerService::FtueStopCurrentSequence() {
    if (FtueRunning()) _ftue->StopCurrentSequence();
}

}
