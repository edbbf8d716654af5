/*
 * Runs the daily puzzle on the client: it loads the day's game and the reward calendar, judges
 * words, applies hints, and leads the player through the popups from entry to the end of a visit.
 * Answers arrive through MakeCalendarHandler, which fills CalendarData, and MakeGameHandler, which
 * leads to SetGameData and fills _dayData and _gameProgress. A non-null _dayData means that a day
 * is loaded, and comparing it with a captured copy tells late answers for a dropped day from
 * current ones. Words and hints are applied here first and sent afterwards; a refusal drops the
 * day and fetches it again. When the day's time is up, it is unloaded before the next one is
 * requested.
 */
#include "modes/daily_puzzle/daily_puzzle_service.h"

#include "app/games/api/game_card_service.h"
#include "app/lobby/api/lobby_events.h"
#include "app/popups/api/interruptions.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/time_texts.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/api/match_events.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "modes/api/events_lobby_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/streamline_service.h"
#include "modes/daily_puzzle/play_popup.h"
#include "modes/daily_puzzle/popups.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/network_health_service.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/care/api/local_notifications.h"

namespace Lexaro {

using NetworkHealthHelper::IsInternetReachable;

static constexpr const char* LOCAL_NOTIFICATION_DAILY_PUZZLE_READY = "daily_puzzle_ready";
// Holds the id of the puzzle last opened on this device. OpenDay writes it, and SetGameData
// compares it to decide whether a puzzle is new.
static constexpr const char* CURRENT_PUZZLE_ID_KEY = "DailyPuzzleCurrentId";

// A failed answer may come without an Error object, in which case an empty message is logged.
static void LogFailure(const char* responseName, const Response& answer) {
    Kindrel::Log::Warn(Concat("DailyPuzzleManagerService.", responseName),
        {{"response_error", answer.Error ? answer.Error->Message : ""}});
}

// Gives access to members beyond the interface. It relies on the registered service being this
// class.
Ref<DailyPuzzleService> TheDailyPuzzle() {
    return Service<IDailyPuzzleService>().Get().As<DailyPuzzleService>();
}

// ---- Starting ----

void DailyPuzzleService::Init() {
    // LoadIfOutdated checks the setting but not the level lock, so this handler has to react to
    // the unlocking itself.
    _connections += DomainEvents::RegisterDomainEventHandler<FeatureLockDeltaEvent>([this](auto& delta) {
        if (delta.Feature == FeatureLocks::DAILY_PUZZLE && !delta.IsLocked) LoadIfOutdated();
    });
    // Retries a load that failed while offline. Once the server's calendar has arrived,
    // _isUpToDate turns repeated health events into no-ops.
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& health) {
        if (health.Status == NetworkHealthStatus::CONNECTED_HEALTHY) LoadIfOutdated();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>(
        [this](auto& updated) { OnGamesUpdated(updated.GameIds); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) {
        // Video ads aren't skipped here, because the inventory may change several times during an outage.
        if (_dayData) CalculateHintPrice(/*maySkipVideos=*/false);
    });
    Service<IHomeLobbyService>()->SetPipCounter(TopLevelRoute::DAILY_PUZZLE, {this, Life()});
    Service<IEventsLobbyService>()->RegisterLobbyEventService(*this);
    LoadIfOutdated();
    // The member is emptied before the callback runs, so code that the callback triggers finds it
    // already cleared.
    const auto onInit = std::exchange(OnInitCallback, nullptr);
    onInit();
}

// Can be called at any time: it returns at once after a calendar has come from the server, until
// OnDailyPuzzleExpired clears _isUpToDate. A cached calendar doesn't count as up to date, so after
// an offline start the next call asks the server again.
void DailyPuzzleService::LoadIfOutdated() {
    if (_isUpToDate || !Settings::DailyPuzzleEnabled()) return;
    AddConsoleCommands();
    _dataProvider.GetDefaultLanguage([self = Weak(this)](GameLocale language) {
        if (self) self->_defaultLanguage = language;
    });
    // The cache is read only while no calendar has arrived at all, so that an old copy doesn't
    // replace newer data.
    if (!_isReady) _dataProvider.Calendar.LoadCachedCalendar(MakeCalendarHandler());
    RequestPuzzleData();
}

bool DailyPuzzleService::IsFeatureLocked() const {
    return !Settings::DailyPuzzleEnabled() ||
        Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::DAILY_PUZZLE);
}

// Returns true if the caller must stop. The player has then already seen the error popup, and the
// puzzle has been told to close. `what` completes the log sentence, so "play a word" gives "Can't
// play a word because Daily Puzzle is disabled!".
bool DailyPuzzleService::RefuseIfLocked(std::string_view what) {
    if (!IsFeatureLocked()) return false;
    RaiseUnknownErrorPopup();
    Kindrel::Log::Info(Concat("Can't ", what, " because Daily Puzzle is disabled!"));
    return true;
}

// Works in the background: the game's answer can fill in the day but opens no popup, even if the
// player is waiting. The two answers may arrive in either order, so neither handler relies on the
// other.
void DailyPuzzleService::RequestPuzzleData() {
    _dataProvider.Day.FindGame(MakeGameHandler(/*opens=*/false));
    _dataProvider.Calendar.GetCalendarFromServer(MakeCalendarHandler());
}

