// Settings that can be changed on the server without a new version of the client. Each setting is declared
// once, next to the records of its feature, and read by client and server:
//
//   namespace Lexaro::Settings {
//   inline const Setting<int> MatchOfTheDayPoints{"match-of-the-day-points", 50};
//   inline const Setting<Ref<DuelModuleConfig>> DuelRules{"duel-module-config", Make<DuelModuleConfig>};
//   inline const Setting<bool> ServiceEnabled{"service-{}-enabled"};  // a family: {} stands for a name
//   inline const Setting<int> TimeOut{"time-out-{bots|humans}"};  // a family with only these names
//   }
//
//   if (score < Settings::MatchOfTheDayPoints() || !Settings::ServiceEnabled("rooms")) return;
//
// A setting is looked up and converted whenever it is read. If it isn't set, it has its default value. This
// is also the case if the text can't be converted, which is logged. The build checks the settings in
// content/server/settings.json.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

struct ClientVersion;

// The source of all settings: on the client, what the server has sent; on the server, its file. If no such
// service is registered, all settings have their default values.
class ISettings {
public:
    virtual ~ISettings() = default;
    virtual Text FindSetting(const Text& key) const = 0;  // the text before its conversion, or an absent one
};

class SettingBase {
public:
    const std::string_view Key;

    // Returns the text before its conversion. In a family of settings, `name` takes the place of the braces.
    Text FindText(const Text& name = nullptr) const;
    bool Covers(const Text& key) const;  // whether this setting or family has the key
    // Throws if the text can't be converted, or if it names something that the setting's type doesn't have.
    virtual void CheckText(std::string_view text) const = 0;
    static const std::vector<const SettingBase*>& All();

    SettingBase(const SettingBase&) = delete;

protected:
    explicit SettingBase(std::string_view key);
    ~SettingBase() = default;
    using Parser = void(std::string_view text, void* to);
    // Returns false if the setting isn't set, or if its text can't be converted.
    bool Read(const Text& name, Parser& parse, void* to) const;
};

// Convert the text of a setting. Settings of the type Text are taken as they are, and versions may be in
// quotes. All others are JSON, which is read as FromJson does.
void ParseSetting(std::string_view text, const ValueType& type, void* to, bool strict);
void ParseSetting(std::string_view text, ClientVersion& to);

template <class T>
class Setting final : public SettingBase {
    static constexpr bool IsText = std::is_same_v<T, Text>;
    static constexpr bool IsDefaultMade = !IsText && !std::is_trivially_copyable_v<T>;
    // The default of a complex type is given as a function that makes it.
    using Default = std::conditional_t<IsText, const char*, std::conditional_t<IsDefaultMade, T (*)(), T>>;

public:
    explicit Setting(std::string_view key, Default defaultValue = {})
        : SettingBase(key), _defaultValue(defaultValue) {}

    T operator()(const Text& name = nullptr) const {
        T value{};
        if (Read(name, Parse<false>, &value)) return value;
        if constexpr (IsDefaultMade) {
            return _defaultValue ? _defaultValue() : T{};
        } else {
            return _defaultValue;
        }
    }
    T Or(const T& fallback, const Text& name = nullptr) const {
        T value{};
        return Read(name, Parse<false>, &value) ? value : fallback;
    }

    void CheckText(std::string_view text) const override {
        T value{};
        Parse<true>(text, &value);
    }

private:
    template <bool strict>
    static void Parse(std::string_view text, void* to) {
        if constexpr (std::is_same_v<T, ClientVersion>) {
            ParseSetting(text, *static_cast<T*>(to));
        } else {
            ParseSetting(text, valueType<T>, to, strict);
        }
    }

    const Default _defaultValue;
};

}

namespace Lexaro::Settings {
using Kindrel::Setting;
}
namespace Kindrel {
namespace Settings = Lexaro::Settings;
}
