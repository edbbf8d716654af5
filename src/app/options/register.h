#pragma once

namespace Lexaro {

void RegisterOptions();
void RouteOptionsPopups();
void NameOptionsPopups();  // for the server's rules

}
