// For finding handlers that should have gone.
#pragma once

namespace Kindrel {

// by the name of the event; only those that somebody handles
std::map<std::string, int> CountDomainEventHandlers();

}
