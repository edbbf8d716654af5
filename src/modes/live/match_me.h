// The search for anybody who wants to play live now: the server names a game, its board is opened, and the other must come.
#pragma once
#include "base/answer.h"
#include "base/signal.h"
#include "framework/shell/delayed_callback.h"
#include "rules/board/api/enums/game_locale.h"

namespace Harbix {
class NavigationModel;
}

namespace Lexaro {

class LiveMatches;
struct GameDetailDto;

class MatchMe : public Tracked {
public:
    explicit MatchMe(LiveMatches& live) : _live(live) {}

    bool IsSearching() const { return _state != State::NotSearching; }
    bool HasGivenUp(const Text& gameId) const;  // such a game's invitations are declined
    void Begin(Answer<> ended);
    void Cancel(bool returns = true);  // to where the search began, unless the player is on his way elsewhere
    void OnNobodyCame();  // the opponent does not answer

private:
    enum class State : uint8_t {
        NotSearching,
        WaitingForMatch,
        EstablishingMatch,
        EnteringSession,
        WaitingForOpponent
    };
    enum class Reason : uint8_t { Found, Restart, Cancelled, Left };

    void ResetLimits();
    bool IsOutOfTries() const;
    void Try();
    void Ask();
    void OnAnswer(const Ref<GameDetailDto>& game, GameLocale language);
    void OnGameOver(const Text& gameId);
    void OnFound(const Ref<GameDetailDto>& game);
    void OnBoardOpened(bool opened);
    void OnSessionStatus();
    void OnOpponentStatus(int userId);
    void Finish(Reason reason);
    void Complete(Reason reason);
    void Resign(const Ref<GameDetailDto>& game);

    LiveMatches& _live;
    State _state = State::NotSearching;
    int _tries = 0, _search = 0;
    std::vector<GameLocale> _asked;  // in these languages the server still looks for somebody
    bool _isOnTheWay = false;  // to a board, or back from one that is no longer wanted
    Ref<GameDetailDto> _game;  // the one that was found, until the match has begun or was given up
    std::vector<Text> _givenUp;
    Ref<NavigationModel> _from;
    Answer<> _ended;
    DelayedCallback _limit{[this] { Cancel(); }};
    Connections _connections;
};

}
