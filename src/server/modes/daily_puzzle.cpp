/*
 * Gives each player one puzzle game a day and counts the pieces won in it towards a monthly
 * calendar of rewards. BeginPuzzle stores in the game its date, its calendar key and the chest it
 * can double, so words that arrive after midnight are still credited to the puzzle's own day and
 * month. ApplyPuzzleActions admits, pays for and applies posted actions one by one. It then saves
 * the game first, because the statistics after it count solved puzzles from the database.
 * PostPuzzleRewards later sends what players left unclaimed in other months to their inboxes.
 */
#include "server/modes/daily_puzzle.h"

#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/game_day.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/modes/api/records/puzzle_routes.h"
#include "rules/modes/daily_puzzle.h"
#include "rules/modes/daily_puzzle_maker.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "server/core/content.h"
#include "server/economy/quests.h"
#include "server/economy/trade.h"
#include "server/games/board_games.h"
#include "server/games/mode.h"
#include "server/players/accounts.h"
#include "server/social/inbox.h"
#include "social/api/records/profile.h"

namespace Lexaro::Server {

// Here, a day is named by its date at 0:00, as Today() returns it.

static int DayWithDate(DateTime date) {
    // Integer division drops the time of day, so each moment of a date gives the same number.
    // StartOfDay turns this number into the moment when the day begins for the server.
    return int(date.Ticks() / TimeSpan::PerDay);
}
static int PuzzleNumberOf(DateTime date) {
    // 1 January 2000 is number 0, so 1 February 2000 is number 31.
    return (date - DateTime(2000, 1, 1)).Days();
}
static Text CalendarKey(DateTime date) {
    // The month has no leading zero, as in 2027-3. As text, keys therefore don't sort by date:
    // 2027-10 comes before 2027-3. Stored rows and the ids of inbox entries contain this form.
    return Concat(date.Year(), '-', date.Month());
}

// ---- The calendar ----

static Ref<CalendarUserProfile> LoadCalendar(Call& call, const Text& key) {
    // A month without a row gives a new calendar, which isn't stored until SaveCalendar is called.
    return UnpackStoredOrNew<CalendarUserProfile>(
        call.database.Run("SELECT state FROM calendars WHERE user = ? AND key = ?", {call.userId, key}));
}

// Replaces the whole row. The statement doesn't name the settled column, so a replaced row gets
// that column's default again. This reopens a month that was settled while the clock was ahead: if
// the player wins more pieces in it, PostPuzzleRewards will look at it once more.
static void SaveCalendar(Call& call, const Text& key, const CalendarUserProfile& calendar) {
    call.database.Run("INSERT OR REPLACE INTO calendars (user, key, state) VALUES (?, ?, ?)",
        {call.userId, key, Pack(calendar)});
}

// Stored calendars and inbox ids name a reward by its place in this file. If rewards were
// reordered, a claim of one would count as a claim of another, so new ones belong at the end.
static const Content<DailyPuzzleCalendarDto> puzzleCalendar{"puzzle_calendar.json"};

static Ref<Response> GetCalendar(Call&) {
    static constexpr const char* Seasons[] = {"Winter", "Spring", "Summer", "Autumn"};
    auto answer = Make<CalendarResponse>();
    // The dates of the month are filled into a copy, since the loaded content is shared by all
    // requests.
    answer->Calendar = puzzleCalendar.Copy();
    // On the 10th this goes back 9 days, to the 1st. The end is the 1st of the next month, which
    // is itself no longer part of the schedule.
    const DateTime first = Today().AddDays(1 - Today().Day());
    const DateTime end = first.AddMonths(1);
    answer->Calendar->EndDate = StartOfDay(DayWithDate(end));
    answer->Calendar->EndDateString = end.Format("yyyy-MM-dd");
    for (DateTime date = first; date < end; date = date.AddDays(1)) {
        auto dates = Make<DailyPuzzleStartEndDates>();
        dates->StartDate = StartOfDay(DayWithDate(date));
        dates->EndDate = StartOfDay(DayWithDate(date) + 1);
        // Days are numbered from 0 here, as in the CalendarPuzzleIndex that BeginPuzzle sets.
        answer->Calendar->PuzzleSchedule.Add(date.Day() - 1, dates);
    }
    // The remainder puts December in front of January: 12 becomes 0 and gives Winter, 3 to 5 give
    // Spring, and 11 / 3 = 3 gives Autumn.
    answer->Calendar->BackgroundAssetName = Seasons[Today().Month() % 12 / 3];
    answer->Calendar->BackgroundAssetBundleName = "dlc/calendar/seasons.ab";
    return Response::Success<CalendarResponse>(answer);
}

static Ref<Response> GetCalendarState(Call& call) {
    return Response::Success<CalendarUserProfile>(LoadCalendar(call, CalendarKey(Today())));
}

static Ref<Response> ClaimReward(Call& call) {
    using namespace LexaroErrors::DailyPuzzle;
    const int index = call.Body<DailyPuzzleClaimCalendarRewardRequest>()->Index;
    const auto& rewards = puzzleCalendar->Rewards;
    const Text key = CalendarKey(Today());
    auto refuse = [&](const ErrorRow& error) { return Response::Failure(error(key, index)); };
    auto calendar = LoadCalendar(call, key);
    // A negative index becomes a huge size_t, so this one comparison refuses it too. It must come
    // before the list of rewards is indexed below.
    if (size_t(index) >= rewards.size()) return refuse(RewardNotFound);
    if (std::ranges::count(calendar->ClaimedCalendarRewardIndices, index)) {
        return refuse(RewardIsAlreadyClaimed);
    }
    if (calendar->MonthlyPieces < rewards[size_t(index)]->RequiredPieces) return refuse(RewardCannotBePaid);

    for (auto& line : rewards[size_t(index)]->Commodities) {
        Trade(call).Give(line->CommodityKey, line->Quantity);
    }
    // The stored index makes ClaimReward refuse a second claim, and PostPuzzleRewards skip this
    // reward when the month is over.
    calendar->ClaimedCalendarRewardIndices.push_back(index);
    SaveCalendar(call, key, *calendar);
    return Response::Success();
}

// Posts the unclaimed rewards of past months. Last month's puzzles may still arrive, but earlier months are
// settled, so that they don't get rewards that are added one day. The latest months are kept: if the clock
// was wrong, such a month begins again, and must find its pieces and the rewards that were claimed.
void PostPuzzleRewards(Call& call) {
    static constexpr int MonthsKept = 3;
    const Text currentMonth = CalendarKey(Today());
    const Text lastMonth = CalendarKey(Today().AddMonths(-1));
    // Takes each unsettled month but the current one, even a later month that was begun while the
    // clock was ahead. The current month is left out because its rewards can still be claimed from
    // the calendar.
    for (auto& row :
        call.database.Run("SELECT key, state FROM calendars WHERE user = ? AND key <> ? AND NOT settled",
            {call.userId, currentMonth})) {
        const Text key = row[0].ToText();
        const auto calendar = UnpackStored<CalendarUserProfile>(row[1]);
        if (!calendar) continue;
        auto& claimed = calendar->ClaimedCalendarRewardIndices;
        const size_t claimedBefore = claimed.size();
        for (int index = 0; index < std::ssize(puzzleCalendar->Rewards); ++index) {
            const auto& reward = *puzzleCalendar->Rewards[size_t(index)];
            if (calendar->MonthlyPieces < reward.RequiredPieces || std::ranges::count(claimed, index)) {
                continue;
            }
            // The id names the month and the reward: the first reward of March 2027 is
            // puzzle-2027-3-0.
            auto entry =
                InboxEntry(Concat("puzzle-", key, '-', index), "PUZZLE_INBOX", "DailyPuzzleCalendar");
            entry.Rewards = reward.Commodities;
            PostToInbox(call.database, call.userId, entry);
            // Posting counts as claiming. Otherwise last month, which stays unsettled, would have
            // its rewards posted again by the next call.
            claimed.push_back(index);
        }
        if (claimed.size() > claimedBefore) SaveCalendar(call, key, *calendar);
    }
    // Must come after the loop, which only reads unsettled months, and after its SaveCalendar,
    // which would undo the mark.
    call.database.Run("UPDATE calendars SET settled = 1 WHERE user = ? AND key NOT IN (?, ?) AND NOT settled",
        {call.userId, currentMonth, lastMonth});
    // Sorts by year and then by month as numbers. The cast of 2027-10 stops at the hyphen and
    // gives 2027, and the text from the sixth character on gives 10. The current month is kept
    // even if it isn't among the latest, as after a clock that was ahead.
    call.database.Run(
        "DELETE FROM calendars WHERE user = ?1 AND key <> ?2 "
        "AND key NOT IN (SELECT key FROM calendars WHERE user = ?1 "
        "ORDER BY CAST(key AS INTEGER) DESC, CAST(substr(key, 6) AS INTEGER) DESC LIMIT ?3)",
        {call.userId, currentMonth, MonthsKept});
}

// ---- The player's language ----

static Ref<Response> GetLanguage(Call& call) {
    auto rows = call.database.Run("SELECT language FROM puzzle_languages WHERE user = ?", {call.userId});
    auto answer = Make<GameLocaleResponse>();
    // Without a row, the answer keeps the default language of a new GameLocaleResponse.
    if (!rows.empty()) answer->Language = GameLocale(rows[0][0].To<int>());
    return Response::Success<GameLocaleResponse>(answer);
}

// GameLocale::Unknown removes the player's choice.
static Ref<Response> SetLanguage(Call& call) {
    auto request = call.Body<DailyPuzzleLanguageRequest>();
    if (auto valid = request->IsValid(); !valid.IsValid() && request->Language != GameLocale::Unknown) {
        return Response::Failure(
            Ref<Error>(Errors::General::ParameterValidationFailed)->WithMessage(valid.ErrorsAsString()));
    }
    // For Unknown, the row isn't deleted but holds that value, which GetLanguage then returns.
    call.database.Run("INSERT OR REPLACE INTO puzzle_languages (user, language) VALUES (?, ?)",
        {call.userId, int(request->Language)});
    return Response::Success();
}

// ---- A day's game ----

static Text PuzzleIdOf(int userId, DateTime date) {
    // The language isn't part of the id. So a player who has begun today's puzzle gets the same
    // game again, even when asking in another language.
    return Concat("puzzle-", PuzzleNumberOf(date), '-', userId);
}
static Text PuzzleIdOf(Call& call, DateTime date) {
    return PuzzleIdOf(call.userId, date);
}

// Null if the user has no game with this id.
static Ref<GameDetailDto> FindPuzzle(Database& database, int userId, const Text& id) {
    auto rows = database.Run("SELECT game FROM puzzles WHERE id = ? AND user = ?", {id, userId});
    auto game = rows.empty() ? nullptr : UnpackStored<GameDetailDto>(rows[0][0]);
    // If the computer has travelled west since the puzzle was begun, its day ends later than it was to end.
    if (auto puzzle = game ? GetParcel<DailyPuzzleDataParcel>(game->Data) : nullptr) {
        // PuzzleDate is a date and not a moment, so the end of the day can be worked out anew in
        // the server's present time zone. Taking the later of both ends means that a journey east
        // doesn't shorten the day. The new end is only stored when the game is next saved.
        const DateTime endOfDay = StartOfDay(DayWithDate(puzzle->PuzzleDate) + 1);
        game->Expires = std::max(game->Expires.value_or(endOfDay), endOfDay);
    }
    return game;
}
static Ref<GameDetailDto> FindPuzzle(Call& call, const Text& id) {
    return FindPuzzle(call.database, call.userId, id);
}

static bool IsPuzzleSolved(Database& database, int userId, DateTime day) {
    // A day whose puzzle was never begun counts as unsolved, which is what ends the search in
    // CountPuzzleStreak.
    const auto game = FindPuzzle(database, userId, PuzzleIdOf(userId, day));
    return game && game->IsGameOver();
}

bool HasPuzzleStreak(Database& database, int userId) {
    return IsPuzzleSolved(database, userId, Today()) || IsPuzzleSolved(database, userId, Today().AddDays(-1));
}

// The number of days in a row whose puzzles are solved, in whatever order that happened. If the clock was
// ahead, even tomorrow's puzzle may be solved.
static int CountPuzzleStreak(Call& call) {
    auto isSolved = [&](DateTime day) { return IsPuzzleSolved(call.database, call.userId, day); };
    // The search for the last solved day goes from tomorrow back to yesterday at most. So a puzzle
    // that is still open today doesn't break the streak, but if yesterday's isn't solved either,
    // the result is 0.
    DateTime day = Today().AddDays(1);
    while (day >= Today() && !isSolved(day)) day = day.AddDays(-1);
    int days = 0;
    for (; isSolved(day); day = day.AddDays(-1)) ++days;
    return days;
}

static void SavePuzzle(Call& call, GameDetailDto& game) {
    // FindChangedPuzzle compares this number with the one the client knows, so a change that is
    // saved without raising it would not be reported.
    ++game.Version;
    call.database.Run("INSERT OR REPLACE INTO puzzles (id, user, game) VALUES (?, ?, ?)",
        {game.GameId, call.userId, Pack(game)});
}

// Null if the player hasn't begun it.
static Ref<GameDetailDto> FindTodaysPuzzle(Call& call) {
    return FindPuzzle(call, PuzzleIdOf(call, Today()));
}

static void CheckPuzzle(DailyPuzzleSettings& settings) {
    if (!settings.Rules) throw FormatError("it needs Rules");
}

static const Content<DailyPuzzleSettings> puzzleSettings{"../rules/daily_puzzle.json", CheckPuzzle};

// The id, the end and the calendar place are always today's. Only the content follows
// puzzleNumber, so RestartPuzzle can put another day's puzzle in the place of today's.
static Ref<GameDetailDto> BeginPuzzle(
    Call& call, const LexaroGameCreateRequest& request, int puzzleNumber = PuzzleNumberOf(Today())) {
    const GameLocale locale = IsInUse(request.Locale) ? request.Locale : GameLocale::English_US;
    auto game = NewDailyPuzzleGame(
        PuzzleIdOf(call, Today()), call.userId, *MakeDailyPuzzle(locale, puzzleNumber), *puzzleSettings);
    game->StartContext = request.StartContext;
    game->GameCreateFunnel = request.GameCreationFunnel;
    // No turn has been taken yet, so the start stands in for the last one.
    game->LastTurnDate = game->StartDate;
    game->Expires = StartOfDay(DayNumber() + 1);
    auto puzzle = GetParcel<DailyPuzzleDataParcel>(game->Data);
    puzzle->PuzzleDate = Today();
    // The month is fixed here. Pieces from words that arrive in the next month are added to this
    // calendar.
    puzzle->CalendarKey = CalendarKey(Today());
    puzzle->CalendarPuzzleIndex = Today().Day() - 1;
    // Also fixed at the beginning, so that a puzzle finished late doubles the chest of its own
    // day.
    puzzle->RewardedDPCIndex = PlaceOfDoubledChest(DayNumber());

    // Must come before the game is saved, or the racks would be missing from the stored game.
    DealRacks(game, locale);
    SavePuzzle(call, *game);
    return game;
}

static Ref<Response> GetTodaysPuzzle(Call& call) {
    // The answer is a success without a game if the player hasn't begun today's puzzle.
    return Response::Success<GameDetailDto>(FindTodaysPuzzle(call));
}

static Ref<Response> GetOrBeginTodaysPuzzle(Call& call) {
    auto answer = Make<GetOrCreateGameResponse>();
    answer->Game = FindTodaysPuzzle(call);
    answer->IsNew = !answer->Game;
    if (answer->IsNew) answer->Game = BeginPuzzle(call, *call.Body<LexaroGameCreateRequest>());
    return Response::Success<GetOrCreateGameResponse>(answer);
}

static Ref<Response> CreatePuzzle(Call& call, const LexaroGameCreateRequest& request) {
    auto game = FindTodaysPuzzle(call);
    // Asking twice is harmless: the second request gets the game that the first one began.
    return Response::Success<GameDetailDto>(game ? game : BeginPuzzle(call, request));
}

// Words that were found in time count, however late they arrive.
static Ref<Error> AdmitPuzzleAction(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    if (auto refusal = WhyRefused(game, *action, call.userId, Posted::InDailyPuzzles)) return refusal;
    auto hint = action.As<DailyPuzzleHintBoostAction>();
    // Clients can only replace the price of a hint by a video ad, which the player has already watched.
    const bool isPaid = !hint || !hint->IsPriceOverridden || (hint->Price && hint->Price->IsVideoAd());
    // The end itself is excluded, as midnight belongs to the next day.
    if (action->TurnDate < *game.Expires && isPaid) return nullptr;
    return Errors::Turns::InvalidStateTransition;
}

static bool TryPayForHint(Call& call, const DailyPuzzleHintBoostAction& hint) {
    // A free hint, one without a price and one for a video ad cost nothing here. For the others,
    // false means that the price couldn't be taken.
    if (hint.IsFreebie || !hint.Price || hint.Price->Price <= 0 || hint.Price->IsVideoAd()) return true;
    return Trade(call).TryTake(hint.Price->CommodityKey, hint.Price->Price);
}

// Updates the statistics in the player's profile.
static void UpdatePuzzleStatistics(Call& call, const DailyPuzzleDataParcel& puzzle, int pieces) {
    auto profile = FindProfile(call.database, call.userId);
    // Returns a reference into the profile, so the sums below change what SaveProfile stores.
    auto counter = [&](const char* name) -> auto& {
        return profile->Stats->UserStats[Concat(name, ".ANAGRAM.DAILY_PUZZLE")];
    };
    counter("TotalStarsEarned") += pieces;
    if (puzzle.Progress->IsDayCompleted()) {
        // Counted anew instead of raised by one, because a late puzzle can close a gap. If the
        // 29th and 31st are solved and the 30th follows, the streak goes from 1 to 3. The game
        // must have been saved before, since the count reads the database.
        counter("WinStreak") = CountPuzzleStreak(call);
        ++counter("Wins");
    }
    SaveProfile(call.database, *profile);
}

// Why the action isn't accepted, or null if it was taken now or earlier.
static Ref<Error> ApplyPuzzleAction(
    Call& call, HxGameProgressManager& manager, const Ref<ActionBase>& action) {
    if (auto refusal = AdmitPuzzleAction(call, *manager.CurrentGame, action)) return refusal;
    Database::Transaction payment(call.database);  // undoes the payment unless the hint is given
    if (auto hint = action.As<DailyPuzzleHintBoostAction>(); hint && !TryPayForHint(call, *hint)) {
        return Errors::Economy::InsufficientFunds;
    }
    // The manager can turn an action down by its result or by setting StopPropagation. In both
    // cases the payment isn't committed.
    const bool isApplied = manager.ProcessAction(action) && !action->StopPropagation;
    if (isApplied) payment.Commit();
    // A word that was found before, perhaps on another device, is no error, though it isn't
    // applied again.
    const bool isKnownWord = action.Is<WordSubmitAction>() &&
        manager.Module<DailyPuzzleGameModule>().SubmissionResult == SubmissionResult::DuplicatedWord;
    return isApplied || isKnownWord ? nullptr : Ref<Error>(Errors::Turns::InvalidStateTransition);
}

// A device without a connection posts its actions later, and the player may have played on at another one.
// Actions that don't fit any more, such as a second use of a free hint, are refused, but the others count.
static Ref<Response> ApplyPuzzleActions(Call& call, const Ref<GameDetailDto>& game) {
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));
    auto puzzle = GetParcel<DailyPuzzleDataParcel>(game->Data);
    int pieces = 0;
    // Must be read before the loop, which changes Progress. The chest is doubled only by the
    // request that completes the puzzle.
    const bool wasSolved = puzzle->Progress && puzzle->Progress->IsDayCompleted();
    const auto posted = call.Body<ProcessEventsRequest>();
    std::vector<Ref<Error>> refusals;
    for (auto& action : posted->Actions) {
        // The client has posted this action before.
        if (std::ranges::count(puzzle->Actions, action->Id, [](auto& known) { return known->Id; })) continue;
        // The date comes from the client, whose clock may be ahead.
        action->TurnDate = std::min(action->TurnDate, Now());
        // The day was over, which the player hadn't seen yet. Earlier actions still count.
        if (action->TurnDate >= *game->Expires) continue;
        if (auto refusal = ApplyPuzzleAction(call, manager, action)) {
            refusals.push_back(refusal);
        } else if (action.Is<WordSubmitAction>()) {
            // The module holds the pieces of the latest submission, so they are added up before
            // the next action is processed.
            pieces += manager.Module<DailyPuzzleGameModule>().ObtainedPuzzlePieces;
        }
    }
    // Known and late actions are skipped without a refusal. So the request fails only if each
    // posted action was refused: a lone refused hint fails, but the same hint among three words
    // doesn't. On failure nothing of the game is saved.
    if (!refusals.empty() && refusals.size() == posted->Actions.size()) return Response::Failure(refusals[0]);
    game->LastTurnDate = Now();
    // Must come before UpdatePuzzleStatistics, whose streak would otherwise miss the puzzle that
    // was just solved.
    SavePuzzle(call, *game);
    if (pieces > 0) {
        // This is the month in which the puzzle began. A puzzle of 31 March that is finished on 1
        // April adds to March, which PostPuzzleRewards leaves unsettled through April.
        auto calendar = LoadCalendar(call, puzzle->CalendarKey);
        calendar->MonthlyPieces += pieces;
        SaveCalendar(call, puzzle->CalendarKey, *calendar);
        UpdatePuzzleStatistics(call, *puzzle, pieces);
    }
    if (!wasSolved && puzzle->Progress->IsDayCompleted()) {
        DoubleChest(call, DayWithDate(puzzle->PuzzleDate), puzzle->RewardedDPCIndex);
    }
    return Response::Success<GameDetailDto>(game);
}

