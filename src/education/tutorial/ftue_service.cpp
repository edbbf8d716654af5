/*
 * Chooses, starts, hides and ends tutorials, and records how far the player got. Init loads the
 * configuration and then a model for each enabled entry that isn't complete. TryStartSequence
 * takes the first model that the trigger means and IsEligible accepts, and StartSequence creates
 * the view that plays it. _currentFtue is set before _ftueVM, because the view may arrive later,
 * and StopCurrentSequence clears both. Completion isn't kept in the models: step events go through
 * RecordStep to analytics, and IsComplete reads the summary of what was recorded there.
 */
#include "education/tutorial/ftue_service.h"

#include "app/api/triggers.h"
#include "app/games/api/live_popups.h"
#include "app/lobby/api/home_lobby_service.h"
#include "app/options/api/account_popups.h"
#include "app/popups/api/app_state_popups.h"
#include "base/numbers.h"
#include "base/unicode.h"
#include "education/api/fte_flow_event.h"
#include "education/api/records/settings.h"
#include "education/api/triggers.h"
#include "engine/next_touch.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/main.h"
#include "framework/mvvm/priority_events.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/teardown_service.h"
#include "match/board/api/board_events.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/blitz_clocks.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"
#include "rules/triggers/api/records/rules.h"
#include "sdk/analytics/api/event_data_service.h"

namespace Lexaro {

namespace {

const AssetConfig FTUE_CONFIG{"FtueConfigs", "ftue/data.ab"};
const AssetConfig FTUE_VM_CONFIG{"Ftue_VM", "ftue/visuals.ab"};

// No popup is opened for these triggers.
const Text TutorialTriggers[] = {
    Triggers::EnterAnyNavigation, Triggers::EnterAnyExpando, Triggers::EnterAnyPopup, "NO_TRIGGER_SPECIFIED"};

// Recorded for each step. The last event of a tutorial tells whether the tutorial is complete.
struct FtueTriggerEvent : AnalyticsEvent {
    Text Trigger, Name;
    int Step = 0;
    bool IsComplete = false;

    FtueTriggerEvent(Text trigger, Text name) : Trigger(std::move(trigger)), Name(std::move(name)) {}
    Text GetAnalyticsEventName() const override { return "ftue_trigger_event"; }
    bool TrackMarketing() const override { return true; }
    Value::Map ToEventSpec() const override {
        return {{"trigger", Trigger}, {"name", Name}, {"step", Step}, {"is_complete", IsComplete}};
    }
    // IsComplete builds the summary's name from these same parts, so a completion is found only
    // under the trigger and name with which it was recorded.
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName(), Trigger, Name}; }
    Value GetDefaultValue() const override { return IsComplete; }
};

// Whether the popup is more important than a tutorial, which is hidden meanwhile.
bool HidesTutorials(Popup* popup) {
    auto* content = popup->Content.Get();
    // A popup without content hides nothing.
    if (!content) return false;
    if (dynamic_cast<ErrorMessagePopupContent*>(content)) return true;
    if (dynamic_cast<QuitAppPopupContent*>(content)) return true;
    const auto& config = content->popupConfig;
    return config.Is<AccountConflictConfig>() || config.Is<BanHammerConfig>() ||
        config.Is<LivePVPGenericInfoPopupConfig>() || config->assetName == "LexaroMatchStartPopupContent";
}

}

