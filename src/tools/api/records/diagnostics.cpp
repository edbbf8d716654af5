/*
 * Lists the fields of several requests and one response, each as a number, a name and a pointer to
 * the member, and makes from each list the static description that belongs to its record.
 */
#include "tools/api/records/diagnostics.h"

#include "metagame/api/records/inventory.h"

namespace Harbix {

// The name in quotes stands apart from the member, so renaming the member doesn't change it.
const RecordType ConsoleUploadRequest::record = RecordType::Of<ConsoleUploadRequest>("ConsoleUploadRequest", nullptr, {
    {1, "SupportMessage", &ConsoleUploadRequest::SupportMessage},
    {2, "FileUpload", &ConsoleUploadRequest::FileUpload},
});

}

namespace Lexaro {

// This one has a parent instead of nullptr, the description of SettingGetResponse. Its own numbers
// begin at 101, where the records without a parent begin at 1.
const RecordType ConfigSettingsResponse::record = RecordType::Of<ConfigSettingsResponse>("ConfigSettingsResponse", &SettingGetResponse::record, {
    {101, "StorefrontMappingManifest", &ConfigSettingsResponse::StorefrontMappingManifest},
    {102, "CountryCode", &ConfigSettingsResponse::CountryCode},
});

const RecordType DebugGameConfigOverrideRequest::record = RecordType::Of<DebugGameConfigOverrideRequest>("DebugGameConfigOverrideRequest", nullptr, {
    {1, "Key", &DebugGameConfigOverrideRequest::Key},
    {2, "Value", &DebugGameConfigOverrideRequest::Value},
});

const RecordType DebugSystemConfigOverrideRequest::record = RecordType::Of<DebugSystemConfigOverrideRequest>("DebugSystemConfigOverrideRequest", nullptr, {
    {1, "Category", &DebugSystemConfigOverrideRequest::Category},
    {2, "Name", &DebugSystemConfigOverrideRequest::Name},
    {3, "Value", &DebugSystemConfigOverrideRequest::Value},
});

const RecordType KibanaLogRequest::record = RecordType::Of<KibanaLogRequest>("KibanaLogRequest", nullptr, {
    {1, "Context", &KibanaLogRequest::Context},
    {2, "Logs", &KibanaLogRequest::Logs},
});

}
