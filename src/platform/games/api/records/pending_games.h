// Games with moves that the server doesn't have yet. They are kept on the disk.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct ActionBase;
struct GameDetailDto;

struct PendingGame : Record {
    Ref<GameDetailDto> Game;               // as the player sees it
    std::vector<Ref<ActionBase>> Actions;  // the moves, in the order of play

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PendingGames : Record {
    std::vector<Ref<PendingGame>> Games;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