DailyPuzzleCalendarProvider::Callback DailyPuzzleService::MakeCalendarHandler() {
    return [self = Weak(this)](
               const DailyPuzzleCalendarDto& calendar, Ref<CalendarUserProfile> state, bool fromCache) {
        if (!self) return;
        self->_isReady = true;
        // A cached answer can't set this flag, and it can't take back what a server answer has
        // set.
        self->_isUpToDate |= !fromCache;
        // The baseline for PopupDismissed, which compares it with the later count to see whether a
        // piece has been earned since.
        self->_initialPieces = state->MonthlyPieces;
        self->CalendarData->Update(calendar, state, fromCache);
        // Comes after Update, because without a loaded game Expires() is derived from the
        // calendar's end. The reminder below depends on the same time.
        self->AwaitExpiry(self->Expires());
        self->SetLocalNotification();
        self->RefreshLobby();
    };
}

// ---- Entering the day's puzzle ----

bool DailyPuzzleService::IsHidden(GameLocale language) {
    return language == GameLocale::Turkish && Settings::WordSearchHideTurkishLanguage();
}

void DailyPuzzleService::SetDefaultLanguage(GameLocale language) {
    if (_defaultLanguage == language) return;
    _defaultLanguage = language;
    _dataProvider.SetDefaultLanguage(language);
}

// Waits for the next frame, because the navigation closes all popups after it has handled a deep link.
void DailyPuzzleService::GoToGame(DailyPuzzleCreationFunnel funnel) {
    _entryTimer = TickerTimeout(0, [this, funnel] { EnterPuzzle(funnel); });
}

// Each check guards the next step: a locked feature ends the attempt, and a missing calendar
// starts a new load and tells the player that there is no connection. Only then does the loading
// screen start and the game get requested.
void DailyPuzzleService::EnterPuzzle(DailyPuzzleCreationFunnel funnel) {
    if (IsFeatureLocked()) {
        return Kindrel::Log::Error("Can't go to DailyPuzzle because the feature is locked or disabled!");
    }
    if (!_isReady) {
        LoadIfOutdated();
        return ShowMascot(GenericPopupType::NoConnection);
    }
    // A second tap while the first entry is still loading is ignored.
    if (Service<ILoadingScreenService>()->IsLoading(this)) return;
    _dataProvider.Calendar.GetCalendarAsync(MakeCalendarHandler());
    // The running loading screen is also the record that the player is waiting. It has to start
    // before the game is requested, because an answer that finds it stopped doesn't open the
    // puzzle. In this way, cancelling the screen cancels the entry.
    Service<ILoadingScreenService>()->StartLoading(this);

    Service<ILexaroProfileService> profile;
    // The question is needed only without a default language and with several game languages. With
    // a single one, the primary language is used.
    if (_defaultLanguage == GameLocale::Unknown && profile->GameLanguages().size() > 1) {
        return AskForLanguage(funnel);
    }
    const GameLocale language =
        _defaultLanguage == GameLocale::Unknown ? profile->PrimaryLanguage() : _defaultLanguage;
    // A hidden language is replaced here. If the default is Turkish and the setting hides it, the
    // game is requested in English_US.
    _dataProvider.Day.GetOrCreateGame(
        IsHidden(language) ? GameLocale::English_US : language, funnel, MakeGameHandler(/*opens=*/true));
}

// Asks the player for a language, unless today's puzzle has already been begun in one.
void DailyPuzzleService::AskForLanguage(DailyPuzzleCreationFunnel funnel) {
    _dataProvider.Day.FindGame([self = Weak(this), funnel](const GameResponse& answer) {
        if (!self) return;
        // A failure and an existing game both take the normal path, which reports the error or
        // opens the game. What remains is a successful answer without a game, the one case in
        // which a language must be chosen.
        if (!answer->IsSuccess || answer->Data) return self->MakeGameHandler(/*opens=*/true)(answer);
        Service<ILoadingScreenService> loading;
        if (!loading->IsLoading(self.Get())) return;  // the player has cancelled the loading screen
        // The screen is stopped while the player chooses and started again after the choice.
        // Without the restart, the handler for the created game would find nobody waiting and open
        // nothing.
        loading->StopLoading(self.Get());
        Service<IPopupsService>()->OpenPopup(
            Make<DailyPuzzleLanguageSelectionPopupContent::Config>([self, funnel](GameLocale language) {
                if (!self) return;
                Service<ILoadingScreenService>()->StartLoading(self.Get());
                self->_dataProvider.Day.CreateGame(language, funnel, self->MakeGameHandler(/*opens=*/true));
            }));
    });
}

// `opens` tells whether the answer may open the puzzle. Whether it is still wanted is decided when
// it arrives, not when it is requested, because a day may have been loaded or the player may have
// cancelled in between.
IGameDataService::GameAnswer DailyPuzzleService::MakeGameHandler(bool opens) {
    return [self = Weak(this), opens](const GameResponse& answer) {
        if (self && self->ShouldUseGame(opens)) self->ProcessGame(*answer, opens);
    };
}

