// What a classic game adds to its players' statistics, beside what every game does.
#pragma once
#include "rules/play/stats_events.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

struct PlayTilesAction;

struct LexaroGameTurnTakenEvent : StatsUpdateEvent {
    LexaroGameTurnTakenEvent(const GameDetailDto& game, const PlayTilesAction& play);  // the play is stored already
};

struct LexaroGameEndEvent : StatsUpdateEvent {
    LexaroGameEndEvent(const GameDetailDto& game, int userId);
};

struct LexaroDotComGameEndEvent : StatsUpdateEvent {
    LexaroDotComGameEndEvent(const GameDetailDto& game, int userId);
};

// A play as a player's best ones are kept and shown.
Ref<StatWordPlay> ToStatWordPlay(const PlayTilesAction& play, GameLocale locale);

}
