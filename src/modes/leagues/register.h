#pragma once

namespace Lexaro {

void RegisterLeagues();
void RegisterLeaguesService();

}
