// How a setting's text becomes what its reader wants.
#include "base/numbers.h"
#include "base/strings.h"
#include "sdk/config/api/config_settings_service.h"

namespace Harbix {

static void Parse(std::string_view text, const ValueType& type, void* to) {
    if (type.kind == Kind::Int32 || type.kind == Kind::Int64) {  // JSON would round
        WithHeldType(type.kind, [&]<class N>(std::type_identity<N>) {
            if constexpr (std::same_as<N, int32_t> || std::same_as<N, int64_t>) {
                // A double holds whole numbers exactly up to 2^53, so 9007199254740993 would come
                // back as 9007199254740992.
                auto number = ParseNumber<N>(text);
                if (!number) throw FormatError("No whole number");
                *static_cast<N*>(to) = *number;
            }
        });
    } else {
        FromJson(ParseJson(text), type, to);
    }
}

// False means that `to` has no usable value, either because the setting is absent or empty, or
// because its text can't be parsed. Just the second case is logged.
bool IConfigSettingsService::ReadSetting(const Text& key, const ValueType& type, void* to) const {
    Text setting = GetSetting(key);
    if (setting.Empty()) return false;
    try {
        Parse(setting, type, to);
        return true;
    } catch (const Exception& e) {
        Log::Error("Unable to parse setting value.", {{"setting_key", key}, {"setting_value", setting}, {"message", e.Message()}});
        return false;
    }
}

ClientVersion IConfigSettingsService::GetSetting(const Text& key, const ClientVersion& otherwise) const {
    Text setting = GetSetting(key);
    // A view into `setting`, which must live until the version is made. Quotes are taken off both
    // ends after trimming, so 1.2.3 is read the same with or without quotes around it.
    std::string_view text = Trim(setting);
    while (!text.empty() && (text.front() == '\'' || text.front() == '"')) text.remove_prefix(1);
    while (!text.empty() && (text.back() == '\'' || text.back() == '"')) text.remove_suffix(1);
    auto version = ClientVersion::TryCreate(text);
    return version ? *version : otherwise;
}

std::vector<Text> IConfigSettingsService::GetListSetting(const Text& key) const {
    Text setting = GetSetting(key);
    // An absent or empty setting gives no entries, whatever Split makes of an empty text; "a,b"
    // gives two.
    return setting.Empty() ? std::vector<Text>() : Split(setting, ",");
}

}