bool DailyPuzzleService::IsPlayerWaiting(bool opens) const {
    return opens && Service<ILoadingScreenService>()->IsLoading(this);
}
// While a day is loaded, another answer only replaces it if the player is waiting to enter the puzzle.
bool DailyPuzzleService::ShouldUseGame(bool opens) const {
    return !_dayData || IsPlayerWaiting(opens);
}
// Returns whether the player was waiting, which must be read before StopLoading changes it. With
// `opens` false it leaves the screen alone, so a background answer doesn't end the loading screen
// of an entry or of a reward claim, which use the same owner.
bool DailyPuzzleService::StopWaiting(bool opens) {
    const bool wasWaiting = IsPlayerWaiting(opens);
    if (wasWaiting) Service<ILoadingScreenService>()->StopLoading(this);
    return wasWaiting;
}

void DailyPuzzleService::ProcessGame(const ResponseOf<GameDetailDto>& answer, bool opens) {
    if (!answer.IsSuccess) {
        LogFailure("OnGameResponse", answer);
        // Background failures are only logged. A popup appears if the player was waiting for this
        // answer.
        if (StopWaiting(opens)) {
            ShowMascot(IsInternetReachable() ? GenericPopupType::Unknown : GenericPopupType::NoConnection);
        }
        return;
    }
    // Success without data means that today's puzzle hasn't been begun, so the lobby shows it as
    // new. No day is loaded in this case.
    if (!answer.Data) {
        StopWaiting(opens);
        IsNewPuzzle = true;
        return RefreshLobby();
    }
    const GameLocale locale = answer.Data->GameLocale().value_or(GameLocale::Unknown);
    // The locale selects the dictionary, so without it the game can't be set up and the present
    // state stays as it is.
    if (locale == GameLocale::Unknown) {
        Kindrel::Log::Error("DailyPuzzleManagerService.OnGameResponse Unknown locale");
        StopWaiting(opens);
        return;
    }
    // Loading the dictionary may take a while, so the handler checks again whether the game is
    // still wanted. The loading screen ends with or without a dictionary. SetGameData must run
    // before OpenDay, which reads _gameProgress.
    Service<IDictionaryService>()->UseManager(locale, /*useCommon=*/false,
        [self = Weak(this), opens, game = answer.Data](Ref<DictionaryManager> dictionary) {
            if (!self || !self->ShouldUseGame(opens)) return;
            const bool wasWaiting = self->StopWaiting(opens);
            if (dictionary) self->SetGameData(game, dictionary);
            if (wasWaiting && dictionary) self->OpenDay();
            if (wasWaiting && !dictionary) self->RaiseUnknownErrorPopup();
        });
}

// Replaces everything that belongs to the loaded day. The language and the progress come first,
// because the tiles are converted with CurrentLanguage and the price is calculated from the
// progress.
void DailyPuzzleService::SetGameData(Ref<GameDetailDto> game, Ref<DictionaryManager> dictionary) {
    CurrentLanguage = dictionary->Locale();
    _gameProgress = std::make_unique<HxGameProgressManager>(game);
    _gameProgress->Init(std::move(dictionary));
    _dayData = GetParcelOrFail<DailyPuzzleDataParcel>(game->Data);
    // Remembers that actions of this game still wait to be sent, so that OnGamesUpdated fetches
    // the calendar once they have been counted.
    _hadPendingActions = Service<IGameDataService>()->HasPendingAction(game->GameId);

    Tiles.clear();
    for (auto& tile : _dayData->TilesCollection->Tiles) {
        auto& model = *Tiles.emplace_back(Make<DailyPuzzleTileModel>());
        // The tile has already been added, so the first one gets index 0 and the seventh gets 6.
        // PositionIndex starts out equal to Index.
        model.Index = int(Tiles.size()) - 1;
        model.PositionIndex = model.Index;
        model.Letter = CharacterMappings::ConvertAllToMultiCharacters(CurrentLanguage, tile->Letter);
        model.UpperCaseLetter = ToDisplayedLetters(CurrentLanguage, tile->Letter);
        model.Score = tile->Score;
    }
    // New means barely begun and not yet opened on this device. Two or more actions, perhaps made
    // on another device, are enough to make it ongoing even if the stored id differs.
    IsNewPuzzle =
        _dayData->Actions.size() <= 1 && game->GameId != PlayerPrefsProxy::GetString(CURRENT_PUZZLE_ID_KEY);
    CalculateHintPrice();
    AwaitExpiry(Expires());
    SetLocalNotification();
    RefreshLobby();
}

// Clears the new mark and stores the game's id, so the same puzzle isn't announced as new when it
// is loaded again. A completed day goes to its closing popups instead of the puzzle.
void DailyPuzzleService::OpenDay() {
    const bool isNew = std::exchange(IsNewPuzzle, false);
    PlayerPrefsProxy::PutString(CURRENT_PUZZLE_ID_KEY, _gameProgress->CurrentGame->GameId);
    if (IsDayCompleted()) return ShowDayCompleted();
    auto openPopup = [self = Weak(this)] {
        if (!self) return;
        // The day has ended while the player was reading the introduction.
        if (!self->_dayData) return self->ShowMascot(GenericPopupType::Expired);
        Service<IPopupsService>()->OpenPopup(Make<DailyPuzzlePopupContent::Config>());
        GameDtoReadyEvent::Raise(GameMode::DAILY_PUZZLE, GameType::LEXARO, false);
    };
    // The introduction gets openPopup as its callback, so both branches reach the puzzle through
    // the same check that the day is still loaded.
    if (isNew) {
        Service<IPopupsService>()->OpenPopup(Make<DailyPuzzleIntroPopup::Config>(openPopup));
    } else {
        openPopup();
    }
}

