// Finds the best move for a player in a game's record, and converts racks and tiles from and to their
// records.
#pragma once
#include "rules/board/api/records/board.h"
#include "rules/board/move.h"

namespace Lexaro {

struct GameDetailDto;

namespace BotMoveHelper {

// Both return the tiles of the best move, or none if there is no move. They throw InvalidOperation if the
// game isn't a classic one, or if the player doesn't take part in it.
std::vector<Ref<TransferTile>> SuggestPlayerMaxMove(int userId, const GameDetailDto& game);
std::vector<Ref<TransferTile>> SuggestCurrentPlayerMaxMove(const GameDetailDto& game);

std::vector<Ref<Tile>> CreateRack(GameLocale locale, std::span<const Text> letters);
std::vector<Ref<TransferTile>> ToTransferTiles(std::span<const Ref<Tile>> tiles);

}

}
