// What the rules ask about a mode of the game. One row a mode, and each answers every question, or it does not
// compile:
//
//   if (RulesOf(game.GameMode).HasPlayerClocks) …
//
// What the client offers in it stands in match/core/api/game_modes.h.
#pragma once
#include "rules/play/api/enums/game.h"

namespace Lexaro {

template <class E>
struct SetOf {
    uint32_t bits = 0;
    constexpr SetOf(std::initializer_list<E> members) {
        for (E member : members) bits |= 1u << int(member);
    }
    constexpr bool Has(E member) const { return bits >> int(member) & 1; }
};

enum class ModeProgress { NONE, PUZZLE, GAUNTLET, ADVENTURE, SHOWDOWN, CLOCKS };

struct ModeRules {
    SetOf<GameType> Types;     // the kinds of game that are played in it
    ModeProgress Progress;     // how far a player is, as the events about his turns tell it

    bool HasPlayerClocks;      // each player has his own, and whose runs out has lost
    bool OnlyPeopleDraw;       // the computer takes no tiles from the bag
    bool TilesComeBack;        // played letters may be drawn again
    bool IsForfeitLoss;        // giving up costs something from the first turn on, not only in a game well under way

    bool IsListedFirst;        // among running games
    bool AgesFromItsStart;     // a game in which nobody has played yet: or else it is listed last
    bool CountsWords;          // in the players' statistics, as all that follow
    bool CountsAmongAll;
    bool IsOrdinary;           // one page of a profile counts all ordinary games
    SetOf<GameStyle> Styles;
    const char* StatName;      // within the names of percentiles and notable words: "Highest" "Express" "ScoringWord"
};

const ModeRules& RulesOf(GameMode mode);

}