// The calendar stays loaded. Dropping _dayData also makes ShouldUseGame accept the next background
// answer, and makes SendAction and UseHint ignore answers for the old day.
void DailyPuzzleService::UnloadDay() {
    _gameProgress = nullptr;
    _dayData = nullptr;
    _expiryTimer.Dispose();
    _remindsOfNewDay = false;
}

void DailyPuzzleService::OnGamesUpdated(const std::vector<Text>& gameIds) {
    // _gameProgress is set and dropped together with _dayData, so testing _dayData first makes the
    // access to the game's id valid.
    if (!_dayData || !std::ranges::count(gameIds, _gameProgress->CurrentGame->GameId)) return;
    // The server has now counted the pieces of the actions that were pending.
    if (std::exchange(_hadPendingActions, false)) {
        _dataProvider.Calendar.GetCalendarFromServer(MakeCalendarHandler());
    }
    RefreshLobby();
}

// ---- The day's end ----

DateTime DailyPuzzleService::Expires() const {
    // The game's own end wins over the calendar's. If neither is usable, the result is the default
    // DateTime, which AwaitExpiry takes as a request for no timer.
    if (_dayData && _gameProgress->CurrentGame->Expires) return *_gameProgress->CurrentGame->Expires;
    if (CalendarData->IsExpired()) return {};
    // The puzzle changes every day at the time of day at which the calendar ends.
    const DateTime now = Clock::Instance()->ServerTime();
    const DateTime changeToday = now.Date().Add(CalendarData->EndDate.TimeOfDay());
    // If the calendar ends at 10:00, the result at 09:00 is today at 10:00. From exactly 10:00 on,
    // it is tomorrow at 10:00.
    return now < changeToday ? changeToday : changeToday.AddDays(1);
}

// Looks at the clock every second. A timeout of hours would end at the wrong time if the clock is corrected.
void DailyPuzzleService::AwaitExpiry(DateTime end) {
    static constexpr float CheckIntervalSeconds = 1;
    if (end == DateTime()) return _expiryTimer.Dispose();
    // Each timeout runs once and arms the next. `end` is fixed when the timer is armed, so whoever
    // changes the result of Expires() must call AwaitExpiry again, as the calendar handler and
    // SetGameData do.
    _expiryTimer = TickerTimeout(CheckIntervalSeconds, [this, end] {
        if (IsFutureTime(end)) {
            AwaitExpiry(end);
        } else {
            OnDailyPuzzleExpired();
        }
    });
}

void DailyPuzzleService::OnDailyPuzzleExpired() {
    // Raised while the day is still loaded, so handlers that run now can still read it.
    DailyPuzzleExpiredEvent::Raise();
    UnloadDay();
    // The player may have solved the next puzzle on another device. Only the server's answer tells.
    IsNewPuzzle = false;
    // Without a connection, the next puzzle is requested as soon as there is one.
    _isUpToDate = false;
    // Has to follow UnloadDay: while _dayData is set, ShouldUseGame drops the background answer
    // and the next puzzle wouldn't be loaded.
    RequestPuzzleData();
}

// The timer looks once a second, so a player can act shortly after the end but before the timer
// notices. Actions call this first, and on true they must stop, because the day is gone.
bool DailyPuzzleService::EndExpiredDay() {
    if (!_dayData || IsFutureTime(Expires())) return false;
    OnDailyPuzzleExpired();
    return true;
}

void DailyPuzzleService::SetLocalNotification() {
    Service<ILocalNotificationService> notifications;
    // The old reminder is removed first, so a changed end moves it, and a condition that no longer
    // holds leaves none behind.
    notifications->Clear(LOCAL_NOTIFICATION_DAILY_PUZZLE_READY);
    // There must be a further puzzle to announce and a time still ahead at which to announce it.
    _remindsOfNewDay = _isReady && !IsLastPuzzleInCalendar() && IsFutureTime(Expires());
    if (!_remindsOfNewDay) return;
    const LocalizableString message{"LOCAL_PUSH_DAILY_PUZZLE_READY"_text};
    notifications->Set(LOCAL_NOTIFICATION_DAILY_PUZZLE_READY, Expires(), message.Localize(), "HOME_LOBBY");
    DailyPuzzleLocalNotificationSetEvent::Raise();
}

// ---- In the lobby ----

int DailyPuzzleService::GetDailyPieces() const {
    if (!_dayData) return 0;
    // Reaching a milestone exactly is enough. With milestones at 10, 25 and 40 and a score of 25,
    // two pieces count, and completing the day adds one more.
    const auto reachedMilestones = std::ranges::count_if(
        _dayData->ScoreMilestones, [&](int score) { return score <= Progress().TotalScore; });
    return int(reachedMilestones) + IsDayCompleted();
}

int DailyPuzzleService::GetLobbyPipCount() const {
    // The new puzzle counts as one, so two rewards to claim and a new puzzle give 3.
    return IsReadyAndEnabled() ? GetCalendarRewardsPendingToClaim() + IsNewPuzzle : 0;
}

