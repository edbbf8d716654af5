// Checks the names in content/server/settings.json that the types of the settings don't check, such as those of
// storefronts and opponents. Only the build uses this.
#pragma once
#include "base/value.h"
#include "server/core/content_faults.h"

namespace Lexaro::Server {

struct ClientNames;

// `settings` is the file as people write it.
void FindSettingFaults(const Value& settings, const ClientNames& client, ContentFaults& faults);

}
