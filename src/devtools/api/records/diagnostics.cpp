#include "devtools/api/records/diagnostics.h"

#include "metagame/api/records/inventory.h"

namespace Harbix {

}

namespace Lexaro {

const RecordType ConfigSettingsResponse::record = RecordType::Of<ConfigSettingsResponse>("ConfigSettingsResponse", &SettingGetResponse::record, {
    {101, "StorefrontMappingManifest", &ConfigSettingsResponse::StorefrontMappingManifest},
    {102, "CountryCode", &ConfigSettingsResponse::CountryCode},
});

const RecordType KibanaLogRequest::record = RecordType::Of<KibanaLogRequest>("KibanaLogRequest", nullptr, {
    {1, "Context", &KibanaLogRequest::Context},
    {2, "Logs", &KibanaLogRequest::Logs},
});

}
