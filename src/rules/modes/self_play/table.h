// A game while the computer plays it, and what a mode has to say about it.
#pragma once
#include "rules/modes/self_play/self_play.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro::SelfPlay {

class Table {
public:
    Table(GameLocale locale, int seed, std::span<const Opponent> opponents) : locale(locale), seed(seed), random(seed), _opponents(opponents) {}

    const GameLocale locale;
    const int seed;
    PseudoRandom random;  // the players' own
    Ref<GameDetailDto> game;
    std::unique_ptr<HxGameProgressManager> manager;
    Report report;

    bool OneIn(int times) { return random.Next(times) == 0; }
    void Check(bool holds, std::string_view otherwise) const;  // ends the game as broken
    void Time(const std::string& what, Callee<void()> work);

    void Start(Ref<GameDetailDto> made);
    void Wait(double seconds) { _now = _now.AddSeconds(seconds); }
    bool Post(const Ref<ActionBase>& action, int userId = 0);    // of the player on turn, unless another is named
    void Serve(Callee<void(GameDetailDto&)> change);             // what the server adds to a game by itself
    Ref<CompleteTurnActionBase> ChooseTurn();                    // on a board
    void CheckTheEnd();

private:
    bool Receive(const Ref<GameDetailDto>& kept, const Ref<ActionBase>& action, int sender) const;
    void CheckRefused(const Ref<ActionBase>& action, int sender, std::string_view what) const;
    void CheckSpoiled(const Ref<ActionBase>& action);
    void CheckSame(const Ref<GameDetailDto>& one, const Ref<GameDetailDto>& other, std::string_view otherwise) const;
    void CheckScores() const;
    void CheckTiles() const;

    std::span<const Opponent> _opponents;
    Ref<GameDetailDto> _served;
    DateTime _now;
    int _posted = 0;
};

struct Mode {
    std::string_view name;
    void (*play)(Table&);  // from the start to the end
};
std::span<const Mode> AllModes();

}
