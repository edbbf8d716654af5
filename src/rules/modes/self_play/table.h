// Table is a game while the computer plays it. Mode says how to play the games of one mode.
#pragma once
#include "rules/modes/self_play/self_play.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/posted_actions.h"

namespace Lexaro::SelfPlay {

// The user ids of the players, by seat.
inline constexpr int Player1 = 11, Player2 = 22, Player3 = 33, Player4 = 44;

class Table {
public:
    Table(GameLocale locale, int seed, std::span<const Opponent> opponents, ActionFilter isPosted)
        : locale(locale), seed(seed), random(seed), _opponents(opponents), _isPosted(isPosted) {}

    const GameLocale locale;
    const int seed;
    PseudoRandom random;  // for the players' decisions; the rules have a generator of their own
    Ref<GameDetailDto> game;
    std::unique_ptr<HxGameProgressManager> manager;
    Report report;

    bool OneIn(int times) { return random.Next(times) == 0; }  // true once in `times` calls, at random
    // Throws if `holds` is false. That ends the game, and `error` gets into the report.
    void Check(bool holds, std::string_view error) const;
    void MeasureTime(const std::string& what, Callee<void()> work);  // adds the time to the report

    void Start(Ref<GameDetailDto> newGame);
    void Wait(double seconds) { _now = _now.AddSeconds(seconds); }
    // Applies a player's action to both copies of the game. Returns false if the action is refused. User 0
    // stands for the current player.
    bool Post(const Ref<ActionBase>& action, int userId = 0);
    // The same for an action that only the server may send.
    bool PostAsServer(const Ref<ActionBase>& action);
    // Makes a change in both copies that the server makes without an action.
    void ChangeBothGames(Callee<void(GameDetailDto&)> change);
    // Asks the opponent at the current player's seat for a turn. Only for games on a board.
    Ref<CompleteTurnActionBase> ChooseTurn();
    void CheckEnd();

private:
    // In both, `isPosted` is null if the server itself makes the action.
    bool ApplyToBothGames(const Ref<ActionBase>& action, ActionFilter isPosted);
    bool ApplyOnServer(const Ref<GameDetailDto>& serverGame, const Ref<ActionBase>& action, int sender,
        ActionFilter isPosted) const;
    void CheckRefused(const Ref<ActionBase>& action, int sender, std::string_view what) const;
    void CheckSpoiledActions(const Ref<ActionBase>& action);
    void CheckForeignActions() const;
    void CheckSame(
        const Ref<GameDetailDto>& one, const Ref<GameDetailDto>& other, std::string_view error) const;
    void CheckScores() const;
    void CheckTiles() const;

    std::span<const Opponent> _opponents;
    const ActionFilter _isPosted;
    Ref<GameDetailDto> _serverGame;  // the server's copy
    DateTime _now;
    int _actionCount = 0;  // actions so far
};

struct Mode {
    std::string_view name;
    void (*play)(Table&);  // plays a game from the start to the end
    ActionFilter isPosted;  // tells which actions the mode's clients send
};
std::span<const Mode> AllModes();

}
