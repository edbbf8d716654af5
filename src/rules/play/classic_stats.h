// What classic games and word puzzles add to the statistics of their players, besides stats_events.h.
#pragma once
#include "rules/play/stats_events.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

enum class PremiumTileType : int32_t;
struct WordSubmissionResult;
struct PlayTilesAction;
struct WordSubmitAction;

struct LexaroGameTurnTakenEvent : StatsUpdateEvent {
    // `play` must already be among the game's actions.
    LexaroGameTurnTakenEvent(const GameDetailDto& game, const PlayTilesAction& play);
};

struct WordPuzzleGameTurnTakenEvent : StatsUpdateEvent {
    explicit WordPuzzleGameTurnTakenEvent(const WordSubmitAction& submit);
};

struct LexaroGameEndEvent : StatsUpdateEvent {
    LexaroGameEndEvent(const GameDetailDto& game, int userId);
};

struct LexaroDotComGameEndEvent : StatsUpdateEvent {
    LexaroDotComGameEndEvent(const GameDetailDto& game, int userId);
};

// These convert a play to the form in which a player's best plays are stored and shown.
Ref<StatWordPlay> ToStatWordPlay(const PlayTilesAction& play, GameLocale locale);
Ref<StatWordPlay> ToStatWordPlay(const WordSubmitAction& submit, GameLocale locale);
Ref<StatWord> ToStatWord(const WordSubmissionResult& word, GameLocale locale);
TileModifier ToTileModifier(PremiumTileType type);

}
