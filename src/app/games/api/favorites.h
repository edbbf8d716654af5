// What the star beside a player's name does.
#pragma once
#include "metagame/api/player_model.h"

namespace Lexaro {

// Makes the player a favourite at once. If the player is one already, a popup asks before that is undone.
void ToggleFavorite(const Ref<LexaroPlayerModel>& player);

}