Ref<EventConfigModel> DailyPuzzleService::GetEventConfigModel() {
    auto config = Make<EventConfigModel>();
    config->ProgressModel = Make<ProgressModel>(GetDailyPieces(), MAX_DAILY_PIECES, GetDailyPieces());
    config->RewardsPendingToCollect = NumberOfPendingRewards();
    // If the day has expired, the next one is already being requested, and no time is shown.
    if (IsFutureTime(Expires())) {
        // The same end has two meanings: the wait for the next puzzle if the day is completed, the
        // time left to play if it isn't.
        auto& timer = IsDayCompleted() ? config->CooldownModel : config->TimerModel;
        timer = Make<TimerModel>(Expires());
    }
    return config;
}

Text DailyPuzzleService::GetDescriptionText() const {
    return "EVENTS_LOBBY_DAILY_PUZZLE_DESCRIPTION"_text.Localize();
}

// Call it after the state has changed, because the pip count is calculated here and sent as a
// value.
void DailyPuzzleService::RefreshLobby() {
    DailyPuzzleDataUpdated::Raise();
    PendingEventRewardsChangedEvent::Raise();
    LobbyEventChangedEvent::Raise(LobbyEventId::DailyPuzzle);
    LobbyFooterCounterChangeEvent::Raise(FooterTab::NOTHING, GetLobbyPipCount());
    Service<IGameCardService>()->Refresh();
}

// ---- Words ----

// Adds what the server must know about each action: whose it is, and when it has happened.
static Ref<ActionBase> StampAction(Ref<ActionBase> action) {
    action->UserId = OwnUserId();
    action->TurnDate = Clock::Instance()->ServerTime();
    return action;
}

static Ref<WordSubmitAction> CreateSubmission(const std::vector<int>& selectedIndices) {
    auto submit = Make<WordSubmitAction>();
    submit->SelectedIndices = selectedIndices;
    return submit;
}

// Judges a selection without playing it, since the action is only simulated. The indices decide
// the outcome, which is read back from the rules module; `word` is merely handed on into the
// result.
WordResult DailyPuzzleService::CheckWord(const std::vector<int>& selectedIndices, const Text& word) {
    if (!_dayData) {
        Kindrel::Log::Error("Game not initialized!");
        return WordResult();
    }
    _gameProgress->ProcessAction(
        StampAction(CreateSubmission(selectedIndices)), GameModuleProcessFlags::Simulate);
    auto& rules = _gameProgress->Module<DailyPuzzleGameModule>();
    return {word, rules.WordScore, rules.SubmissionResult};
}

WordResult DailyPuzzleService::PlayWord(const std::vector<int>& selectedIndices, const Text& word) {
    // A locked feature, an ended day and a completed day all give an empty result, and nothing is
    // sent. The expiry is checked before the completion, so that an ended day is replaced rather
    // than treated as finished.
    if (RefuseIfLocked("play a word") || EndExpiredDay() || IsDayCompleted()) return {};
    const WordResult result = CheckWord(selectedIndices, word);
    if (!result.IsCorrect()) return result;

    // The check above used an action of its own. This one is processed for real and then sent.
    auto submit = StampAction(CreateSubmission(selectedIndices));
    _gameProgress->ProcessAction(submit);
    const int pieces = _gameProgress->Module<DailyPuzzleGameModule>().ObtainedPuzzlePieces;
    // The pieces are credited without waiting for the server. If it refuses the word, SendAction
    // has the calendar fetched again.
    if (pieces > 0 && CalendarData->IsReady()) {
        _dataProvider.Calendar.GrantPieces(CalendarData->State, pieces);
    }
    SendAction(submit, "OnSendWordResponse");
    // Refreshed now, because the player sees the lobby again before the wheel has faded away.
    if (pieces > 0) RefreshLobby();
    return result;
}

// Sets make the comparison independent of order. Other actions, such as a skipped video price, are
// left out and don't count as a difference.
static std::set<Text> WordsAndHintsOf(const DailyPuzzleDataParcel& day) {
    std::set<Text> ids;
    for (auto& action : day.Actions) {
        if (action.Is<WordSubmitAction>() || action.Is<DailyPuzzleHintBoostAction>()) ids.insert(action->Id);
    }
    return ids;
}

// `game` is the day's game as the server has it. If the player has also found words or used hints on another
// device, the wheel is opened again to show them.
void DailyPuzzleService::CatchUpWith(const GameDetailDto& game) {
    // If this device knows words A and B and the server also has C, the sets differ and the day is
    // reloaded.
    const bool isInSync =
        WordsAndHintsOf(*GetParcelOrFail<DailyPuzzleDataParcel>(game.Data)) == WordsAndHintsOf(*_dayData);
    if (isInSync) return;
    // Hints on the other device may have cost gems, on which the price of the next hint depends.
    Service<ILexaroProfileService>()->RefreshInventory();
    // A completed day has no wheel left to show, and EndExpiredDay has already requested the next
    // puzzle.
    if (IsDayCompleted() || EndExpiredDay()) return;
    // The player may have moved on to another popup, which shouldn't be replaced by the puzzle.
    if (Service<IPopupsService>()->CurrentPopupName() != "DailyPuzzlePopupContent") return;
    DailyPuzzleClosedEvent::Raise();
    // Answers that are still to come for the dropped day are ignored.
    UnloadDay();
    // The entry runs in the next frame, after the closing event and the unloading, so it starts
    // without the old day.
    GoToGame(DailyPuzzleCreationFunnel::EventsLobby);
    _dataProvider.Calendar.GetCalendarFromServer(MakeCalendarHandler());
}

