/*
 * Reads the hints from the server's data rules and decides which one may appear. An element queues
 * its trigger, then checks it and then asks for the display. The check passes only if the hint at
 * the front of the sorted queue belongs to that trigger. From the display until a successful stop,
 * no other hint can be chosen. Nothing is active until startup has completed and the view has been
 * loaded.
 */
#include "match/hud/hints/hint_service.h"

#include "base/json.h"
#include "engine/node.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/main.h"
#include "match/hud/hints/hint_views.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

// IsCta, FeatureId, Priority and Triggers are left out because they don't come from the
// component's own data. ReadHint fills them in.
RECORD(DynamicHintConfig, HintType = 1, Title = 2, Text = 3, Delay = 4, Timeout = 5, StyleID = 6,
    AnalyticsScreenName = 7, AnalyticsEntityName = 8, IconStyleID = 9, CTADeeplinkPath = 10,
    CTADeeplinkParams = 11, CTAButtonLabel = 12, ForceClick = 13, ShowArrow = 14);
static const ComponentKind<DynamicHintConfig> hintKind{DynamicComponentType::HINT_CONFIG};
static const ComponentKind<DynamicHintConfig> ctaHintKind{DynamicComponentType::HINT_CONFIG_CTA};

namespace {

constexpr std::string_view AssetContextName = "HintService";

constexpr std::string_view TriggersShownOverPopups[] = {
    "HINT_PLAY_RARADID",
    "HINT_PLAY_DROP",
    "HINT_UPLOAD_PICTURE_PROFILE",
    "HINT_DAILY_PUZZLE_HINT",
    "HINT_COLLECTIONS_ENOUGH_THEMED_COINS_GACHA",
    "HINT_COLLECTIONS_ENOUGH_MASTER_COINS_GACHA",
};

auto SameRuleAs(const Ref<DynamicHintConfig>& hint) {
    return [id = hint->FeatureId](const Ref<DynamicHintConfig>& other) { return other->FeatureId == id; };
}

void SortByPriority(std::vector<Ref<DynamicHintConfig>>& hints) {
    // The sort is stable, so hints of equal priority keep the order in which they came.
    std::ranges::stable_sort(hints, std::greater(), [](auto& hint) { return hint->Priority; });
}

// Returns null for other component types, for empty data and for data that can't be read. An
// unreadable hint is logged and skipped, so it doesn't keep the others from loading.
Ref<DynamicHintConfig> ReadHint(const DynamicContentRule& rule, const ServerDynamicComponentDTO& component) {
    bool isCta = component.Type == ctaHintKind.Type;
    if ((!isCta && component.Type != hintKind.Type) || component.Data.Empty()) {
        return nullptr;
    }
    try {
        auto hint = FromJson<DynamicHintConfig>(component.Data.Str());
        hint->IsCta = isCta;
        hint->FeatureId = rule.Id();
        hint->Priority = rule.Priority();
        hint->Triggers = rule.Dto->GameTriggers;
        return hint;
    } catch (const Exception& unreadable) {
        Log::Warn(unreadable, {{"feature_id", rule.Id()}});
        return nullptr;
    }
}

}

// ---- Start and end ----

void HintService::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& event) {
        if (event.State == StartupState::COMPLETE) OnStartupComplete();
    });
    // Entering the command again starts with an empty set, so each hint can come once more.
    _connections += GameConsole::AddCallback(
        "hint-debug-all", [this] { _hintsShownForDebug.emplace(); }, "Lets every hint come once");
    _connections += GameConsole::AddCallback(
        "hint-debug-stop", [this] { _hintsShownForDebug.reset(); }, "Hints follow their rules again");
    OnInitCallback();
}

void HintService::OnStartupComplete() {
    RefreshHints();
    // A repeated startup keeps the existing view. HintsReady stays false until the asynchronous
    // load has delivered one.
    if (_hintVM) return;
    _connections += Service<IAssetService>()->CreateGameObjectAsync(
        {"HintVM", "hints.ab"}, [this](Node* view) { _hintVM = view ? view->Get<HintVM>() : nullptr; },
        Main::Instance()->ftueCanvas.Get(), AssetContextName);
}