// The handlers are registered here and not in Init, which begins by clearing the old state and can
// therefore run again without registering them twice.
FtueService::FtueService() {
    _lasting += DomainEvents::RegisterDomainEventHandler<FtueStepEvent>([this](auto& e) { RecordStep(e); });
    _lasting += DomainEvents::RegisterDomainEventHandler<AssetBundlesUnloadedEvent>([this](auto&) {
        StopCurrentSequence();
        ClearPlayerData();
    });
    _lasting += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>(
        [this](auto&) { StopCurrentSequence(); });
    _lasting += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([this](auto& e) {
        // IsRunning must be asked before ExplainsPage, which uses _currentFtue without a check. A
        // tutorial that may lie over popups isn't ended here.
        if (!e.Popups.empty() && IsRunning() && ExplainsPage()) {
            if (_ftueVM && _ftueVM->IsWindowPressed()) {
                // The player has opened the popup by tapping what the tutorial explains.
                CompleteSequence(*CurrentSequence());
            } else {
                // The popup may lead the player away from what the tutorial explains.
                StopCurrentSequence();
            }
        }
        // This comes after the block above, which may have ended the tutorial and cleared _ftueVM.
        // While a tutorial waits for a move, any popup covers it, not only the important ones.
        _isCoveredByPopup = std::ranges::any_of(e.Popups, HidesTutorials) ||
            (!e.Popups.empty() && _ftueVM && _ftueVM->WaitsForMove());
        if (_ftueVM) _ftueVM->ChangeActive(!IsCovered());
    });
    _lasting += DomainEvents::RegisterDomainEventHandler<BoardCoveredEvent>([this](auto& board) {
        _isBoardCovered = board.IsCovered;
        if (_ftueVM) _ftueVM->ChangeActive(!IsCovered());
    });
    _lasting += DomainEvents::RegisterDomainEventHandler<WordPlayedEvent>([this](auto& word) {
        // Only a refused word matters, and only while the tutorial waits for a move.
        if (!_ftueVM || !_ftueVM->WaitsForMove() || word.Status == PlayWordStatus::VALID) return;
        // A second refused word begins the wait anew, so that two routines don't both show and
        // hide the view.
        _hiding.StopAll();
        _hiding.Start(HideUntilTouch());
    });
    _lasting += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& e) {
        // Without a network the tutorial is completed and not merely stopped, so it isn't offered
        // again later.
        if (!e.IsReachable() && IsRunning()) CompleteSequence(*CurrentSequence());
    });
    _lasting += PriorityEvents<BackButtonEvent>::Register([this](auto&) {
        if (_ftueConfig) TryStartSequence(Triggers::ExitAny);
    });
    AddCommands();
}

// ---- Loading ----

void FtueService::Init() {
    // Clears what an earlier run left behind, so that models aren't listed twice or kept for
    // another player.
    StopCurrentSequence();
    ClearPlayerData();
    if (!Settings::TutorialsEnabled()) return;
    _connections += Service<IAssetService>()->LoadAsset<FtueConfiguration>(FTUE_CONFIG, [this](auto& config) {
        _ftueConfig = config;
        if (!_ftueConfig) {
            return Log().WithDimension("ftue_config", FTUE_CONFIG.ToString()).Error("Failed to download");
        }
        for (auto& entry : config->Sequences) {
            // Completed tutorials get no model, which saves loading their scripts. IsEligible
            // relies on this when it checks the required tutorials.
            if (!entry.Disabled && !IsComplete(entry)) {
                // Tutorials made of explanations are added at once, the others when their asset
                // arrives, so the order of _ftueModels can differ from that of the configuration.
                LoadTutorial(entry, [this](auto model) { _ftueModels.push_back(model); });
            }
        }
    });
}

// Explanations win over Config. The callback runs at most once, and not at all if the entry has
// neither or its script can't be used.
void FtueService::LoadTutorial(const Entry& entry, Function<void(Ref<FtueModel>)> loaded) {
    if (!entry.Explains.empty()) {
        return loaded(Make<FtueModel>(entry, FtueSequence::FromExplanations(entry.Explains)));
    }
    if (!entry.Config.IsValid()) return;
    // The entry is captured by value, because the caller's reference may be gone when the asset
    // arrives.
    _connections += Service<IAssetService>()->LoadAsset<FtueSequence>(
        entry.Config, [this, entry, loaded = std::move(loaded)](auto& script) {
            // A script without steps is treated like a failed download, since there would be
            // nothing to play.
            if (script && !script->Steps.empty()) {
                loaded(Make<FtueModel>(entry, script));
            } else {
                Log().WithDimension("sequence_config", entry.Config.ToString()).Error("Failed to download");
            }
        });
}

// ---- Starting ----

bool FtueService::DependsOn(const Text& trigger) const {
    return std::ranges::count(TutorialTriggers, trigger) > 0;
}

bool FtueService::CanStartOverPopups(const Text& trigger) const {
    if (IsRunning()) return true;  // the tutorial may be waiting for this trigger
    if (!_ftueConfig) return false;
    // Asks the configuration and not the models, so a trigger counts even if its tutorial is
    // complete or still loading. TryStartSequence makes the real decision.
    return std::ranges::any_of(_ftueConfig->Sequences,
        [&](auto& entry) { return entry.StartTrigger() == trigger && MayCoverPopups(entry); });
}

bool FtueService::MayCoverPopups(const Entry& entry) const {
    return entry.OverPopups || _triggersOverPopups.contains(entry.StartTrigger());
}