// Sends an action that this device has already applied. If the server refuses it, the day, the pieces and the
// inventory may all be wrong here, so they are fetched again.
void DailyPuzzleService::SendAction(const Ref<ActionBase>& applied, const char* responseName) {
    _dataProvider.Day.SendActions(*_gameProgress, applied,
        [self = Weak(this), responseName, day = _dayData](const GameResponse& answer) {
            // Logged before the checks below, so a failure is recorded even if the day or the
            // service is gone by then.
            if (!answer->IsSuccess) LogFailure(responseName, *answer);
            if (!self || self->_dayData != day) return;
            if (answer->IsSuccess) {
                if (answer->Data) self->CatchUpWith(*answer->Data);
                return;
            }
            self->RaiseUnknownErrorPopup();
            // The day is dropped and its cache removed before the request. Otherwise the answer
            // would be ignored because a day is loaded, or could bring back the refused state.
            self->UnloadDay();
            self->_dataProvider.Day.RemoveCache();
            self->RequestPuzzleData();
            Service<ILexaroProfileService>()->RefreshInventory();
        });
}

// ---- Hints ----

void DailyPuzzleService::CalculateHintPrice(bool maySkipVideos) {
    // Every calculation starts again from the price in the rules, so an earlier replacement by a
    // video doesn't linger after the player has received gems.
    _isPriceOverridden = false;
    HintPrice = Progress().Hints.CurrentHintPrice;
    if (!Settings::DailyPuzzleBypassHintPriceAvailable() || IsHintFree() || !HintPrice) return;
    // CanAffordHint reads HintPrice, which therefore holds the regular price at this point. With a
    // price of 50 and an inventory of 30, the hint is offered for one video instead. A new price
    // object is made, so the one in the rules keeps its 50.
    if (!CanAffordHint() &&
        Service<IAdsService>()->IsRewardedVideoEligible(AdsPlacement::DAILY_PUZZLE_HINT_REWARDED)) {
        _isPriceOverridden = true;
        HintPrice = Make<VariablePrice>();
        HintPrice->CommodityKey = "VideoAd";
        HintPrice->Price = 1;
    } else if (maySkipVideos && HintPrice->IsVideoAd() && !IsInternetReachable()) {
        // Videos can't be watched now, so the next price applies. The server gets this action together with
        // the next word or hint.
        auto skip = Make<SkipBoostVariablePriceAction>();
        skip->CommoditiesToSkip = {HintPrice->CommodityKey};
        // Processing the skip moves the rules on to their next price, which is then read again.
        _gameProgress->ProcessAction(StampAction(skip));
        HintPrice = Progress().Hints.CurrentHintPrice;
    }
}

bool DailyPuzzleService::CanAffordHint() const {
    if (IsHintFree()) return true;
    if (!HintPrice) return false;
    // A video costs nothing from the inventory, so it counts as affordable. Whether it can be
    // watched is checked in UseHint.
    if (HintPrice->IsVideoAd()) return true;
    return Service<ILexaroProfileService>()->GetInventory(HintPrice->CommodityKey) >= HintPrice->Price;
}

int DailyPuzzleService::GetGemsUpsellAmount() const {
    if (!_dayData || IsHintFree()) return 0;
    // Reads the price from the rules and not HintPrice, which may have been replaced by a video.
    // In the example of 50 gems, this still gives 50 where HintPrice says one video.
    auto& price = Progress().Hints.CurrentHintPrice;
    return price ? price->Price : 0;
}

void DailyPuzzleService::UseHint(Action<DailyPuzzleHintResult> callback) {
    using enum DailyPuzzleHintResult;
    if (RefuseIfLocked("use the hint")) return;
    if (EndExpiredDay()) return callback(UNDEFINED);
    if (!_dayData) {
        Kindrel::Log::Error("Game not initialized!");
        return callback(UNDEFINED);
    }
    auto hint = Make<DailyPuzzleHintBoostAction>();
    // A free hint takes precedence and is applied without looking at a price.
    hint->IsFreebie = Progress().Hints.HasFreebieHint();
    if (hint->IsFreebie) return callback(ApplyHint(hint));
    if (!HintPrice) return callback(UNDEFINED);

    // The hint keeps the price at which it was offered. HintPrice may be calculated again while a
    // video is running, for instance after a profile event.
    hint->Price = HintPrice;
    auto price = hint->Price;
    hint->IsPriceOverridden = _isPriceOverridden;
    if (price->IsVideoAd()) {
        if (!IsInternetReachable()) return callback(NO_INTERNET_CONNECTION);
        // The hint is applied once the video has been watched. If it wasn't, or if the day has
        // changed meanwhile, the caller gets UNDEFINED and nothing is applied.
        return Service<IAdsService>()->ShowRewardedVideo(AdsPlacement::DAILY_PUZZLE_HINT_REWARDED,
            [self = Weak(this), day = _dayData, hint, callback](bool watched) {
                if (self) callback(watched && self->_dayData == day ? self->ApplyHint(hint) : UNDEFINED);
            });
    }
    // With a price of 50 and an inventory of 30, the upsell is asked for the missing 20. Zero or
    // less means that the player can pay.
    const int missingAmount =
        price->Price - Service<ILexaroProfileService>()->GetInventory(price->CommodityKey);
    if (missingAmount > 0) {
        Kindrel::Log::Warn("Can't afford Daily Puzzle hint booster");
        using NavigationToUpsell::DAILY_PUZZLE;
        Service<ILexaroPurchaseService>()->DisplayUpsell(
            price->CommodityKey, missingAmount, DAILY_PUZZLE, DAILY_PUZZLE);
        return callback(CANNOT_AFFORD);
    }
    // The debit is announced locally without waiting for the server, and only for a hint that was
    // really applied.
    if (ApplyHint(hint) == SUCCESS && price->Price > 0) {
        DomainEvents::Raise(LocalInventoryEvent{.Debits = {{price->CommodityKey, price->Price}}});
    }
    // ApplyHint has calculated it before the event above reduced the inventory.
    CalculateHintPrice(/*maySkipVideos=*/false);
    callback(hint->Result);
}

