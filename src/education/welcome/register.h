#pragma once

namespace Lexaro {

void RegisterWelcome();
void NameWelcomePopups();  // for the server's rules

}
