#pragma once
#include "metagame/api/player_model.h"

namespace Lexaro {

// What a star beside a player does: he becomes a favourite at once, and ceases to be one after a question.
void ToggleFavorite(const Ref<LexaroPlayerModel>& player);

}
