// A game as lists show it: without the parts of its state that only a player needs.
#pragma once
#include "rules/play/api/records/game.h"

namespace Lexaro {

Ref<GameSummaryDto> Summarize(const GameDetailDto& game);

}
