#pragma once

namespace Lexaro {

void ChoosePhoto();  // as the player's picture

}
