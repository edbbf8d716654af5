// What the server may change about its clients and itself without a new version. Each setting is declared once, beside the
// records of the room that owns it, and read by client and server alike:
//
//   namespace Lexaro::Settings {
//   inline const Setting<int> MatchOfTheDayPoints{"match-of-the-day-points", 50};
//   inline const Setting<Ref<DuelModuleConfig>> DuelRules{"duel-module-config", Make<DuelModuleConfig>};
//   inline const Setting<bool> ServiceEnabled{"service-{}-enabled"};   // a family: {} stands for whatever varies
//   }
//
//   if (score < Settings::MatchOfTheDayPoints() || !Settings::ServiceEnabled("rooms")) return;
//
// It is looked up and converted at each use. The default holds where nothing is set, or something that can't be read, which
// is logged. The build tries what content/server/settings.json sets.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

struct ClientVersion;

// Where settings come from: what the client was told, or the server's file. Registered as a service; without one, defaults hold.
class ISettings {
public:
    virtual ~ISettings() = default;
    virtual Text FindSetting(const Text& key) const = 0;  // as it came; none when it is missing
};

class SettingBase {
public:
    const std::string_view Key;

    Text Find(const Text& name = nullptr) const;  // as it came
    bool Covers(const Text& key) const;  // it is this key, or one of this family
    virtual void Try(std::string_view text) const = 0;  // throws what a reader would log
    static const std::vector<const SettingBase*>& All();

    SettingBase(const SettingBase&) = delete;

protected:
    explicit SettingBase(std::string_view key);
    ~SettingBase() = default;
    using Parser = void(std::string_view text, void* to);
    bool Read(const Text& name, Parser& parse, void* to) const;
};

// Texts are taken as they are, versions also in quotes, all else is JSON.
void ParseSetting(std::string_view text, const ValueType& type, void* to);
void ParseSetting(std::string_view text, ClientVersion& to);

template <class T>
class Setting final : public SettingBase {
    static constexpr bool IsText = std::is_same_v<T, Text>,
                          IsMade = !IsText && !std::is_trivially_copyable_v<T>;
    using Default = std::conditional_t<IsText, const char*, std::conditional_t<IsMade, T (*)(), T>>;

public:
    explicit Setting(std::string_view key, Default otherwise = {})
        : SettingBase(key), _otherwise(otherwise) {}

    T operator()(const Text& name = nullptr) const {
        T value{};
        if (Read(name, Parse, &value)) return value;
        if constexpr (IsMade) {
            return _otherwise ? _otherwise() : T{};
        } else {
            return _otherwise;
        }
    }
    T Or(const T& otherwise, const Text& name = nullptr) const {
        T value{};
        return Read(name, Parse, &value) ? value : otherwise;
    }

    void Try(std::string_view text) const override {
        T value{};
        Parse(text, &value);
    }

private:
    static void Parse(std::string_view text, void* to) {
        if constexpr (std::is_same_v<T, ClientVersion>) {
            ParseSetting(text, *static_cast<T*>(to));
        } else {
            ParseSetting(text, valueType<T>, to);
        }
    }

    const Default _otherwise;
};

}

namespace Lexaro::Settings {
using Kindrel::Setting;
}
namespace Kindrel {
namespace Settings = Lexaro::Settings;
}
