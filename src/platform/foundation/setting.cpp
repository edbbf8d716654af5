#include "platform/foundation/api/setting.h"

#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"

namespace Kindrel {

static constexpr std::string_view VariablePart = "{}";  // stands for the variable part of a key

// Returns the braces in the key of a family, with the names in them, or "".
static std::string_view BracesOf(std::string_view key) {
    const size_t start = key.find('{');
    return start == key.npos ? "" : key.substr(start, key.find('}') - start + 1);
}

static std::vector<const SettingBase*>& DeclaredSettings() {
    static auto& settings = *new std::vector<const SettingBase*>;
    return settings;
}

SettingBase::SettingBase(std::string_view key) : Key(key) {
    DeclaredSettings().push_back(this);
}

const std::vector<const SettingBase*>& SettingBase::All() {
    return DeclaredSettings();
}

bool SettingBase::Covers(const Text& key) const {
    if (const auto braces = BracesOf(Key); braces.size() > VariablePart.size()) {
        const auto names = Split(braces.substr(1, braces.size() - 2), "|");
        return std::ranges::any_of(names, [&](auto& name) { return key == Replace(Key, braces, name); });
    }
    const size_t varies = Key.find(VariablePart);
    if (varies == Key.npos) return key == Key;
    const std::string_view before = Key.substr(0, varies);
    const std::string_view after = Key.substr(varies + VariablePart.size());
    const std::string_view text = key.View();
    return text.size() > before.size() + after.size() && text.starts_with(before) && text.ends_with(after);
}

Text SettingBase::FindText(const Text& name) const {
    if (!CommonServiceFactory::ServiceRegistered<ISettings>()) return nullptr;
    return CommonServiceFactory::GetService<ISettings>()->FindSetting(
        name.Empty() ? Text(Key) : Text(Replace(Key, BracesOf(Key), name)));
}

bool SettingBase::Read(const Text& name, Parser& parse, void* to) const {
    const Text text = FindText(name);
    if (text.Empty()) return false;
    try {
        parse(text, to);
        return true;
    } catch (const Exception& e) {
        Log::Error("Unable to parse setting value.",
            {{"setting_key", Key}, {"setting_value", text}, {"message", e.Message()}});
        return false;
    }
}

void ParseSetting(std::string_view text, const ValueType& type, void* to, bool strict) {
    if (type.kind == Kind::Text) {
        *static_cast<Text*>(to) = text;
    } else if (type.kind == Kind::Int32 || type.kind == Kind::Int64) {
        // Stricter than FromJson, which would also take 5.0.
        WithHeldType(type.kind, [&]<class N>(std::type_identity<N>) {
            if constexpr (std::same_as<N, int32_t> || std::same_as<N, int64_t>) {
                auto number = ParseNumber<N>(text);
                if (!number) throw FormatError("No whole number");
                *static_cast<N*>(to) = *number;
            }
        });
    } else {
        FromJson(ParseJson(text, strict), type, to, strict);
    }
}

void ParseSetting(std::string_view text, ClientVersion& to) {
    text = Trim(text);
    while (!text.empty() && (text.front() == '\'' || text.front() == '"')) text.remove_prefix(1);
    while (!text.empty() && (text.back() == '\'' || text.back() == '"')) text.remove_suffix(1);
    auto version = ClientVersion::TryCreate(text);
    if (!version) throw FormatError("No version");
    to = *version;
}

}
