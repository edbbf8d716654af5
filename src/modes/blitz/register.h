#pragma once

namespace Lexaro {

void RegisterBlitz();
void RegisterBlitzServices();  // and its cards
void NameBlitzPopups();        // for the server's rules

}