static void MarkPuzzleResultsSeen(Call& call, const Text& id) {
    auto game = FindPuzzle(call, id);
    // A game that is missing or still running is left as it is.
    if (!game || !game->IsGameOver()) return;
    GetParcel<DailyPuzzleDataParcel>(game->Data)->Players.at(0)->SeenGameResults = true;
    SavePuzzle(call, *game);
}

void RestartPuzzle(Call& call, std::optional<int> dayNumber, GameLocale locale) {
    // Only the game is deleted. The pieces already won stay in the calendar.
    call.database.Run("DELETE FROM puzzles WHERE id = ?", {PuzzleIdOf(call, Today())});
    LexaroGameCreateRequest request;
    request.Locale = locale;
    if (dayNumber) BeginPuzzle(call, request, *dayNumber);
}

// Adds to the current month's calendar only, and leaves the player's statistics alone.
void GrantPuzzlePieces(Call& call, int pieces) {
    const Text key = CalendarKey(Today());
    auto calendar = LoadCalendar(call, key);
    calendar->MonthlyPieces += pieces;
    SaveCalendar(call, key, *calendar);
}

static std::vector<Ref<GameDetailDto>> FindChangedPuzzle(Call& call, OrderedMap<Text, int>& knownVersions) {
    auto puzzle = FindTodaysPuzzle(call);
    // A finished puzzle isn't reported, and its id stays in knownVersions.
    if (!puzzle || puzzle->IsGameOver()) return {};
    // Must be worked out before the id is removed. A game that the client doesn't know is looked
    // up as version -1 and so counts as changed.
    const bool hasChanged = knownVersions.Get(puzzle->GameId, -1) != puzzle->Version;
    knownVersions.Remove(puzzle->GameId);
    return hasChanged ? std::vector{puzzle} : std::vector<Ref<GameDetailDto>>();
}

