// Registers the parts that the home lobby's screen files use.
#pragma once

namespace Lexaro {

void RegisterHomeLobbyViews();
void RegisterPromoViews();
void RegisterBackgroundColors();

}
