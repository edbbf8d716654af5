// Records for diagnostics: the server's settings, and entries of the log.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/users.h"

namespace Lexaro {

// A declaration is enough for the Ref below. Code that needs the whole type must include its
// definition.
struct StorefrontMappingEligibilityManifest;

struct ConfigSettingsResponse : SettingGetResponse {
    Ref<StorefrontMappingEligibilityManifest> StorefrontMappingManifest;
    Text CountryCode;

    // The RECORD line in diagnostics.cpp defines this. Through recordType, code that holds only a
    // Record finds the fields of the actual type.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct KibanaLogRequest : Record {
    Text Context;
    std::vector<Text> Logs;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