void HintService::TeardownStart() {
    Stop(true);
    _configs.clear();
    // The member is emptied first, so HintsReady is already false while the view is being
    // destroyed.
    if (auto view = std::exchange(_hintVM, nullptr)) view->node->Destroy();
    Service<IAssetService>()->UnloadAssetBundleCacheContext(AssetContextName);
}

void HintService::RefreshHints() {
    _configs.clear();
    for (auto& rule : Service<IDynamicContentRuleService>()->GetAllByType(DynamicContainerType::DATA, true)) {
        for (auto& component : rule->Dto->ServerComponents) {
            auto hint = ReadHint(*rule, *component);
            if (!hint) continue;
            // A rule keeps one hint. If it contains two readable ones, the second replaces the
            // first.
            std::erase_if(_configs, SameRuleAs(hint));
            _configs.push_back(hint);
        }
    }
    SortByPriority(_configs);
}

// ---- Choosing ----

bool HintService::DependsOn(const Text& trigger) const {
    return trigger.View().starts_with("HINT_");
}
bool HintService::CanShowOverPopups(const Text& trigger) const {
    return std::ranges::count(TriggersShownOverPopups, std::string_view(trigger)) > 0;
}

HintService::Hints HintService::GetActiveHints(const Text& trigger, bool ignoreRules) const {
    Hints active;
    if (!HintsReady() || !DependsOn(trigger)) return active;
    Service<IDynamicContentRuleService> rules;
    std::ranges::copy_if(_configs, std::back_inserter(active), [&](auto& hint) {
        if (std::ranges::count(hint->Triggers, trigger) == 0) return false;
        // While debugging, this replaces the rule's conditions, whatever ignoreRules says. The
        // trigger must still match.
        if (_hintsShownForDebug) return !_hintsShownForDebug->contains(hint->FeatureId);
        return ignoreRules || rules->CheckRuleActive(hint->FeatureId);
    });
    return active;
}

void HintService::QueueHint(const Text& trigger, bool remove) {
    if (remove) {
        // Drops each queued hint that lists the trigger, even if it was queued for another one.
        std::erase_if(
            _queuedHints, [&](auto& hint) { return std::ranges::count(hint->Triggers, trigger) > 0; });
        return;
    }
    for (auto& hint : GetActiveHints(trigger, false)) {
        // Two elements can ask for the same rule, which is then queued once.
        if (std::ranges::none_of(_queuedHints, SameRuleAs(hint))) _queuedHints.push_back(hint);
    }
    SortByPriority(_queuedHints);
}

bool HintService::CheckHint(const Text& trigger, bool ignoreRules) {
    if (_isRunning || _queuedHints.empty()) return false;
    // With priorities 9 and 5 in the queue, a check for a trigger that only the second hint lists
    // returns false. The active hints are determined anew, because a rule may have changed since
    // its hint was queued.
    if (std::ranges::none_of(GetActiveHints(trigger, ignoreRules), SameRuleAs(_queuedHints.front()))) {
        return false;
    }
    _chosenHint = _queuedHints.front();
    // The hint counts as shown from here on, even if DisplayHint doesn't follow.
    if (_hintsShownForDebug) _hintsShownForDebug->insert(_chosenHint->FeatureId);
    return true;
}

// ---- Showing ----

void HintService::DisplayHint(HintRequest request) {
    if (!HintsReady() || _isRunning) return;
    if (!request.Config) request.Config = _chosenHint;
    if (!request.Config || !request.Focus) {
        return Kindrel::Log::Error("DisplayHint NRE",
            {{"Trigger", request.Trigger}, {"HintIsNull", !request.Config}, {"FocusIsNull", !request.Focus}});
    }
    // Set before the view starts its delay, so a hint that is still waiting to appear already
    // blocks the others.
    _isRunning = true;
    _queuedHints.clear();
    _hintVM->ShowHint(std::move(request));
}

bool HintService::Stop(bool force) {
    if (_hintVM) {
        // Without force, the view can refuse, and the hint then goes on running with its state
        // untouched. The result is also false if there is a view but no running hint.
        const bool isHidden = _isRunning && _hintVM->Hide(force);
        if (!isHidden) return false;
    }
    _isRunning = false;
    _chosenHint = nullptr;
    _queuedHints.clear();
    return true;
}

}