// Returns true only if a new tutorial was started. A trigger that merely moves the running
// tutorial on gives false.
bool FtueService::TryStartSequence(const Text& trigger) {
    if (_isPaused || !NetworkHealthHelper::IsInternetReachable()) return false;
    // A trigger can be the name of a tutorial or an ordinary trigger. A name such as "GAME_FIRST"
    // is compared with SequenceType, anything else with EnterTrigger.
    auto type = ParseEnum<FtueSequences>(trigger);
    if (IsRunning()) {
        // The name of a tutorial is a request to start it, so it doesn't release a step of the
        // running one.
        if (_ftueVM && !type) _ftueVM->TryUnblockSequence(trigger);
        return false;
    }
    // No tutorial starts while an opponent is waiting or the player's clock is running.
    Service<ILivePVPService> live;
    const bool isAwaited = live->IsNavigatingToBoard() || live->IsSessionStarting() || live->IsConnected();
    if (isAwaited || Service<IBlitzService>()->IsFastClockRunning()) return false;
    for (auto model : _ftueModels) {
        bool isMeant = type ? model->Entry.SequenceType == *type : model->Entry.EnterTrigger == trigger;
        if (!isMeant || !IsEligible(model->Entry)) continue;
        // Checked only once an eligible tutorial is found. The bot would be missing for the other
        // models too, so the search ends here.
        if (trigger == Triggers::EnterHomeLobby &&
            !Service<IBotService>()->GetSingleBotByIdentity(BotIdentity::ONLINE_NOW, /*returnFirst=*/true)) {
            Log().Warn(
                "Unable to start any ftue relating to enter home lobby as there are not bots for online now");
            return false;
        }
        StartSequence(model);
        return true;
    }
    return false;
}

// Looks only at loaded models and their own conditions. A pause, a missing network or a running
// tutorial can still keep TryStartSequence from starting it.
bool FtueService::IsSequenceAvailable(FtueSequences sequence) const {
    return std::ranges::any_of(_ftueModels,
        [&](auto& model) { return model->Entry.SequenceType == sequence && IsEligible(model->Entry); });
}

bool FtueService::IsDisabled(FtueSequences sequence) const {
    // Until the configuration is there, every tutorial counts as disabled, as does one without an
    // entry below.
    if (!_ftueConfig) return true;
    // The first entry counts, even if a later one for the same tutorial is enabled.
    auto& entries = _ftueConfig->Sequences;
    auto entry = std::ranges::find(entries, sequence, &Entry::SequenceType);
    return entry == entries.end() || entry->Disabled;
}

bool FtueService::IsEligible(const Entry& entry) const {
    auto isStillToPlay = [this](FtueSequences type) {
        // A required tutorial holds this one back only while it has a model that isn't complete. A
        // disabled one has no model and so doesn't block the others for good.
        return std::ranges::any_of(_ftueModels,
            [&](auto& model) { return model->Entry.SequenceType == type && !IsComplete(model->Entry); });
    };
    auto wasPlayed = [this](FtueSequences type) {
        // The configuration is asked here, because a tutorial completed before Init has no model.
        // It is already set, since the entries checked come from models, which are loaded after
        // it.
        auto* other = _ftueConfig->GetSequenceOfType(type);
        return other && IsComplete(*other);
    };
    Service<IHomeLobbyService> lobby;
    if (!entry.IsGameModeCompatible(Service<IStreamlineGameModeService>()->IsGameStreamlineMode())) {
        return false;
    }
    if (lobby->IsEnabled() && lobby->ShouldFilterFtue(EnumName(entry.SequenceType))) return false;
    // Both limits are included: 3 and 5 allow levels 3, 4 and 5, while 3 and 0 allow every level
    // from 3 on.
    if (!entry.CanPlayAt(Service<ILexaroProfileService>()->Self()->Level)) return false;
    if (std::ranges::any_of(entry.CompletedRequiredSequences, isStillToPlay)) return false;
    if (std::ranges::any_of(entry.UncompletedRequiredSequences, wasPlayed)) return false;
    if (Service<ILevelUpService>()->CheckFeatureLocked(entry.UnlockedRequiredFeatures)) return false;
    // A model stays in the list after its tutorial was completed, so this must be checked on each
    // start and not only in Init.
    return !IsComplete(entry);
}

