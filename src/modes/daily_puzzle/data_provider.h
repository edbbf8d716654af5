// The daily puzzle's only way to the server, and to what this device keeps of its answers.
#pragma once
#include "framework/mvvm/action.h"
#include "modes/api/daily_puzzle_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/modes/api/records/daily_puzzle.h"

namespace Lexaro {

class HxGameProgressManager;

// Finds, creates and keeps the day's game.
class DailyPuzzleDayProvider {
public:
    using GameAnswer = IGameDataService::GameAnswer;

    // One that is kept and has not expired is answered at once.
    void FindGame(GameAnswer callback);  // in any language; a success without a game when there is none
    void GetOrCreateGame(GameLocale locale, DailyPuzzleCreationFunnel funnel, GameAnswer callback);
    void CreateGame(GameLocale locale, DailyPuzzleCreationFunnel funnel, GameAnswer callback);

    // with all that was applied before
    void Send(HxGameProgressManager& day, const Ref<ActionBase>& applied, GameAnswer callback);
    // its results have been seen
    void DayCompleted(Ref<GameDetailDto> game, GameAnswer callback);
    void RemoveCache();

private:
    Service<IGameDataService> _games;
};

// The month's rewards, and how far the player is with them.
class DailyPuzzleCalendarProvider {
public:
    using Callback = Action<const DailyPuzzleCalendarDto&, Ref<CalendarUserProfile>, bool /* fromCache */>;

    // Nobody is called when the server fails.
    bool GetKeptCalendar(const Callback& callback);  // unless it has ended
    void GetCalendarAsync(Callback callback);        // what is kept, or else the server's
    void GetCalendarFromServer(Callback callback);
    void ResetCalendar();

    void GrantPieces(const Ref<CalendarUserProfile>& state, int pieces);  // here; the server counts by itself
    void ClaimCalendarReward(Ref<CalendarUserProfile> state, int index, Answer<Ref<Response>> callback);

private:
    Service<INetworkRequestService> _requests;
};

struct DailyPuzzleDataProvider {
    DailyPuzzleDayProvider Day;
    DailyPuzzleCalendarProvider Calendar;

    void GetDefaultLanguage(Function<void(GameLocale)> found);
    void SetDefaultLanguage(GameLocale language);
};

}
