// Lets the player change the profile picture.
#pragma once

namespace Lexaro {

// Opens a popup in which the player chooses a new picture or removes the current one.
void ChoosePhoto();

}