// Processing writes the outcome into the hint itself. A hint that failed isn't sent, but the price
// is calculated again in either case.
DailyPuzzleHintResult DailyPuzzleService::ApplyHint(const Ref<DailyPuzzleHintBoostAction>& hint) {
    _gameProgress->ProcessAction(StampAction(hint));
    if (hint->Result == DailyPuzzleHintResult::SUCCESS) SendAction(hint, "OnHintUsedResponse");
    CalculateHintPrice();
    return hint->Result;
}

// ---- The calendar ----

int DailyPuzzleService::GetCalendarRewardsPendingToClaim() const {
    return int(std::ranges::count_if(
        CalendarData->Rewards, [&](auto& reward) { return CalendarData->CanClaim(*reward); }));
}

void DailyPuzzleService::OpenCalendarRewardsPopup(Action<> onClose) {
    if (RefuseIfLocked("open the calendar")) return;
    if (!CalendarData->IsReady()) return Kindrel::Log::Warn("Calendar not available");
    CalendarData->SetStale();
    Service<IPopupsService>()->OpenPopup(
        Make<DailyPuzzleCalendarPopupContent::Config>(std::move(onClose)), true);
}

void DailyPuzzleService::ClaimCalendarReward(Ref<DailyPuzzleCalendarRewardModel> reward) {
    // The loading screen also serves as a lock, so a second tap can't send another claim while the
    // first is under way.
    if (RefuseIfLocked("claim the reward") || Service<ILoadingScreenService>()->IsLoading(this)) return;
    if (!IsInternetReachable()) return ShowMascot(GenericPopupType::NoConnection);
    Service<ILoadingScreenService>()->StartLoading(this);
    // The open check is made now, at the time of the claim, and travels with the answer to
    // ShowPrize.
    _dataProvider.Calendar.ClaimCalendarReward(CalendarData->State, reward->Index,
        [self = Weak(this), reward, mayOpen = MakeOpenCheck()](const Ref<Response>& answer) mutable {
            if (self) self->OnRewardClaimed(*answer, reward, std::move(mayOpen));
        });
}

void DailyPuzzleService::OnRewardClaimed(
    const Response& answer, Ref<DailyPuzzleCalendarRewardModel> reward, Function<bool()> mayOpen) {
    Service<ILoadingScreenService>()->StopLoading(this);
    // Tested before the general failure, because here the reward counts as claimed. No prize is
    // shown, and the fresh calendar brings the rest up to date.
    if (LexaroErrors::DailyPuzzle::RewardIsAlreadyClaimed.Is(answer.Error)) {
        // The player has claimed it on another device.
        reward->Claim();
        return _dataProvider.Calendar.GetCalendarFromServer(MakeCalendarHandler());
    }
    if (!answer.IsSuccess) {
        LogFailure("ClaimCalendarReward", answer);
        return ShowMascot(GenericPopupType::Unknown);
    }
    auto& rewards = CalendarData->Rewards;
    reward->Claim();
    // If the calendar has been loaded again meanwhile, it has another model of the same reward.
    if (size_t(reward->Index) < rewards.size()) rewards[size_t(reward->Index)]->Claim();
    DailyPuzzleCalendarRewardClaimedEvent::Raise(reward);
    RefreshLobby();
    _routines.Start(ShowPrize(reward, std::move(mayOpen)));
}

Routine DailyPuzzleService::ShowPrize(Ref<DailyPuzzleCalendarRewardModel> prize, Function<bool()> mayOpen) {
    // Waits until the check allows the prize box to open. The parameters are taken by value, so
    // they stay alive in the coroutine while it waits.
    if (!mayOpen()) co_await Until(std::move(mayOpen));
    // The callback holds the calendar instead of the service, so it needs no check that the
    // service still exists.
    Service<IPrizeBoxService>()->Show(
        PrizeBoxPlace::DAILY_PUZZLE, prize->Rewards, [calendar = CalendarData](auto) {
            if (calendar->AreAllRewardsClaimed()) DailyPuzzleCalendarCompletedEvent::Raise();
        });
}

// ---- The end of a visit ----

void DailyPuzzleService::ShowMascot(GenericPopupType type, Action<> onClose, int chestIndex) {
    auto config = Make<DailyPuzzleGenericMascotPopupContent::Config>(type, Expires(), std::move(onClose));
    config->ChestIndex = chestIndex;
    Service<IPopupsService>()->OpenPopup(config);
}

void DailyPuzzleService::RaiseUnknownErrorPopup() {
    // The puzzle is told to close before the error popup opens.
    DailyPuzzleClosedEvent::Raise();
    ShowMascot(GenericPopupType::Unknown);
}

