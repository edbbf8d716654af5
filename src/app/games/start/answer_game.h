// Accepts, declines and gives up games that aren't open on the board.
#pragma once
#include "base/answer.h"
#include "base/object.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct GameDetailDto;

// Tells the server at once, so that the game counts as accepted even if the player leaves it without a move.
void AcceptGame(const Text& gameId);
// Calls back when the message is on its way to the server.
void DeclineGame(Ref<GameDetailDto> game, Answer<bool> sent);
// Calls back when the server has answered: true if the game is over.
void ForfeitGame(Ref<GameDetailDto> game, Answer<bool> onForfeited);

}
