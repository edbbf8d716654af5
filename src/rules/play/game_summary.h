// Makes the short form of a game for lists. It lacks the parts of the state that only matter on the board.
#pragma once
#include "rules/play/api/records/game.h"

namespace Lexaro {

Ref<GameSummaryDto> Summarize(const GameDetailDto& game);

}