// Starts the closing sequence. On the first visit after completion it runs from the prompt to the
// chest and the end message, then to the calendar if rewards are waiting, and ends in
// PopupDismissed. If the results have been seen, it goes straight to the calendar or to the end
// message.
void DailyPuzzleService::ShowDayCompleted() {
    if (RefuseIfLocked("open the day completed flow")) return;
    if (!IsDayCompleted()) {
        return Kindrel::Log::Error("Tried to complete the day but there are words remaining");
    }
    auto player = _dayData->Players.at(0);
    if (player->SeenGameResults) {
        if (CalendarData->AreAllRewardsClaimed()) return ShowDayEnded();
        return OpenCalendarRewardsPopup({this, &DailyPuzzleService::PopupDismissed});
    }
    if (!IsInternetReachable()) {
        return ShowMascot(GenericPopupType::NoConnection, {this, &DailyPuzzleService::PopupDismissed});
    }

    // The flag follows the server's answer, so after a failed report the sequence is shown and
    // reported again next time. The popups below don't wait for the answer.
    _dataProvider.Day.DayCompleted(_gameProgress->CurrentGame, [player](const GameResponse& answer) {
        player->SeenGameResults = answer->IsSuccess;
        if (!answer->IsSuccess) LogFailure("OnDayCompletedResponse", *answer);
    });
    RefreshLobby();
    Service<IPopupsService>()->OpenPopup(Make<DailyPuzzlePrompt::Config>(
        "DailyPuzzle_PuzzleComplete_PopupContent", Action<>(this, &DailyPuzzleService::ShowChest)));
}

void DailyPuzzleService::ShowDayEnded() {
    ShowEndMessage(_dayData && IsLastPuzzleInCalendar() ? GenericPopupType::LastDayCompleted
                                                        : GenericPopupType::DayCompleted);
}

void DailyPuzzleService::ShowChest() {
    // In the streamlined game, the inbox collects the chest's reward by itself.
    const bool isCollected =
        !IsDPCAvailable() && Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
    // A negative index means that the day gives no chest.
    if (ExtraDPCIndex() < 0 || isCollected) {
        ShowDayEnded();
    } else {
        ShowEndMessage(
            IsDPCAvailable() ? GenericPopupType::Reward : GenericPopupType::InboxReward, ExtraDPCIndex());
    }
}

void DailyPuzzleService::ShowEndMessage(GenericPopupType type, int chestIndex) {
    ShowMascot(
        type,
        [self = Weak(this)] {
            if (!self) return;
            // Both branches lead to PopupDismissed, either directly or when the calendar is
            // closed.
            if (self->GetCalendarRewardsPendingToClaim() < 1) {
                self->PopupDismissed();
            } else {
                self->OpenCalendarRewardsPopup({self.Get(), &DailyPuzzleService::PopupDismissed});
            }
        },
        chestIndex);
}

DailyPuzzleState DailyPuzzleService::State() const {
    // The new mark comes first, because it can also be set while no day is loaded.
    if (IsNewPuzzle) return DailyPuzzleState::NEW;
    return IsDayCompleted() ? DailyPuzzleState::COMPLETED : DailyPuzzleState::ONGOING;
}

std::optional<DateTime> DailyPuzzleService::CountdownEnd() const {
    // A new puzzle has no countdown, and neither has a completed last one, after which no further
    // puzzle comes.
    const bool hasCountdown = State() == DailyPuzzleState::ONGOING ||
        (State() == DailyPuzzleState::COMPLETED && !IsLastPuzzleInCalendar());
    return _dayData && hasCountdown ? std::optional(Expires()) : std::nullopt;
}

int DailyPuzzleService::ExtraDPCIndex() const {
    // Converts a position counted from 1 into an index: 3 becomes 2, and 0 becomes -1, which
    // stands for no chest.
    return _dayData ? _dayData->RewardedDPCIndex - 1 : -1;
}

bool DailyPuzzleService::IsDPCAvailable() const {
    auto& chests = Service<IDailyPointChestService>()->Model->AvailableChallenges;
    const int index = ExtraDPCIndex();
    if (!IsDayCompleted() || Expires() <= Clock::Instance()->ServerTime()) return false;
    // The index is checked against both bounds before the chest is read, since the list may be
    // shorter than the day's data expects.
    return index >= 0 && index < std::ssize(chests) && !chests[size_t(index)]->Claimed;
}

// Every closing sequence ends here. If the count has risen from 4 to 5 since the baseline and
// there is a connection, an interstitial comes before the end of the visit.
void DailyPuzzleService::PopupDismissed() {
    const bool hasNewPiece = CalendarData->IsReady() && CalendarData->State->MonthlyPieces > _initialPieces;
    if (!hasNewPiece || !IsInternetReachable()) return EndVisit();
    // Raised before the ad is shown, so the same piece doesn't bring a second one.
    _initialPieces = CalendarData->State->MonthlyPieces;
    Service<IAdsService>()->ShowInterstitial(
        AdsPlacement::DAILY_PUZZLE_INTERSTITIAL, [self = Weak(this)](bool) {
            // The ad's result is ignored: the visit ends whether or not it was shown.
            if (self) self->EndVisit();
        });
}

void DailyPuzzleService::EndVisit() {
    CalendarData->SetStale();
    RefreshLobby();
    DailyPuzzleClosedEvent::Raise();
}

}
