// One search for a duel: the server creates the game, an opponent joins, and both players stake their antes.
// If this object is destroyed before HandOver was called, it forfeits the game, which then counts for neither
// player.
#pragma once
#include "framework/mvvm/action.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/clock.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

class OpenMatch;

class DuelsMatchmaking : public Tracked {
public:
    struct Listener {
        Action<const GameDetailDto&> Created;
        Action<int> OpponentFound;
        Action<> AntesResolved;
        Action<Ref<Error>> Failed;  // the error is null if the server hasn't answered in time
    };

    DuelsMatchmaking(const Ref<LexaroGameCreateRequest>& request, Listener listener);
    ~DuelsMatchmaking();

    Text GameId() const;
    void HandOver();  // the board takes over the game

private:
    static void Forfeit(Ref<GameDetailDto> game);
    void OnGameCreated(const Ref<ResponseOf<GameDetailDto>>& answer);
    void AnteUp();

    const Listener _listener;
    Ref<OpenMatch> _match;
    bool _isResolved = false;  // AntesResolved has been called
    TickerTimeout _timeoutForCreateGame;
    Connection _gamesConnection;
};

}
