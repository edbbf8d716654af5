// Searches for any player who wants to play live now. The server finds an opponent and creates a game. Then
// this class takes the player to the board, and waits until the opponent joins.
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
    bool HasGivenUp(const Text& gameId) const;  // a search had found this game, but gave it up
    void Begin(Answer<> onEnded);
    void Cancel(bool returns = true);  // `returns`: back to where the search began
    void OnOpponentSilent();  // called if the opponent doesn't answer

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
    void BeginTry();
    void RequestMatch();
    void OnMatchAnswer(const Ref<GameDetailDto>& game, GameLocale language);
    void OnGameOver(const Text& gameId);
    void OnMatchFound(const Ref<GameDetailDto>& game);
    void OnBoardOpened(bool opened);
    void OnBack();
    void OnSessionStatus();
    void OnOpponentStatus(int userId);
    void EndTry(Reason reason);
    void RetryOrEndSearch(Reason reason);
    void Resign(const Ref<GameDetailDto>& game);

    LiveMatches& _live;
    State _state = State::NotSearching;
    int _tryCount = 0;
    // Counts the tries that have ended, so that late answers to them can be ignored.
    int _endedTryCount = 0;
    std::vector<GameLocale> _requestedLanguages;  // languages of the requests without an answer yet
    // True while the player is being taken to a board, or back from one that isn't needed any more.
    bool _isNavigating = false;
    // The game that was found, until its live match begins or it is given up.
    Ref<GameDetailDto> _game;
    std::vector<Text> _givenUpGames;
    Ref<NavigationModel> _startPlace;
    Answer<> _onEnded;
    DelayedCallback _searchTimeout{[this] { Cancel(); }};
    Connections _connections;
};

}
