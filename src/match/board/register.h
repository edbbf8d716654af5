#pragma once

namespace Lexaro {

void RegisterBoardScene();

}
