// What the rules and the server ask about a mode of the game: a line a question, a column a mode.
//
//   if (ModeRules::HasPlayerClocks(game.GameMode)) …
//
// What the client offers in it stands in match/core/api/game_modes.h; nothing else compares a GameMode. A new one has to be
// answered for in every line of both, or nothing compiles.
#pragma once
#include "base/member_table.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

using Modes = MemberTable<GameMode::UNKNOWN>;
template <class T>
using ByMode = MemberTable<GameMode::UNKNOWN, T>;

template <class E>
struct SetOf {
    uint32_t bits = 0;
    constexpr SetOf() = default;
    constexpr SetOf(std::initializer_list<E> members) {
        for (E member : members) bits |= 1u << int(member);
    }
    constexpr bool Has(E member) const { return bits >> int(member) & 1; }
};

enum class ModeProgress { NONE, PUZZLE, GAUNTLET, ADVENTURE, SHOWDOWN, CLOCKS };

namespace ModeRules {

// The columns: ? unknown, Classic, Modern, Tournament, Sit-n-go, Express, Duel, daily Puzzle, Gauntlet, Adventure, sHowdown,
// Blitz, Web (LEXARO_DOT_COM), Lesson (EDUCATION), modern pVe.

//                                        ?CMTSEDPGAHBWLV
inline constexpr Modes IsStreamline{"-x-------------"};  // the plain game
// each player has his own, and whose runs out has lost
inline constexpr Modes HasPlayerClocks{"-----------x---"};
// computer players take some seconds for a word, too
inline constexpr Modes OpponentsThink{"-xx--x-----x--x"};
inline constexpr Modes OnlyPeopleDraw{"----x----------"};  // the computer takes no tiles from the bag
inline constexpr Modes TilesComeBack{"---------x-----"};  // played letters may be drawn again
// from the first turn on, also in the gauntlet: the server counts it so
inline constexpr Modes IsForfeitLoss{"----x-x-xx-x---"};
inline constexpr Modes IsListedFirst{"---x-----------"};  // among running games
// a game in which nobody has played yet: or else it is listed last
inline constexpr Modes AgesFromItsStart{"xxxxx-xxxxxxxxx"};

// The kinds of game that are played in it.
inline constexpr ByMode<SetOf<GameType>> Types{"-lllallpllrllll",
    {
        {'-', {}},
        {'l', {GameType::LEXARO}},
        {'r', {GameType::RARADID}},
        {'p', {GameType::ANAGRAM}},
        {'a', {GameType::LEXARO, GameType::RARADID, GameType::WORD_FIND}},
    }};
// How far a player is, as the events about his turns tell it.
inline constexpr ByMode<ModeProgress> Progress{"-------pgahc---",
    {
        {'-', ModeProgress::NONE},
        {'p', ModeProgress::PUZZLE},
        {'g', ModeProgress::GAUNTLET},
        {'a', ModeProgress::ADVENTURE},
        {'h', ModeProgress::SHOWDOWN},
        {'c', ModeProgress::CLOCKS},
    }};

// ---- In the players' statistics ----

//                                        ?CMTSEDPGAHBWLV
inline constexpr Modes CountsWords{"xxxxxxxxxxxx-xx"};
inline constexpr Modes CountsAmongAll{"xxxxxxxxxx-xxxx"};
// the last words are kept, by which a player is rated
inline constexpr Modes KeepsPlays{"--x--xx--------"};
inline constexpr Modes KeepsDuelPlays{"------x--------"};  // apart from those of all others

// What they are counted among. 'n' and 'b' are ordinary games, all of which one page of a profile counts.
inline constexpr ByMode<SetOf<GameStyle>> Styles{"-nbttc--------b",
    {
        {'-', {}},
        {'n', {GameStyle::NON_TOURNAMENT_STYLE}},
        {'t', {GameStyle::TOURNAMENT_STYLE}},
        {'c', {GameStyle::CONTEMPORARY}},
        {'b', {GameStyle::CONTEMPORARY, GameStyle::NON_TOURNAMENT_STYLE}},
    }};
constexpr bool IsOrdinary(GameMode mode) {
    return Styles(mode).Has(GameStyle::NON_TOURNAMENT_STYLE);
}
// Within the names of percentiles and notable words: "Highest" "Express" "ScoringWord".
inline constexpr ByMode<const char*> StatName{"-----e---------", {{'-', "Modern"}, {'e', "Express"}}};

}

}
