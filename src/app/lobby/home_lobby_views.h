// The home panel, its rows of buttons, and what moves with its scrolling.
#pragma once

namespace Lexaro {

void RegisterHomeLobbyViews();
void RegisterPromoViews();
void RegisterBackgroundColors();

}
