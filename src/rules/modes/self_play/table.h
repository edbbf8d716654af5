// A game while the computer plays it, and what a mode has to say about it.
#pragma once
#include "rules/modes/self_play/self_play.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/posted_actions.h"

namespace Lexaro::SelfPlay {

class Table {
public:
    Table(GameLocale locale, int seed, std::span<const Opponent> opponents, Posts posts)
        : locale(locale), seed(seed), random(seed), _opponents(opponents), _posts(posts) {}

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
    // of the player on turn, unless another is named
    bool Post(const Ref<ActionBase>& action, int userId = 0);
    bool ServeAction(const Ref<ActionBase>& action);             // one of the server's own
    void Serve(Callee<void(GameDetailDto&)> change);  // what the server adds to a game by itself
    Ref<CompleteTurnActionBase> ChooseTurn();  // on a board
    void CheckTheEnd();

private:
    bool Happen(const Ref<ActionBase>& action, Posts posts);
    bool Receive(
        const Ref<GameDetailDto>& kept, const Ref<ActionBase>& action, int sender, Posts posts) const;
    void CheckRefused(const Ref<ActionBase>& action, int sender, std::string_view what) const;
    void CheckSpoiled(const Ref<ActionBase>& action);
    void CheckForeign() const;
    void CheckSame(
        const Ref<GameDetailDto>& one, const Ref<GameDetailDto>& other, std::string_view otherwise) const;
    void CheckScores() const;
    void CheckTiles() const;

    std::span<const Opponent> _opponents;
    const Posts _posts;
    Ref<GameDetailDto> _served;
    DateTime _now;
    int _posted = 0;
};

struct Mode {
    std::string_view name;
    void (*play)(Table&);  // from the start to the end
    Posts posts;  // what its clients send
};
std::span<const Mode> AllModes();

}
