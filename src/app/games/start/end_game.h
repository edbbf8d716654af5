// Accepts a game, and ends one that is not on the board.
#pragma once
#include "base/answer.h"
#include "base/object.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct GameDetailDto;

// at once: who leaves before his first word has accepted all the same
void AcceptGame(const Text& gameId);
void DeclineGame(Ref<GameDetailDto> game, Answer<bool> posted);  // answers once it is on its way
void ForfeitGame(Ref<GameDetailDto> game, Answer<bool> over);    // answers once the server has it

}
