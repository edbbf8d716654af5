// One search for a duel: the server makes the game, an opponent sits down, and both stake their antes. Whoever drops it
// before it is handed over forfeits the game, which then counts for nobody.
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
        Action<Ref<Error>> Failed;  // without an error: the server has not answered in time
    };

    DuelsMatchmaking(const Ref<LexaroGameCreateRequest>& request, Listener listener);
    ~DuelsMatchmaking();

    Text GameId() const;
    void HandOver();  // to the board

private:
    static void Forfeit(Ref<GameDetailDto> game);
    void OnGameCreated(const Ref<ResponseOf<GameDetailDto>>& answer);
    void AnteUp();

    const Listener _listener;
    Ref<OpenMatch> _match;
    bool _isResolved = false;  // told once
    TickerTimeout _timeoutForCreateGame;
    Connection _updates;
};

}
