#pragma once

namespace Lexaro {

void RegisterMasters();
void RegisterMastersService();

}
