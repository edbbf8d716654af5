// For finding handlers that should have gone.
#pragma once

namespace Kindrel {

std::map<std::string, int> CountDomainEventHandlers();  // by the name of the event; only those that somebody handles

}
