#pragma once

namespace Lexaro {

void RegisterPopups();  // this room's components that screen files name
void RoutePopups();     // those that one can navigate to
void NamePopups();      // those that the server's rules can open

}
