// How the game modes differ, as far as the rules and the server need to know. Each table answers one question
// and has one column for each mode.
//
//   if (ModeRules::HasPlayerClocks(game.GameMode)) …
//
// Tables that only the client needs are in match/core/api/game_modes.h. No other code compares a GameMode. A
// new mode needs a column in every table of both files; without it, nothing compiles.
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

// The kind of progress that a mode has.
enum class ModeProgress { NONE, PUZZLE, GAUNTLET, ADVENTURE, SHOWDOWN, CLOCKS };

namespace ModeRules {

// clang-format off: each letter in a table stands below its column's heading

// The columns, each with its letter in capitals: ? unknown, Classic, Modern, Tournament, Sit-n-go, Express,
// Duel, daily Puzzle, Gauntlet, Adventure, sHowdown, Blitz, Web (LEXARO_DOT_COM), Lesson (EDUCATION), modern
// pVe.

//                                       ?CMTSEDPGAHBWLV
inline constexpr Modes IsStreamline    {"-x-------------"};  // the plain game
// Each player has a clock, and loses when it has run out.
inline constexpr Modes HasPlayerClocks {"-----------x---"};
// Computer players wait for some seconds before they play.
inline constexpr Modes OpponentsThink  {"-xx--x-----x--x"};
inline constexpr Modes OnlyPeopleDraw  {"----x----------"};  // computer players draw no tiles from the bag
inline constexpr Modes TilesComeBack   {"---------x-----"};  // letters return to the bag after they were played
// Leaving the game counts as a loss from the first turn on. In other modes, it does so only later.
inline constexpr Modes IsForfeitLoss   {"----x-x-xx-x---"};
inline constexpr Modes IsListedFirst   {"---x-----------"};  // before all other running games
// A game without turns is sorted by its start. In other modes, such a game is listed last.
inline constexpr Modes AgesFromItsStart{"xxxxx-xxxxxxxxx"};

// The types of games that the mode allows.
inline constexpr ByMode<SetOf<GameType>> Types{"-lllallpllrllll", {
    {'-', {}},
    {'l', {GameType::LEXARO}},
    {'r', {GameType::RARADID}},
    {'p', {GameType::ANAGRAM}},
    {'a', {GameType::LEXARO, GameType::RARADID, GameType::WORD_FIND}},
}};
// The kind of progress that analytics events about a turn contain.
inline constexpr ByMode<ModeProgress> Progress{"-------pgahc---", {
    {'-', ModeProgress::NONE},
    {'p', ModeProgress::PUZZLE},
    {'g', ModeProgress::GAUNTLET},
    {'a', ModeProgress::ADVENTURE},
    {'h', ModeProgress::SHOWDOWN},
    {'c', ModeProgress::CLOCKS},
}};

// ---- The players' statistics ----

//                                     ?CMTSEDPGAHBWLV
// Words are counted when they are played, and not at the end of the game.
inline constexpr Modes CountsWords   {"xxxxxxxxxxxx-xx"};
inline constexpr Modes CountsAmongAll{"xxxxxxxxxx-xxxx"};  // counts in the totals of all modes
// The server keeps the player's latest words, and rates the player by them.
inline constexpr Modes KeepsPlays    {"--x--xx--------"};
inline constexpr Modes KeepsDuelPlays{"------x--------"};  // keeps them apart from those of other modes

// The styles in whose statistics a game counts. 'n' and 'b' are ordinary games, which share a page in the
// player's profile.
inline constexpr ByMode<SetOf<GameStyle>> Styles{"-nbttc--------b", {
    {'-', {}},
    {'n', {GameStyle::NON_TOURNAMENT_STYLE}},
    {'t', {GameStyle::TOURNAMENT_STYLE}},
    {'c', {GameStyle::CONTEMPORARY}},
    {'b', {GameStyle::CONTEMPORARY, GameStyle::NON_TOURNAMENT_STYLE}},
}};
constexpr bool IsOrdinary(GameMode mode) {
    return Styles(mode).Has(GameStyle::NON_TOURNAMENT_STYLE);
}
// The mode's part in the names of percentiles and notable words, such as "HighestExpressScoringWord".
inline constexpr ByMode<const char*> StatName{"-----e---------", {{'-', "Modern"}, {'e', "Express"}}};

// clang-format on

}

}
