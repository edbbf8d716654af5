#pragma once

namespace Lexaro {

void RegisterMultiplayer();
void RegisterMultiplayerServices();  // and the card that leads to its lobby

}
