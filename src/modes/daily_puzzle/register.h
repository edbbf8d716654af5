#pragma once

namespace Lexaro {

void RegisterDailyPuzzle();          // what screen files may name
void RegisterDailyPuzzleServices();  // with its card

}
