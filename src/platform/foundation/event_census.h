// Counts the handlers of domain events, to find those that should have been removed.
#pragma once

namespace Kindrel {

// Returns the number of handlers by type of event. Types without handlers are left out.
std::map<std::string, int> CountDomainEventHandlers();

}
