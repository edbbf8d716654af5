/*
 * Holds a constant row of rules for each game mode and finds the row that belongs to a mode.
 * Callers reach the rows through RulesOf, which picks one in a switch and returns a reference to
 * it. Each row spells out the same fields, even where values repeat, so two modes can be compared
 * line by line. The fields must stay in the order in which ModeRules declares them, as designated
 * initializers require. A new mode needs both a row and a case, or it gets the rules of the
 * unknown mode.
 */
#include "rules/board/mode_rules.h"

namespace Lexaro {

namespace ModeRows {

using enum GameType;
using enum GameStyle;
using enum ModeProgress;

// Also the fallback of RulesOf. With no types, no combination with this mode is valid, so
// InitializeAllSets stores no letter sets for it.
constexpr ModeRules unknown{
    .Types = SetOf<GameType>{}, .Progress = NONE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = false,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf<GameStyle>{}, .StatName = "Modern",
};
// Differs from the modern row only in its styles, which lack CONTEMPORARY.
constexpr ModeRules classic{
    .Types = SetOf{LEXARO}, .Progress = NONE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = false,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = true,
    .Styles = SetOf{NON_TOURNAMENT_STYLE}, .StatName = "Modern",
};
// The modernPve row holds the same values, so a change meant for both has to be made in both.
constexpr ModeRules modern{
    .Types = SetOf{LEXARO}, .Progress = NONE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = false,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = true,
    .Styles = SetOf{CONTEMPORARY, NON_TOURNAMENT_STYLE}, .StatName = "Modern",
};
// The only row that sets IsListedFirst. It shares its style with sitNGo, but not the loss by
// forfeit.
constexpr ModeRules tournament{
    .Types = SetOf{LEXARO}, .Progress = NONE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = false,
    .IsListedFirst = true, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf{TOURNAMENT_STYLE}, .StatName = "Modern",
};
// The only row with several types, and the only one where WORD_FIND is valid. Its three types lead
// to three letter sets per language. It is also alone in setting OnlyPeopleDraw.
constexpr ModeRules sitNGo{
    .Types = SetOf{LEXARO, RARADID, WORD_FIND}, .Progress = NONE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = true,
    .TilesComeBack = false, .IsForfeitLoss = true,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf{TOURNAMENT_STYLE}, .StatName = "Modern",
};
// The only row whose age doesn't count from the start of the game, and the only one with a
// StatName of its own. The others share "Modern".
constexpr ModeRules express{
    .Types = SetOf{LEXARO}, .Progress = NONE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = false,
    .IsListedFirst = false, .AgesFromItsStart = false, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf{CONTEMPORARY}, .StatName = "Express",
};
// Equals the education row except that a forfeit is a loss.
constexpr ModeRules duel{
    .Types = SetOf{LEXARO}, .Progress = NONE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = true,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf<GameStyle>{}, .StatName = "Modern",
};
// The only row that allows ANAGRAM, so removing the type here would leave it without any valid
// mode.
constexpr ModeRules dailyPuzzle{
    .Types = SetOf{ANAGRAM}, .Progress = PUZZLE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = false,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf<GameStyle>{}, .StatName = "Modern",
};
// The values of the duel row with a Progress of its own.
constexpr ModeRules gauntlet{
    .Types = SetOf{LEXARO}, .Progress = GAUNTLET,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = true,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf<GameStyle>{}, .StatName = "Modern",
};
// Matches the gauntlet row apart from Progress and TilesComeBack, which no other row sets.
constexpr ModeRules adventure{
    .Types = SetOf{LEXARO}, .Progress = ADVENTURE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = true, .IsForfeitLoss = true,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf<GameStyle>{}, .StatName = "Modern",
};
// The only row left out by CountsAmongAll. It doesn't allow LEXARO, while RARADID is valid here
// and in sitNGo.
constexpr ModeRules showdown{
    .Types = SetOf{RARADID}, .Progress = SHOWDOWN,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = false,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = false, .IsOrdinary = false,
    .Styles = SetOf<GameStyle>{}, .StatName = "Modern",
};
// HasPlayerClocks and the CLOCKS progress occur in this row alone and belong together, so change
// them as a pair.
constexpr ModeRules blitz{
    .Types = SetOf{LEXARO}, .Progress = CLOCKS,
    .HasPlayerClocks = true, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = true,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf<GameStyle>{}, .StatName = "Modern",
};
// The only row with CountsWords off. The rest equals the education row.
constexpr ModeRules lexaroDotCom{
    .Types = SetOf{LEXARO}, .Progress = NONE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = false,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = false, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf<GameStyle>{}, .StatName = "Modern",
};
// Differs from the unknown row only in allowing LEXARO, which is enough to make the mode valid.
constexpr ModeRules education{
    .Types = SetOf{LEXARO}, .Progress = NONE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = false,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = false,
    .Styles = SetOf<GameStyle>{}, .StatName = "Modern",
};
// IsOrdinary is set here and in the classic and modern rows only.
constexpr ModeRules modernPve{
    .Types = SetOf{LEXARO}, .Progress = NONE,
    .HasPlayerClocks = false, .OnlyPeopleDraw = false,
    .TilesComeBack = false, .IsForfeitLoss = false,
    .IsListedFirst = false, .AgesFromItsStart = true, .CountsWords = true, .CountsAmongAll = true, .IsOrdinary = true,
    .Styles = SetOf{CONTEMPORARY, NON_TOURNAMENT_STYLE}, .StatName = "Modern",
};

}

// The reference points to a constant that lives as long as the program, so callers may keep it.
const ModeRules& RulesOf(GameMode mode) {
    using namespace ModeRows;
    using enum GameMode;
    // Without a default case, compilers that check switches over enums can warn about a mode that
    // has no case here.
    switch (mode) {
    case UNKNOWN: return unknown;
    case CLASSIC: return classic;
    case MODERN: return modern;
    case TOURNAMENT: return tournament;
    case SIT_N_GO: return sitNGo;
    case EXPRESS: return express;
    case DUEL: return duel;
    case DAILY_PUZZLE: return dailyPuzzle;
    case GAUNTLET: return gauntlet;
    case ADVENTURE: return adventure;
    case SHOWDOWN: return showdown;
    case BLITZ: return blitz;
    case LEXARO_DOT_COM: return lexaroDotCom;
    case EDUCATION: return education;
    case MODERN_PVE: return modernPve;
    }
    return unknown;  // a mode of later versions
}

}
