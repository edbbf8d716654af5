/*
 * Ties each field of the two diagnostic records to a number.
 */
#include "devtools/api/records/diagnostics.h"

#include "metagame/api/records/inventory.h"

namespace Lexaro {

RECORD(ConfigSettingsResponse, StorefrontMappingManifest = 101, CountryCode = 102);
RECORD(KibanaLogRequest, Context = 1, Logs = 2);

}