void FtueService::StartSequence(Ref<FtueModel> model) {
    LogInfo()
        .WithDimension("sequence_type", model->Entry.SequenceType)
        .WithDimension("trigger", model->Entry.EnterTrigger)
        .Message("StartSequence");
    // The last step of a killed tutorial may still be on the screen.
    if (_currentFtue && _currentFtue->Killed && _currentFtue != model) {
        // A killed tutorial no longer counts as running, so this call only records its completion.
        // The view goes away with StopCurrentSequence below.
        CompleteSequence(_currentFtue->Entry.SequenceType);
    }
    // Must come before the new model is set, because it clears _currentFtue and resets IsStarted,
    // perhaps on this very model.
    StopCurrentSequence();
    _currentFtue = model;
    model->IsStarted = true;
    _viewCreation = Service<IAssetService>()->CreateGameObjectAsync(
        FTUE_VM_CONFIG,
        [this](Node* view) {
            Service<ILoadingScreenService>()->StopLoading(this);
            // Without a view the tutorial ends but isn't recorded as complete, so it can start
            // again.
            if (!view) return StopCurrentSequence();
            _ftueVM = view->Get<FtueVM>();
            _ftueVM->Run(_currentFtue, [this] { StopCurrentSequence(); });
            // Run may already have ended the tutorial through its callback, which clears _ftueVM;
            // hence the second check.
            if (_ftueVM) _ftueVM->ChangeActive(!IsCovered());
        },
        Main::Instance()->ftueCanvas.Get(), FtueVM::Context);
    // The view's callback may have run before CreateGameObjectAsync returned. The loading screen
    // is needed only if the tutorial still runs and its view is still to come.
    if (IsRunning() && !_ftueVM) {
        Service<ILoadingScreenService>()->StartLoading(this, {this, &FtueService::StopCurrentSequence});
    }
}

// Called when a word was refused. The reason appears where the tutorial speaks, so the tutorial is hidden
// until the player touches the screen.
Routine FtueService::HideUntilTouch() {
    // The caller has checked _ftueVM. During the wait the tutorial can end or become covered, so
    // both are looked at again after the touch.
    _ftueVM->ChangeActive(false);
    co_await NextTouch();
    if (_ftueVM) _ftueVM->ChangeActive(!IsCovered());
}

// Whether the tutorial explains the page below all popups, and not a popup.
bool FtueService::ExplainsPage() const {
    return _currentFtue->Script->IsTip && !MayCoverPopups(_currentFtue->Entry);
}

// ---- The current tutorial ----

std::optional<FtueSequences> FtueService::CurrentSequence() const {
    // Empty for a killed tutorial too, although _currentFtue still holds it while its last step is
    // on the screen.
    return IsRunning() ? std::optional(_currentFtue->Entry.SequenceType) : std::nullopt;
}

bool FtueService::IsBackButtonEnabled() const {
    // A hidden tutorial must not block the back key, which the popup or board view above it may
    // need.
    if (!IsRunning() || IsCovered()) return true;
    if (_ftueVM && (_ftueVM->WaitsForMove() || _ftueVM->IgnoresBackKey())) return true;
    // Other tutorials block the key from here on. GAME_FIRST leaves it enabled, also before its
    // view exists, except while it waits for a click.
    return CurrentSequence() == FtueSequences::GAME_FIRST && !(_ftueVM && _ftueVM->WaitsForClick());
}

void FtueService::NextStep() {
    if (_ftueVM) _ftueVM->NextStep();
}

void FtueService::ToggleQuitFtue() {
    // The back key closes this popup again.
    if (_ftueVM) Service<IPopupsService>()->OpenPopup(Make<QuitAppPopupContent::Config>());
}

// Ends the tutorial without recording completion. _currentFtue is emptied first, so a nested call
// from one of the steps below returns at once.
void FtueService::StopCurrentSequence() {
    auto model = std::exchange(_currentFtue, nullptr);
    if (!model) return;
    // The model stays in _ftueModels and can be started again, so it must not keep its old flags.
    model->IsStarted = model->Killed = false;
    // A view that arrived after this point would find no current tutorial to run.
    _viewCreation.End();
    Service<ILoadingScreenService>()->StopLoading(this);
    // The service lets go of the view before it fades, so events during the fade no longer reach
    // it.
    if (auto view = std::exchange(_ftueVM, nullptr)) view->FadeAway();
    Service<IAssetService>()->UnloadAssetBundleCacheContext(FtueVM::Context);
}

// ---- Completed tutorials ----

bool FtueService::IsComplete(const Text& trigger, const Text& sequence) const {
    // The event is made only for its indices and isn't published. That keeps the name the same as
    // the one used for recording.
    auto summary = Service<IEventDataService>()->GetEventSummary(
        IEventDataService::GetEventName(FtueTriggerEvent(trigger, sequence).GetEventIndices()));
    // No summary means that no step was ever recorded, so the tutorial isn't complete.
    return summary && EqualIgnoreCase(summary->LastValue, "true");
}

