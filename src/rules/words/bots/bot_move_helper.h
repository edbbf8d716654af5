// The best move of a player in a game's record, in the form in which it is sent.
#pragma once
#include "rules/board/api/records/board.h"
#include "rules/board/move.h"

namespace Lexaro {

struct GameDetailDto;

namespace BotMoveHelper {

// Throw InvalidOperation for a game that is not a classic one, or not the player's. No tiles: there is no move.
std::vector<Ref<TransferTile>> SuggestPlayerMaxMove(int userId, const GameDetailDto& game);
std::vector<Ref<TransferTile>> SuggestCurrentPlayerMaxMove(const GameDetailDto& game);

std::vector<Ref<Tile>> CreateRack(GameLocale locale, std::span<const Text> letters);
std::vector<Ref<TransferTile>> ToTransferTiles(std::span<const Ref<Tile>> tiles);

}

}
