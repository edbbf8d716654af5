// Remote settings that can differ between players. They belong to named types. The program asks the server
// for them at the start, if the known ones are too old, and whenever another player signs in. Until the first
// answer, the values in content/settings/dynamic_config.json are used, if the program comes with this file.
//
//   const DynamicSetting<double> loadDelay{"AdsConfig-android", "init_delay_seconds"};
//
//   // while the packages start; after 720 minutes, the values are too old
//   SdkService<DynamicRemoteConfig>()->RegisterConfigType("AdsConfig-android", 720);
//
//   loadDelay({"type_rewarded"})  // the value for this tag
//
// The game server has its values in content/server/sdk/dynamic_config.json. The build checks them.
#pragma once
#include "base/record.h"
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"
#include "sdk/core/mount_point.h"

namespace Corvane {

// A variant of a property. If it has tags, it is used only where the program asks for all of them.
struct ConfigProperty : Record {
    Text key, id, description;
    int version = 0;
    Text value;  // plain text or JSON
    Text configType;
    std::vector<Text> tags;

    bool HasAllTags(const std::vector<Text>& filterValues) const;  // false if the variant has no tags
    int GetValueAsInt() const;  // 0 if the value isn't a number

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The properties of one type, as they are known now. Later answers of the server don't change this object.
class ConfigType {
public:
    using Properties = std::vector<Ref<ConfigProperty>>;
    explicit ConfigType(Properties properties) : _properties(std::move(properties)) {}

    // Returns the variant whose tags are all among the filter values, or null. If there are several,
    // later filter values weigh more.
    Ref<ConfigProperty> GetConfigProperty(const Text& key, const std::vector<Text>& filterValues = {}) const;
    // Returns the variants that have all filter values as tags. If `key` is absent, they may have any key.
    Properties GetAllConfigProperties(const Text& key, const std::vector<Text>& filterValues) const;
    const Properties& All() const { return _properties; }

private:
    Properties _properties;
};

class DynamicRemoteConfig {
public:
    DynamicRemoteConfig();

    void RegisterConfigType(const Text& configType, int cacheMinutes);
    void Fetch();  // asks the server for types that are too old, unless a fetch is running
    Signal<> OnFetchCompleted;  // also raised if the fetch has failed, or if nothing was too old

    ConfigType GetConfigType(const Text& configType) const;

private:
    struct Stored;
    bool IsExpired(const Text& configType, int minutes) const;
    void Load(Callee<std::string()> document, const char* where);
    void StoreAnswer(const ConfigType::Properties& answer);
    void FetchTypes(bool ignoreCache);
    Routine RequestTypes(bool ignoreCache);
    void OnPlayerChanged(const Text& userId);

    MountPoint _files;
    OrderedMap<Text, int> _cacheMinutes;  // by registered type
    OrderedMap<Text, Ref<Stored>> _types;  // from the server, or from the program's own file
    Text _fetchedPlayer;  // the player for whom the last fetch was made
    bool _isFetching = false;
    Connection _playerChanges;
    Routines _routines;
};

// A property that the program reads. Each is declared once, as a constant.
class DynamicSettingBase {
public:
    const std::string_view Type, Key;  // an empty key stands for all properties of the type

    Ref<ConfigProperty> Find(const std::vector<Text>& tags = {}) const;  // null if there is no value
    // Throws FormatError if the setting can't read the value.
    virtual void CheckValue(const Text& value) const = 0;
    static const std::vector<const DynamicSettingBase*>& All();

    DynamicSettingBase(const DynamicSettingBase&) = delete;

protected:
    DynamicSettingBase(std::string_view type, std::string_view key);
    ~DynamicSettingBase() = default;
};

// T is an int, a double, a bool, a Text, or a Value for JSON.
template <class T>
class DynamicSetting final : public DynamicSettingBase {
public:
    DynamicSetting(std::string_view type, std::string_view key, T defaultValue = {})
        : DynamicSettingBase(type, key), _defaultValue(std::move(defaultValue)) {}

    // Returns the value for these tags, or the built-in one if there is none. A value that can't be
    // read is logged, and the result is T().
    T operator()(const std::vector<Text>& tags = {}) const { return Or(_defaultValue, tags); }
    T Or(T fallback, const std::vector<Text>& tags = {}) const;
    void CheckValue(const Text& value) const override { Parse(value); }

private:
    static T Parse(const Text& value);

    const T _defaultValue;
};

}