// Records completion only for a tutorial that has a model and is still open, so a repeated call
// adds no second record. A running tutorial of this type is stopped in either case.
void FtueService::CompleteSequence(FtueSequences sequence) {
    auto isOpen = [&](auto& model) {
        return model->Entry.SequenceType == sequence && !IsComplete(model->Entry);
    };
    if (auto open = std::ranges::find_if(_ftueModels, isOpen); open != _ftueModels.end()) {
        // Step -1 carries no step, so RecordStep publishes the completion but no FteFlowEvent.
        DomainEvents::Raise((*open)->EventAt(/*step=*/-1, /*isComplete=*/true));
    }
    if (CurrentSequence() == sequence) StopCurrentSequence();
}

// Reports a step that needs no script or model. As the event is marked complete, IsComplete then
// finds this pair of trigger and sequence.
void FtueService::CompleteStep(
    FtueSequences sequence, const Text& trigger, int number, const Text& step, int ftueId) {
    FtueStepEvent event;
    event.FtueStep = Make<FtueStep>(FtueStepType::BLOCKING);
    event.FtueStep->StepName = step;
    // Without this RecordStep would leave out the FteFlowEvent, and the step's name and ftueId
    // would be lost.
    event.FtueStep->InstrumentStep = true;
    event.SequenceType = sequence;
    event.SequenceTrigger = trigger;
    event.Step = number;
    event.IsComplete = true;
    event.FteId = ftueId;
    DomainEvents::Raise(event);
}

void FtueService::RecordStep(const FtueStepEvent& event) {
    FtueTriggerEvent record(event.SequenceTrigger, EnumName(event.SequenceType));
    record.Step = event.Step;
    record.IsComplete = event.IsComplete;
    // Published for every step event, since IsComplete depends on it. Only steps with
    // InstrumentStep go on to the second event below.
    Service<IDataEventService>()->Publish(record);
    if (!event.FtueStep || !event.FtueStep->InstrumentStep) return;

    DateTime now = Clock::Instance()->ServerTime();
    // Measures the time since the last instrumented step; the time of steps in between is
    // included. The first report has no predecessor and gives 0, and 7.9 seconds become 7.
    const DateTime last = std::exchange(_lastReportTime, now).value_or(now);
    const auto seconds = int64_t((now - last).TotalSeconds());
    // A numeric Version of the current tutorial goes before the event's own id. Scripts made from
    // explanations have Version "1" and so report 1.
    int id =
        _currentFtue ? ParseNumber<int>(_currentFtue->Script->Version).value_or(event.FteId) : event.FteId;
    Service<IDataEventService>()->Publish(
        FteFlowEvent(id, record.Name, event.Step, event.FtueStep->StepName, seconds, event.IsComplete));
}

void FtueService::AddCommands() {
    // Starts the first entry that is wanted, without asking IsEligible or Disabled, so completed
    // and disabled tutorials can be played again. Without a configuration the loop ends at once
    // and nothing happens.
    auto startFirst = [this](Function<bool(const Entry&, int index)> isWanted) {
        for (int i = 0; _ftueConfig && i < std::ssize(_ftueConfig->Sequences); ++i) {
            auto& entry = _ftueConfig->Sequences[size_t(i)];
            if (isWanted(entry, i)) return LoadTutorial(entry, [this](auto model) { StartSequence(model); });
        }
    };
    // The id is the position in the configuration, counted from 0 and including disabled entries.
    // The command keeps its own copy of startFirst, which is gone when AddCommands returns.
    _lasting += GameConsole::AddCallback(
        "ftue-start", [startFirst](int id) { startFirst([id](auto&, int index) { return index == id; }); },
        "Start a sequence with an id provided");
    _lasting += GameConsole::AddCallback(
        "ftue-start-sequence-by-type",
        [startFirst](const Text& name) {
            // An unknown name gives an empty type, which equals no entry's type, so nothing
            // starts.
            startFirst([type = ParseEnum<FtueSequences>(name, /*ignoreCase=*/true)](
                           auto& entry, int) { return entry.SequenceType == type; });
        },
        "");
    _lasting += GameConsole::AddCallback("ftue-stop-current-sequence", [this] { StopCurrentSequence(); }, "");
    _lasting += GameConsole::AddCallback(
        "ftue-stop",
        [this] {
            // Goes through a copy of the list, because completing a tutorial raises events whose
            // handlers might change _ftueModels.
            for (auto model : std::vector(_ftueModels)) CompleteSequence(model->Entry.SequenceType);
            // Comes last, so that the completions are published before the teardown begins.
            Service<ITeardownService>()->Teardown("FTUE stopped with ftue-stop", /*clearDiskCache=*/false);
        },
        "stops the FTUE");
}

}
