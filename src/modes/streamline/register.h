#pragma once

namespace Lexaro {

void RegisterStreamline();
void RegisterStreamlineService();
void NameStreamlinePopups();  // for the server's rules

}
