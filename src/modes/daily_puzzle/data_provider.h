// Sends the daily puzzle's requests to the server, and caches the answers on this device.
#pragma once
#include "framework/mvvm/action.h"
#include "modes/api/daily_puzzle_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/modes/api/records/daily_puzzle.h"

namespace Lexaro {

class HxGameProgressManager;

// Finds or creates the day's game, and sends the player's actions in it.
class DailyPuzzleDayProvider {
public:
    using GameAnswer = IGameDataService::GameAnswer;

    // These three answer at once if this device already has the day's game. FindGame finds it in any
    // language. If there is none, it answers with a success without data.
    void FindGame(GameAnswer callback);
    void GetOrCreateGame(GameLocale locale, DailyPuzzleCreationFunnel funnel, GameAnswer callback);
    void CreateGame(GameLocale locale, DailyPuzzleCreationFunnel funnel, GameAnswer callback);

    // Sends `applied`, and all actions that have been applied since the last call.
    void SendActions(HxGameProgressManager& day, const Ref<ActionBase>& applied, GameAnswer callback);
    // Tells the server that the player has seen the results.
    void DayCompleted(Ref<GameDetailDto> game, GameAnswer callback);
    void RemoveCache();

private:
    Service<IGameDataService> _games;
};

// Loads the month's calendar, which consists of the rewards and of the player's progress towards them.
class DailyPuzzleCalendarProvider {
public:
    using Callback = Action<const DailyPuzzleCalendarDto&, Ref<CalendarUserProfile>, bool /* fromCache */>;

    // Calls back from the cache. Returns false if nothing is cached, or if the cached calendar has expired.
    bool LoadCachedCalendar(const Callback& callback);
    void GetCalendarAsync(Callback callback);  // from the cache, or else from the server
    void GetCalendarFromServer(Callback callback);  // doesn't call back if the server fails
    void ResetCalendar();

    // Adds pieces to the state on this device. The server counts them itself.
    void GrantPieces(const Ref<CalendarUserProfile>& state, int pieces);
    void ClaimCalendarReward(Ref<CalendarUserProfile> state, int index, Answer<Ref<Response>> callback);

private:
    Service<INetworkRequestService> _requests;
};

struct DailyPuzzleDataProvider {
    DailyPuzzleDayProvider Day;
    DailyPuzzleCalendarProvider Calendar;

    void GetDefaultLanguage(Function<void(GameLocale)> onReceived);
    void SetDefaultLanguage(GameLocale language);
};

}
