/*
 * Runs the adventures' lobby around a shown level that can lag behind the real one. A change of
 * the climb model rebuilds the stages, places the shown level and starts the counting once the
 * popup's intro is complete. The counting raises the level step by step, claims a passed stage's
 * rewards, and ends in a finished run, an ended event or a marker that is ready. The play button
 * leads through the level intro to a begun game or a new one. Flags such as _isClaiming and
 * _isAwaitingLevel tell server callbacks whether their result is still wanted.
 */
#include "modes/adventures/lobby_controller.h"

#include "app/lobby/api/join_game_service.h"
#include "base/awaited.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/api/board_events.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "modes/adventures/language_popup.h"
#include "modes/adventures/popups.h"
#include "modes/api/lobby_event.h"
#include "modes/api/mode_popups.h"
#include "modes/api/records/settings.h"
#include "modes/api/triggers.h"
#include "platform/games/api/game_data_service.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "sdk/core/native_info.h"

namespace Lexaro {

using enum AdventuresLobbyState;
using Popups = Service<IPopupsService>;

static constexpr const char* ADVENTURES_FIRST_TIME = "ADVENTURES_FIRST_TIME";
// Half a step passes before a level goes up and a whole one after it, so a level takes 0.3 + 0.6 =
// 0.9 seconds, without the time for claiming.
static constexpr double CountingStepSeconds = 0.6, RetrySeconds = 3.5;

void LaunchAdventuresFtue(FtueSequences sequence) {
    Service<ITriggerService>()->CheckTrigger(sequence, /*callback=*/nullptr, /*allowDynamic=*/false);
}

void CurrencyHeaderHold::SetHeld(bool isHeld) {
    const bool wasHeld = std::exchange(_isHeld, isHeld);
    if (wasHeld == isHeld) return;
    if (auto rewards = CommonServiceFactory::GetServiceIfExists<IRewardService>()) {
        if (isHeld) {
            rewards->EnableHeader("Popups");
        } else {
            rewards->DisableHeader();
        }
    }
}

// ---- Stages ----

std::vector<Ref<AdventuresStageModel>> AdventuresStageModel::StagesOf(
    const AdventuresTreeClimbModel& adventure) {
    std::vector<Ref<AdventuresStageModel>> stages;
    // The steps must be in ascending order of Level, since a stage begins after the step before
    // it, claimed or not. With steps at 5, 10 and 15, the first one claimed and a current level of
    // 7, the only stage covers levels 6 to 10. With the first one unclaimed, there are two stages,
    // 1 to 5 and 6 to 10.
    for (int levelsBefore = 0; auto& step : adventure.Rewards) {
        if (!step->Claimed) {
            auto& stage = *stages.emplace_back(Make<AdventuresStageModel>());
            stage.Step = step;
            stage.StageCount = int(adventure.Rewards.size());
            stage.IsShown = stages.size() == 1;
            auto& progress = *stage.ProgressModel;
            progress.ProgressAcknowledged = levelsBefore;
            progress.Progress = levelsBefore;
            progress.InitialProgress = levelsBefore;
            progress.ProgressGoal = step->Level;
            if (step->Level >= adventure.CurrentLevel()) break;
        }
        levelsBefore = step->Level;
    }
    return stages;
}

// The level is the one to be played, so the progress is one less. In a stage of levels 6 to 10,
// level 11 gives progress 10, which fills the stage.
void AdventuresStageModel::UpdateLevel(int level) {
    ProgressModel->Progress = ProgressModel->ProgressAcknowledged = level - 1;
    RaiseChange();
}

// Neighbouring stages overlap by one level here, and the earlier one wins. With stages 1 to 5 and
// 6 to 10, level 6 finds the first, which has just been completed, so that CountUpLevels can claim
// its rewards.
Ref<AdventuresStageModel> AdventuresLobbyController::GetStage(int level) const {
    auto found =
        std::ranges::find_if(Model->Stages, [&](auto& stage) { return stage->ShouldBeUpdated(level); });
    return found == Model->Stages.end() ? nullptr : *found;
}

// Here the stages don't overlap: level 6 belongs to the stage 6 to 10, unlike in GetStage.
Ref<ProgressModel> AdventuresLobbyController::CurrentStageProgress() const {
    auto found = std::ranges::find_if(Model->Stages,
        [&](const Ref<AdventuresStageModel>& stage) { return stage->IsCurrentStateLevel(Model->Level); });
    return found == Model->Stages.end() ? nullptr : (*found)->ProgressModel;
}

// ---- Updates of the adventure ----

AdventuresLobbyController::AdventuresLobbyController(
    AdventuresTreeclimbController& climb, Ref<AdventuresPlayController> play)
    : Climb(climb), Play(std::move(play)) {
    _connections += climb.Model->OnChange([this] { OnTreeClimbModelChange(); });
    _connections += climb.ArtLoaded.Connect([this] { Model->RaiseChange(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroLanguageEvent>(
        [this](auto&) { Model->RaiseChange(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>([this](auto& event) {
        _isBoardGone = event.IsUnloading() || event.State == BoardManagerStates::UNLOADING_FINISHED;
    });
}

void AdventuresLobbyController::Reset() {
    _countingRoutine.Stop();
    _creationRoutine.Stop();
    Play->ClearProducts();
    _openPopup = nullptr;
    _header = {};
    _isShown = _isClaiming = _hasAdventureChanged = _isAwaitingLevel = false;
    // No level is greater than Unplaced, so the next change of a loaded adventure starts from the
    // current level instead of one below it.
    Model->Level = AdventuresLobbyModel::Unplaced;
    Model->Stages.clear();
    Model->LobbyState = NO_TREECLIMB;
}

static AdventuresLobbyState LobbyStateOf(const AdventuresTreeClimbModel& adventure) {
    // An expired adventure is still shown, because levels that were won in time are still counted up.
    if (adventure.IsActive() || adventure.IsExpired()) return TREECLIMB_ACTIVE;
    if (adventure.IsUpcoming()) return TREECLIMB_INCOMING;
    return adventure.IsLoaded ? INVALID : NO_TREECLIMB;
}

// If the player has won a level meanwhile, the lobby first shows the level before. If the rewards of a stage
// are still to be claimed, it shows the last level of this stage. The counting goes on from there.
void AdventuresLobbyController::OnTreeClimbModelChange() {
    auto& adventure = *Climb.Model;
    // A rebuild now would stop the claim midway and replace the stage it works on. The change is
    // only noted, and CountUpLevels syncs once the claim is over.
    _hasAdventureChanged = _isClaiming;
    if (_hasAdventureChanged) return;
    StopCounting();
    Model->Stages = AdventuresStageModel::StagesOf(adventure);
    const int nextLevel = adventure.CurrentLevel();
    // A player who has gone from level 4 to 7 is placed at 6, so only the last win is counted up.
    // If the rewards of a stage that ends at level 5 are unclaimed, the minimum below lowers this
    // to 5, and both 6 and 7 are counted up.
    if (adventure.IsLoaded) Model->Level = Model->Level < nextLevel ? nextLevel - 1 : nextLevel;
    if (adventure.IsLoaded && !Model->Stages.empty()) {
        Model->Level = std::min(Model->Level, Model->Stages.front()->StageLastLevel());
    }
    Model->LobbyState = LobbyStateOf(adventure);
    UpdateLevel();
    if (_openPopup) UpdatePlayButtons();
    Model->RaiseChange();
    UpdateHeader();
    CheckLevel();
}

void AdventuresLobbyController::UpdateLevel() {
    auto& marker = *Model->LevelDisplay;
    marker.Level = std::min(Model->Level, Climb.Model->LevelCount);
    // The model has only the difficulty of the current level, so levels that are still being
    // counted up show as NORMAL.
    marker.DifficultyLevel =
        Model->Level == Climb.Model->CurrentLevel() ? Climb.Model->Difficulty : AdventuresDifficulty::NORMAL;
    marker.Ready = false;
    marker.RaiseChange();
    if (auto stage = GetStage(Model->Level)) stage->UpdateLevel(Model->Level);
}

void AdventuresLobbyController::UpdatePlayButtons() {
    Play->Init({this, &AdventuresLobbyController::OnPlayButtonClicked}, !PendingGameId().Empty());
}

void AdventuresLobbyController::UpdateHeader() {
    _header.SetHeld(
        _openPopup && Model->LobbyState != NO_TREECLIMB && Model->LobbyState != TREECLIMB_INCOMING);
}

// ---- The popup ----

void AdventuresLobbyController::LobbyOpened(PopupContent& popup) {
    // Must be set before UpdateHeader, which holds the header only while a popup is open.
    // CloseLobby clears this plain pointer, so the popup has to call it before it goes away.
    _openPopup = &popup;
    UpdatePlayButtons();
    Service<IRewardService>()->ToggleClickable(true);
    UpdateHeader();
    if (!Climb.Model->IsLoaded) Climb.Sync();
    AnalyticsModule().Publish(UIAnalyticsModel{.ScreenId = "LOBBY_ADVENTURES",
        .ScreenName = "LOBBY_ADVENTURES",
        .ScreenType = UIScreenType::Screen,
        .ScreenCategory = "adventures",
        .InteractionType = UIInteractionType::Load,
        .InteractionObject = "screen",
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = "adventures",
        .FlowOrder = 2});
}

void AdventuresLobbyController::OnIntroComplete() {
    _isShown = true;
    CheckLevel();
}

void AdventuresLobbyController::CloseLobby() {
    // Read before StopCounting clears the flag. A claim that was cut short may still be granted,
    // so a sync has to show what has become of it.
    const bool wasClaiming = _isClaiming;
    _openPopup = nullptr;
    _isShown = false;
    StopCounting();
    UpdateHeader();
    if (wasClaiming || Model->LobbyState == RUN_COMPLETE) Climb.Sync();
    _leavingRoutine.Stop();
    _leavingRoutine = _routines.Start(LeaveEmptyBoard());
}

// After a level, the lobby opens over a board that has been unloaded. The player mustn't return to this empty
// board when the lobby has gone.
Routine AdventuresLobbyController::LeaveEmptyBoard() {
    co_await PopupsGone();
    Service<INavigationService> navigation;
    // Checked only after the popups have gone, because a new level may have been loaded or another
    // screen opened meanwhile.
    if (_isBoardGone && navigation->Current()->View == NavigationViews::GAME_ARENA_ADVENTURES) {
        navigation->BackNavigate();
    }
}

bool AdventuresLobbyController::OpenEventOverPopup() {
    if (!Climb.Model->IsExpired()) return false;
    auto progress =
        Make<ProgressModel>(Climb.Model->Position, Climb.Model->LevelCount, Climb.Model->Position);
    // The popup's config takes the run and the position before LoadNext can replace them. The
    // result true ends CountUpLevels.
    Popups()->OpenPopup(Make<AdventuresEventOverStatsPopup::Config>(Climb.Model->CurrentRun, progress));
    Climb.LoadNext();
    return true;
}

// ---- Counting up the levels that were won ----

// Levels that were won in time are counted up and paid even after the adventure has ended.
void AdventuresLobbyController::CheckLevel() {
    if (_isShown && !_countingRoutine.IsRunning() && (Climb.Model->IsActive() || Climb.Model->IsExpired())) {
        _countingRoutine = _routines.Start(CountUpLevels());
    }
}

void AdventuresLobbyController::StopCounting() {
    _countingRoutine.Stop();
    // A claim pauses the popups, and a stopped routine can't unpause them any more. The flag makes
    // sure that Unpause is called here only if a claim was under way.
    if (std::exchange(_isClaiming, false)) Popups()->Unpause();
}

Routine AdventuresLobbyController::CountUpLevels() {
    // The welcome is tied to an active adventure, so a player whose first visit finds an expired
    // one still gets it later.
    const bool isFirstVisit =
        !PlayerPrefsProxy::HasKey(PlayerKey(ADVENTURES_FIRST_TIME)) && Climb.Model->IsActive();
    if (isFirstVisit) co_await ShowWelcome();
    for (;;) {
        if (!IsInFront()) co_await Until([this] { return IsInFront(); });
        // The stages are out of date if the adventure changed during a claim. The routine ends
        // here and syncs, rather than count on with them.
        if (_hasAdventureChanged) co_return Climb.Sync();
        if (Model->Level >= Climb.Model->CurrentLevel()) break;
        co_await Seconds(CountingStepSeconds / 2);
        ++Model->Level;
        UpdateLevel();
        Model->LevelDisplay->LevelUpdate.Raise();
        co_await Seconds(CountingStepSeconds);
        // The shown level is now one past the end of a completed stage: at 6, GetStage finds the
        // stage 1 to 5, whose CurrentLevel of 6 is above its last level.
        if (auto stage = GetStage(Model->Level); stage && stage->HasUnclaimedRewards()) {
            co_await ClaimRewards(stage);
        }
    }
    if (OpenEventOverPopup()) co_return;
    if (Climb.Model->IsComplete()) co_return co_await CompleteRun();

    Model->LevelDisplay->Ready = true;
    Model->LevelDisplay->RaiseChange();
    Awaited<LevelUpResult> levelUp;
    Service<ILevelUpService>()->ShowLevelup(levelUp.Callback());
    co_await levelUp;
    if (!IsInFront()) co_await Until([this] { return IsInFront(); });
    if (Climb.Model->CurrentRun > 1) LaunchAdventuresFtue(FtueSequences::ADVENTURES_NEW_RUN);
    if (Model->Level == 1) LaunchLobbyFtue();
    Service<ITriggerService>()->CheckTrigger(Triggers::EnterAdventuresLobby);
}

Routine AdventuresLobbyController::ShowWelcome() {
    if (!IsInFront()) co_await Until([this] { return IsInFront(); });
    // Saved before the popup opens, so the welcome isn't repeated if the app is closed while it is
    // shown.
    PlayerPrefsProxy::PutBool(PlayerKey(ADVENTURES_FIRST_TIME), true);
    PlayerPrefsProxy::Save();
    Popups()->OpenPopup(AdventuresNotice::Welcome());
    co_await NextFrame();
}

void AdventuresLobbyController::LaunchLobbyFtue() {
    if (AdventuresLanguagePopup::IsDue(Climb.Model->TreeId)) {
        return LaunchAdventuresFtue(FtueSequences::ADVENTURES_LOBBY_LANGUAGES);
    }
    const bool isForced = !Settings::AdventuresLobbyTutorial();
    LaunchAdventuresFtue(
        isForced ? FtueSequences::ADVENTURES_LOBBY_PLAY_PRESSED : FtueSequences::ADVENTURES_LOBBY_PLAY);
    // The trigger service may have declined the sequence, and the next game's creation is marked
    // only if a tutorial runs. JoinGame sets the mark back once a game is joined.
    if (!Service<ITriggerService>()->FtueRunning()) return;
    _creationFunnel = isForced ? "CreateGameFTUE_FtueForcedGameplay" : "CreateGameFTUE_FtueNotForcedGameplay";
}

// If the server doesn't grant the rewards, they can still be claimed at the next visit.
Routine AdventuresLobbyController::ClaimRewards(Ref<AdventuresStageModel> stage) {
    if (!IsInFront()) co_await Until([this] { return IsInFront(); });
    // Set together with the pause, with no wait between them, so that StopCounting can undo both.
    _isClaiming = true;
    Popups()->Pause();
    Awaited<RewardsController::Rewards> awaitedRewards;
    Climb.ClaimRewards(*stage->Step,
        [self = Weak(this), onClaimed = awaitedRewards.Callback()](RewardsController::Rewards rewards) {
            // If the player has left the lobby, the rewards aren't shown, but the player still gets them.
            if (self && self->_isClaiming) onClaimed(std::move(rewards));
        });
    const auto grantedRewards = co_await awaitedRewards;
    if (!grantedRewards.empty()) {
        // Marks the step locally, so HasUnclaimedRewards is false at once and the stage isn't
        // claimed a second time.
        stage->Step->SetClaimed();
        PendingEventRewardsChangedEvent::Raise();
        LobbyEventChangedEvent::Raise(LobbyEventId::Adventures);
        Awaited<void> rewardsShown;
        ShowRewards(grantedRewards, rewardsShown.Callback());
        co_await rewardsShown;
    }
    Popups()->Unpause();
    _isClaiming = false;
    if (stage->Step->IsLastOne) co_return;
    if (!grantedRewards.empty()) Popups()->OpenPopup(AdventuresNotice::StageComplete());
    stage->SetShown(false);
    // The finished stage still matches the shown level in GetStage, but not the level after it: at
    // level 6, asking for 7 leads to the stage that begins at 6.
    if (auto nextStage = GetStage(Model->Level + 1)) nextStage->SetShown(true);
}

void AdventuresLobbyController::ShowRewards(RewardsController::Rewards rewards, Answer<> callback) {
    auto stage = GetStage(Model->Level);
    _rewards.ShowRewards(std::move(rewards), stage ? stage->Step->Rewards : RewardsController::Rewards(),
        "Adventures", std::move(callback));
}

Routine AdventuresLobbyController::CompleteRun() {
    Awaited<bool> completion;
    Climb.CompleteRun(completion.Callback());
    if (co_await completion) {
        Model->LobbyState = RUN_COMPLETE;  // until the player starts the next run
        co_return Model->RaiseChange();
    }
    // After a failure the run is still complete. If the sync changes the climb model, the counting
    // starts again and gets back to this attempt.
    co_await Seconds(RetrySeconds);
    Climb.Sync();
}

// ---- Buttons ----

// Does nothing while a tutorial or a hint is shown.
static void OpenUnlessTutorialRuns(Ref<PopupConfig> popup) {
    Service<ITriggerService> triggers;
    if (!triggers->FtueRunning() && !triggers->HintRunning()) Popups()->OpenPopup(std::move(popup));
}

void AdventuresLobbyController::OpenInfoPopup() {
    OpenUnlessTutorialRuns(AdventuresNotice::HowToPlay());
}
void AdventuresLobbyController::OpenRewardsPopup() {
    OpenUnlessTutorialRuns(Make<AdventuresRewardsPopup::Config>(Climb.Model->Rewards));
}
void AdventuresLobbyController::OpenLanguagePopup() {
    Popups()->OpenPopup(Make<AdventuresLanguagePopup::Config>(Climb.Model->TreeId, nullptr));
}

void AdventuresLobbyController::OnPlayButtonClicked() {
    if (!Climb.Model->IsActive() || Climb.Model->IsComplete() || _isClaiming) return;
    auto required = ClientVersion::TryCreate(Climb.Model->MinAppVersionRequired.View());
    if (required && *required > ClientVersion(Corvane::NativeInfo::GetAppVersion().View())) {
        return Popups()->OpenPopup(AdventuresRequiresUpgradePopup());
    }
    // The language is asked for only before a new level; a game that has been begun is opened
    // straight away.
    if (!PendingGameId().Empty() || !AdventuresLanguagePopup::IsDue(Climb.Model->TreeId)) return OpenGame();
    Popups()->OpenPopup(Make<AdventuresLanguagePopup::Config>(
        Climb.Model->TreeId, Action<>(this, &AdventuresLobbyController::OpenGame)));
}

// ---- Into a level ----

Text AdventuresLobbyController::PendingGameId() const {
    // Games of another adventure or level are passed over, so an unfinished game of an earlier
    // level doesn't count as begun. The result is empty if no game matches.
    for (auto& game :
        Service<IGameDataService>()->GetGamesForGameMode(GameMode::ADVENTURE, /*onlyActive=*/true)) {
        auto parcel = GetParcel<AdventureDataParcel>(game->Data);
        if (!parcel) {
            Log::Warn("Adventures data parcel is missing");
        } else if (parcel->TreeClimbKey == Climb.Model->TreeId &&
            parcel->Level == Climb.Model->CurrentLevel()) {
            return game->GameId;
        }
    }
    return nullptr;
}

void AdventuresLobbyController::OpenGame() {
    Service<ITriggerService> triggers;
    if (triggers->FtueCheckSequenceRunning(FtueSequences::ADVENTURES_LOBBY_PLAY_PRESSED)) {
        triggers->CheckTrigger(Triggers::ClickAdventuresPlay, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
    StopCounting();
    _header.SetHeld(false);
    _leavingRoutine.Stop();
    // Waits until the popups opened from here have gone. If no new board has come by then, the
    // player is led away from the empty one.
    _leavingRoutine = _routines.Start(LeaveEmptyBoard());
    Popups()->OpenPopup(
        Make<AdventuresLevelIntroPopup::Config>(Climb.Model, Climb.Background(), [self = Weak(this)] {
            if (!self) return;
            Popups()->DestroyAllPopupsButLast();
            Popups()->ForceBlackOutFadeOutImmediately();
            if (auto gameId = self->PendingGameId(); !gameId.Empty()) return self->JoinGame(gameId);
            self->_creationRoutine.Stop();
            self->_creationRoutine = self->_routines.Start(self->CreateGame());
        }));
}

// The server must first know how the last level has ended, or it would count that level as given up. If the
// player is led home before the new level is created, the level waits in the lobby.
Routine AdventuresLobbyController::CreateGame() {
    static constexpr auto areAllMovesSent = [] {
        Service<IGameDataService> games;
        return std::ranges::none_of(games->GetGamesForGameMode(GameMode::ADVENTURE, /*onlyActive=*/false),
            [&](auto& game) { return games->HasPendingAction(game->GameId); });
    };
    // Set before the wait, so that StopAwaitingLevel works in both phases: while moves are being
    // sent, no game is requested at all; after the request, the answer isn't opened.
    _isAwaitingLevel = true;
    if (!areAllMovesSent()) co_await Until(areAllMovesSent);
    if (!_isAwaitingLevel) co_return;
    auto onCreated = [self = Weak(this)](const Ref<GameDetailDto>& game) {
        if (!self) return;
        const bool isAwaited = std::exchange(self->_isAwaitingLevel, false);
        if (!isAwaited) return;
        if (game && !game->Data.empty()) return self->JoinGame(game->GameId);
        Log::Error("[AdventuresLobbyVM] GameCreated response is null or has no data. Couldn't create game");
        // Must come before the popups are destroyed. LeaveEmptyBoard waits for just that and could
        // navigate back a second time.
        self->_leavingRoutine.Stop();
        Popups()->DestroyAllPopups();
        Service<INavigationService>()->BackNavigate();
        self->Climb.Sync();
    };
    Service<IJoinGameService>()->PlayAdventure(Climb.Model->TreeId, nullptr, onCreated, _creationFunnel,
        Service<ILexaroProfileService>()->PrimaryLanguage());
}

void AdventuresLobbyController::JoinGame(const Text& gameId) {
    Service<INavigationService>()->Navigate(
        NavigationViews::GAME_ARENA_ADVENTURES, gameId, [self = Weak(this)](bool joined) {
            if (!self) return;
            if (joined) {
                self->_creationFunnel = " ";
            } else {
                // With the popups gone, LeaveEmptyBoard goes on and takes the player off an empty
                // board. The mark in _creationFunnel is kept for the next attempt.
                Popups()->DestroyAllPopups();
            }
        });
}

}
