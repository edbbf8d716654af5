#pragma once

namespace Lexaro {

void RegisterLobby();

}
