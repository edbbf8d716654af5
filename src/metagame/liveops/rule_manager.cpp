/*
 * Turns triggers into popups and server actions, following the content rules. A trigger may first
 * show a native dialog; then, unless a POPUP rule claims it, a live-ops popup is looked for, and
 * after that a game popup among the DATA rules. Popups that have to wait do so in `_openingPopup`,
 * which holds one at a time and is emptied by navigation. Server actions, whether requested alone
 * or ahead of a game popup, go through CheckAndSetActionResults. The last trigger is remembered,
 * so that changed rules can be applied to it without the player doing anything.
 */
#include "metagame/liveops/rule_manager.h"

#include "app/api/triggers.h"
#include "app/popups/api/interruptions.h"
#include "base/json.h"
#include "base/unicode.h"
#include "engine/input.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/native_popups.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/settings.h"
#include "metagame/liveops/dynamic_actions.h"
#include "sdk/analytics/api/event_data_service.h"

namespace Lexaro {

using Manager = DynamicContentRuleManager;
using Kind = DynamicComponentType;

// The data of components that open a popup or let the server act. Popups have the names under which they are
// registered.
struct ActionData : Record {
    Text PopupConfig, PopupName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(ActionData, PopupConfig = 1, PopupName = 2);
static const ComponentKind<ActionData> actionKinds[] = {
    Kind::GAME_POPUP, Kind::NATIVE_GAME_POPUP, Kind::SERVER_ACTION};

// Returns the first match in the order of the rule's own components; the order of `kinds` has no
// influence. With the components SERVER_ACTION, RATE_US_POPUP, GAME_POPUP, a search for the popup
// kinds gives RATE_US_POPUP. The result is null if nothing matches.
static Ref<ServerDynamicComponentDTO> ComponentOf(
    const DynamicContentRule& rule, std::initializer_list<Kind> kinds) {
    for (auto& component : rule.Dto->ServerComponents) {
        if (std::ranges::count(kinds, component->Type)) return component;
    }
    return nullptr;
}

static Ref<ServerDynamicComponentDTO> GamePopupOf(const DynamicContentRule& rule) {
    return ComponentOf(rule, {Kind::GAME_POPUP, Kind::START_GAMES_POPUP, Kind::RATE_US_POPUP});
}

// A missing component and malformed JSON both give a null name, so callers only have to handle a
// popup that isn't found. The handler may use `component` without a check, because parsing happens
// only when it is set.
static Text ReadName(const Ref<ServerDynamicComponentDTO>& component, const Text& member) try {
    return component ? ParseJson(component->Data)[member].ToText() : nullptr;
} catch (const FormatError& failure) {
    Log::Error(failure, {{"dynamic_component_id", component->ComponentId}});
    return nullptr;
}

// Fills in the two fields that the events here share. Callers add the rest before raising the
// event.
template <class Event>
static Event MakeEvent(int featureId, const Text& trigger) {
    Event event;
    event.FeatureId = featureId;
    event.GameTrigger = trigger;
    return event;
}

static void OpenPopup(Ref<PopupConfig> config) {
    Service<IPopupsService>()->OpenPopup(std::move(config));
}

// Opens nothing if loading fails, and raises no impression. The callback holds its own reference
// to the config, since loading may end after the caller has let go of it.
static void LoadAndOpen(const Ref<FeaturePopupConfig>& config) {
    config->LoadDependencies([config](bool loaded) {
        if (loaded) OpenPopup(config);
    });
}

Manager::DynamicContentRuleManager() {
    // A new level refreshes the rules at once, without regard to the minimum interval in Update.
    _connections += DomainEvents::RegisterDomainEventHandler<LeveledUpEvent>([this](auto&) { Update(true); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto&) { _openingPopup.StopAll(); });
    _connections += DomainEvents::RegisterDomainEventHandler<DynamicRuleUpdateEvent>(
        [this](auto& update) { OnRulesChanged(update); });
    // Actions other than credits are passed over. A credit refreshes the inventory even if it held
    // no charms.
    _connections += Service<DynamicActionService>()->OnAction.Connect([](const DynamicActionResultDto& done) {
        const auto gift = done.Action.As<CreditInventoryDynamicActionDto>();
        if (!gift) return;
        // The inventory doesn't contain charms, so they are reported here.
        LocalInventoryEvent charms;
        for (auto& reward : HarbixRewardModel::CreateRewards(gift->Credits)) {
            if (reward->IsCharm()) charms.Credits.push_back(reward->ToPurchaseCommodityModel());
        }
        if (!charms.Credits.empty()) DomainEvents::Raise(charms);
        Service<ILexaroProfileService>()->RefreshInventory();
    });
    // For testing: unlike LaunchPopupById, this doesn't ask whether the rule is active, doesn't
    // wait, and raises no impression.
    _connections += GameConsole::AddCallback(
        "popup-dyncon",
        [this](int id) {
            if (auto config = _liveOps->GetPopupConfigByFeatureId(id)) return LoadAndOpen(config);
            auto rule = _rules->GetById(id);
            if (auto config = rule ? PrepareGamePopup(*rule, "NO_TRIGGER_SPECIFIED") : nullptr) {
                return OpenPopup(config);
            }
            Log::Info("Popup not found, make sure to write the correct FEATURE ID or try 'popup-dyncon-all'");
        },
        "[popup-dyncon] [ID] triggers a dynamic popup");
    _connections += GameConsole::AddCallback(
        "popup-dyncon-all",
        [this] {
            for (auto& rule : _rules->GetAllByType(DynamicContainerType::DATA, true)) {
                // The same two sources that `popup-dyncon` searches, so that the listed ids can be
                // passed to it.
                if (_liveOps->GetPopupConfigByFeatureId(rule->Id()) || GamePopupOf(*rule)) {
                    Log::Info("Dynamic popup",
                        {{"feature_id", rule->Id()}, {"template_id", rule->Dto->TemplateId}});
                }
            }
        },
        "[popup-dyncon-all] shows a list of all available dyncon popups");
}

// ---- Popups ----

static Routine OpenOnceQuiet(Text page, float delay, bool mayInterrupt, Function<void()> open) {
    co_await Seconds(delay);
    auto hasMovedOn = [&] {
        // A press may have started a search for an opponent, which stays on the same page.
        return Input::WasAnythingPressed() || Service<IPopupsService>()->CurrentPopupName() != page;
    };
    if (!mayInterrupt) co_await Until([&] { return MayInterruptPlayerAt(page) || hasMovedOn(); });
    // The wait ends either with a quiet moment or because the player has moved on, so the reason
    // must be checked again. If both hold at once, the popup is dropped.
    if (mayInterrupt || !hasMovedOn()) open();
}

void Manager::OpenSoon(float delay, bool mayInterrupt, Function<void()> open) {
    // A newer popup replaces the one still waiting. The page is read now, before the delay, so
    // that a change of page during the delay is noticed too.
    _openingPopup.StopAll();
    _openingPopup.Start(
        OpenOnceQuiet(Service<IPopupsService>()->CurrentPopupName(), delay, mayInterrupt, std::move(open)));
}

bool Manager::CheckTriggerForPopup(const Text& trigger, Function<void()> onShown) {
    // Such a trigger isn't stored in `_lastTrigger` either, so a later rule change doesn't bring
    // it back.
    if (Service<ITriggerService>()->FtueRunning()) return false;
    CheckForRegisteredNativePopup(trigger);
    _lastTrigger = trigger;
    const bool hasPopupRule = _rules->GetByTrigger(trigger, DynamicContainerType::POPUP) != nullptr;
    if (hasPopupRule) {
        if (onShown) onShown();
    } else {
        // On entering a page, the player sees it for a moment before a popup covers it.
        float delay = 0;
        // The home lobby gets 1 second, another trigger with "enter" in its name, in upper or
        // lower case, gets 0.5, and the rest get 0, which also lets the popup interrupt.
        if (trigger == Triggers::EnterHomeLobby) {
            delay = HOME_LOBBY_POPUP_DELAY;
        } else if (ToUpper(trigger).find("ENTER") != std::string::npos) {
            delay = POPUP_DELAY;
        }
        if (TryOpenPopup(trigger, delay, std::move(onShown))) return true;
    }
    // Reached when no popup is on its way, or when a POPUP rule claimed the trigger. Update limits
    // itself, so frequent triggers don't cause frequent requests.
    Update();
    return hasPopupRule;
}

void Manager::CheckForRegisteredNativePopup(const Text& trigger) {
    auto rule = _rules->GetByTrigger(trigger, DynamicContainerType::NATIVE_POPUP);
    if (!rule) return;
    auto popup = _rules->GetRegisteredNativePopup(
        ReadName(ComponentOf(*rule, {Kind::NATIVE_GAME_POPUP}), "PopupName"));
    if (!popup) return Log::Warn("Unable to find native popup", {{"trigger", trigger}, {"id", rule->Id()}});
    DomainEvents::Raise(MakeEvent<DynamicImpressionEvent>(rule->Id(), trigger));
    popup->Display([action = MakeEvent<DynamicActionEvent>(rule->Id(), trigger)](
                       NativePopupContent::PopupActionStates answer) mutable {
        // The id is the number of the answer and also the index of its name: 1 gives the id 1 and
        // "CANCEL_ACTION". A new state needs an entry in `names`, or the index runs past the end.
        action.ComponentId = int(answer);
        // In the order of PopupActionStates.
        const std::array names{"DISMISS_ACTION", "CANCEL_ACTION", "ACCEPT_ACTION"};
        action.ComponentName = names[size_t(answer)];
        DomainEvents::Raise(action);
    });
}

// Returns true as soon as a candidate is found, before its content has loaded. What happens after
// that is not reported to the caller.
bool Manager::TryOpenPopup(
    const Text& trigger, float delay, Function<void()> onShown, std::set<int> emptyFeatures) {
    auto config = _liveOps->GetPopupConfigByTrigger(trigger, emptyFeatures);
    if (!config) return TryOpenGamePopup(trigger, delay, std::move(onShown));
    auto onLoaded = [self = Weak(this), config, trigger, emptyFeatures, onShown = std::move(onShown)](
                        bool loaded) mutable {
        if (!self) return;
        // Loading takes time, and the trigger may have passed by then. In that case neither this
        // popup nor a substitute is opened.
        const bool isStillCurrent =
            std::ranges::count(Service<ITriggerService>()->CurrentTriggers(), trigger) > 0;
        if (!isStillCurrent) return;
        if (!loaded) {
            // This popup has nothing to show, so the next one is tried.
            emptyFeatures.insert(config->GetFeatureId());
            self->TryOpenPopup(trigger, /*delay=*/0, std::move(onShown), emptyFeatures);
            return;
        }
        DomainEvents::Raise(MakeEvent<DynamicImpressionEvent>(config->GetFeatureId(), trigger));
        OpenPopup(config);
        if (onShown) onShown();
    };
    const bool mayInterrupt = delay == 0 || IsAtMatch();
    OpenSoon(delay, mayInterrupt, [config, onLoaded = std::move(onLoaded)]() mutable {
        config->LoadDependencies(std::move(onLoaded));
    });
    return true;
}

// Gives null if the rule has no popup component or its config isn't registered; only the second is
// logged. Callers go on without a popup.
Ref<DynamicGamePopupConfig> Manager::PrepareGamePopup(const DynamicContentRule& rule, const Text& trigger) {
    auto component = GamePopupOf(rule);
    if (!component) return nullptr;
    auto config = _rules->GetRegisteredPopup(ReadName(component, "PopupConfig"));
    if (!config) {
        Log::Warn("Could not find popup config", {{"id", rule.Id()}});
        return nullptr;
    }
    config->SetContentType(component->Type);
    config->SetDynamicData(trigger, rule.Id());
    config->DynamicGamePopupModel = _liveOps->GetDynamicPopupModelByFeatureId(rule.Id());
    return config;
}

// Counts the impression only when the popup opens, because a popup that navigation has cancelled must be able
// to come again.
static void OpenGamePopup(const Ref<DynamicGamePopupConfig>& config) {
    DomainEvents::Raise(config->GetDynamicEvent<DynamicImpressionEvent>());
    OpenPopup(config);
}

bool Manager::TryOpenGamePopup(const Text& trigger, float delay, Function<void()> onShown) {
    for (auto& rule : _rules->GetAllByType(DynamicContainerType::DATA, true)) {
        // The first rule that passes these checks and has a registered config wins; later ones
        // aren't tried, even if the server then refuses this one.
        if (!rule->AppliesAt(trigger) || !GamePopupOf(*rule) || !rule->IsActive()) continue;
        auto config = PrepareGamePopup(*rule, trigger);
        if (!config) continue;
        // Runs once the rule's actions are settled, so a rule whose actions yield no results shows
        // no popup. Whether it may interrupt is decided now, while the delay starts only after the
        // answer.
        auto open = [self = Weak(this), config, delay, mayInterrupt = IsAtMatch(),
                        onShown = std::move(onShown)](bool done) {
            if (!self || !done) return;
            if (delay > 0) {
                self->OpenSoon(delay, mayInterrupt, [config] { OpenGamePopup(config); });
            } else {
                OpenGamePopup(config);
            }
            if (onShown) onShown();
        };
        CheckAndSetActionResults(*rule, std::move(open));
        return true;
    }
    return false;
}

// True means that the feature is known, not that something opens: an inactive rule also gives
// true. A popup from a rule opens here without its server actions being run.
bool Manager::LaunchPopupById(int featureId) {
    if (auto config = _liveOps->GetPopupConfigByFeatureId(featureId)) {
        OpenSoon(POPUP_DELAY, /*mayInterrupt=*/true, [config] { LoadAndOpen(config); });
        return true;
    }
    auto rule = _rules->GetById(featureId);
    if (!rule) return false;
    if (rule->Dto->ContentType == DynamicContainerType::DATA && rule->IsActive()) {
        if (auto config = PrepareGamePopup(*rule, "NO_TRIGGER_SPECIFIED")) OpenGamePopup(config);
    }
    return true;
}

// ---- Server actions ----

template <class Event>
static void RaiseActionEvent(const DynamicContentRule& rule, const Text& trigger) {
    Event event = MakeEvent<Event>(rule.Id(), trigger);
    event.TemplateId = rule.Dto->TemplateId;
    // front() needs at least one component. The callers ensure this by first finding a
    // SERVER_ACTION in the rule.
    event.ComponentName = rule.Dto->ServerComponents.front()->Data.Or("");
    DomainEvents::Raise(event);
}

void Manager::CheckServerActions(const Text& trigger) {
    int scheduled = 0;
    auto rules = _rules->GetAllByType(DynamicContainerType::DATA, true);
    std::ranges::reverse(rules);
    for (auto& rule : rules) {
        if (!rule->AppliesAt(trigger) || _actionRequests.contains(rule->Id())) continue;
        if (!ComponentOf(*rule, {Kind::SERVER_ACTION}) || !rule->IsActive()) continue;
        // The requests are sent one after the other, not all at once.
        const float spacing = Settings::DynamicContentRulesRequestsSecondsDelay();
        // Only rules that pass the checks take a slot: with a spacing of 2 seconds, three of them
        // start after 0, 2 and 4 seconds.
        const float delay = spacing * float(scheduled);
        ++scheduled;
        // The entry marks the rule as requested even before the timer fires, so a repeated trigger
        // can't schedule it twice. Inactive rules get no entry and can still be picked up later.
        _actionRequests[rule->Id()] = TickerTimeout(delay, [this, rule, trigger] {
            CheckAndSetActionResults(*rule, [rule, trigger](bool done) {
                if (done) RaiseActionEvent<DynamicActionEvent>(*rule, trigger);
            });
        });
        // The impression is raised on scheduling, without waiting for the server; the action event
        // follows only if results come back.
        RaiseActionEvent<DynamicImpressionEvent>(*rule, trigger);
    }
}

// The server decides by the player's recorded events, so the latest ones are sent before the request.
void Manager::CheckAndSetActionResults(const DynamicContentRule& rule, Answer<bool> done) {
    // Without an action, `done` runs before this method returns; otherwise it runs after the
    // server's answer, with true only if there are results. If the manager is gone when the push
    // ends, `done` is never called.
    if (!rule.Dto->HasAction) return done(true);
    Service<IEventDataService>()->ServerPush([self = Weak(this), id = rule.Id(), done = std::move(done)](
                                                 bool) mutable {
        if (!self) return;
        self->_rules->GetActionResultsById(id, [done = std::move(done)](const Ref<LocalTriggerDTO>& answer) {
            if (answer) Service<DynamicActionService>()->HandleActions(answer->ActionResults);
            done(answer && answer->ActionResults);
        });
    });
}

// ---- Updating the rules ----

void Manager::Update(bool force) {
    const DateTime now = Clock::Instance()->DeviceTime();
    // Exactly three minutes is still too soon. Forced updates restart the interval as well, and
    // the first one begins when the manager is created.
    if (!force && (now - _lastRefresh).TotalMinutes() <= REFRESH_MINUTES) return;
    _lastRefresh = now;
    _rules->Update();
}

// The new rules may have something for the trigger that fired last, so it is checked again.
void Manager::OnRulesChanged(const DynamicRuleUpdateEvent& update) {
    if (!update.Touches(DynamicContainerType::DATA) || _lastTrigger.Empty()) return;
    // Repeating this is harmless for rules already requested, because they are skipped; only newly
    // eligible ones are sent.
    CheckServerActions(_lastTrigger);
    auto hasGamePopupAtHome = [this](int id) {
        auto rule = _rules->GetById(id);
        return rule && rule->AppliesAt(Triggers::EnterHomeLobby) && GamePopupOf(*rule);
    };
    // Popups are checked again only in the home lobby, and only if a changed rule has one for it,
    // so that unrelated updates don't bring up a popup.
    if (_lastTrigger == Triggers::EnterHomeLobby &&
        std::ranges::any_of(update.UpdateIds, hasGamePopupAtHome)) {
        CheckTriggerForPopup(Triggers::EnterHomeLobby);
    }
}

}
