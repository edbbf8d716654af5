// The match that is open: its record, the rules that play in it, its turns, and how far the board has shown them. The game
// service makes it when a match begins; turn service and board keep nothing of this for themselves.
//
// The board plays in Record. Only while a turn of the opponent is still to be shown, it stays with the one before.
#pragma once
#include "match/core/board_rules.h"

namespace Lexaro {

class LexaroGameData;
struct LexaroTurnData;

struct OpenMatch : Object {
    Ref<GameDetailDto> Record;  // the newest, from the server or with the player's last move
    Ref<LexaroGameData> Data;   // what the client makes of it

    std::vector<Ref<LexaroTurnData>> Turns;  // all in Record, in their order
    Ref<LexaroTurnData> Unconfirmed;         // the player's last one, while the server does not have it
    Ref<LexaroTurnData> Shown;               // the newest that the board shows; null before the first

    std::unique_ptr<BoardRules> Rules;  // in the record that the board shows; null until there is a board
};

}
