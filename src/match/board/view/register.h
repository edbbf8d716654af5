#pragma once

namespace Lexaro {

void RegisterBoardView();  // with the tiles

}
