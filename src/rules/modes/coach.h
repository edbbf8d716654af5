// The server's side of coaching: before each turn of the player, it works out which moves it would suggest and what each
// leave of the rack is worth. The game's module judges by these.
#pragma once
#include "rules/modes/api/records/coaching.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// What a coach says, by the keys of moves and warnings.
struct CoachTexts : Record {
    Text Language;
    OrderedMap<Text, Text> Praise, Missed, MissedBySwap, MissedByPass, Warnings;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// For the first player of a game that has not begun. A move is praised when it comes within `tolerance` of the best one.
void OfferCoaching(GameDetailDto& game, const CoachTexts& texts, int tolerance);

// On the player's turn. The best move comes first, and a modest one that he would praise, for the quick word, last.
void SuggestMoves(GameDetailDto& game, const CoachTexts& texts);

}