static const GameHost PuzzleGames{.Find = FindPuzzle,
    .FindChanged = FindChangedPuzzle,
    .TakeTurn = ApplyPuzzleActions,
    .DismissFinished = MarkPuzzleResultsSeen};

const Mode DailyPuzzles{
    .GameMode = GameMode::DAILY_PUZZLE,
    .Host = PuzzleGames,
    .LockKey = nullptr,
    .Create = CreatePuzzle,
    .AdmitAction = AdmitPuzzleAction,
    .HandleTimeout = IgnoreTimeout,
    .UpdateProgress = DoNothing,  // ApplyPuzzleActions does everything
    .PayPlayers = DoNothing,
};

// Moves have no route here, as they reach ApplyPuzzleActions through PuzzleGames.
Routes PuzzleRoutes() {
    return {
        {Api::GetPuzzle, GetTodaysPuzzle},
        {Api::GetOrCreatePuzzle, GetOrBeginTodaysPuzzle},
        {Api::GetPuzzleCalendar, GetCalendar},
        {Api::GetMyPuzzleCalendar, GetCalendarState},
        {Api::ClaimPuzzleReward, ClaimReward},
        {Api::GetPuzzleLanguage, GetLanguage},
        {Api::SetPuzzleLanguage, SetLanguage},
    };
}

}
