#pragma once

namespace Lexaro {

void RegisterLadders();
void RegisterLadderServices();

}
