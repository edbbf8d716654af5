// Properties that the maker may change for some players only, in named types. A type that has grown old is asked for again
// at the start, and all are when another player signs in. Before the first answer packaged values hold,
// where the program brings a content/settings/dynamic_config.json.
//
//   const DynamicSetting<double> loadDelay{"AdsConfig-android", "init_delay_seconds"};
//   SdkService<DynamicRemoteConfig>()->RegisterConfigType("AdsConfig-android", 720);      // while the packages start
//   … loadDelay({"type_rewarded"})                                                        // for whom these tags hold
//
// Our server's are content/server/sdk/dynamic_config.json; the build tries them.
#pragma once
#include "base/record.h"
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"
#include "sdk/core/mount_point.h"

namespace Corvane {

// One variant of a property.
struct ConfigProperty : Record {
    Text key, id, description;
    int version = 0;
    Text value;  // JSON where it is no plain text
    Text configType;
    std::vector<Text> tags;  // whom it is for; none: everybody

    bool HasAllTags(const std::vector<Text>& filterValues) const;  // never of one without tags
    int GetValueAsInt() const;  // 0 for what is none

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Looks into what is known now and does not follow later answers.
class ConfigType {
public:
    using Properties = std::vector<Ref<ConfigProperty>>;
    explicit ConfigType(Properties properties) : _properties(std::move(properties)) {}

    // The variant whose tags are all among the filter values, the last of which weighs most. Null when there is none.
    Ref<ConfigProperty> GetConfigProperty(const Text& key, const std::vector<Text>& filterValues = {}) const;
    // of any key when it is absent
    Properties GetAllConfigProperties(const Text& key, const std::vector<Text>& filterValues) const;
    const Properties& All() const { return _properties; }

private:
    Properties _properties;
};

class DynamicRemoteConfig {
public:
    DynamicRemoteConfig();

    void RegisterConfigType(const Text& configType, int cacheMinutes);
    void Fetch();  // those that have grown old; at most one fetch runs at a time
    Signal<> OnFetchCompleted;  // also when it failed, or had nothing to ask for

    ConfigType GetConfigType(const Text& configType) const;

private:
    struct Stored;
    bool IsExpired(const Text& configType, int minutes) const;
    void Load(Callee<std::string()> document, const char* where);
    void Store(const ConfigType::Properties& answer);
    void FetchTypes(bool ignoreCache);
    Routine Ask(bool ignoreCache);
    void ChangePlayer(const Text& userId);

    MountPoint _files;
    OrderedMap<Text, int> _cacheMinutes;  // by registered type
    OrderedMap<Text, Ref<Stored>> _types;  // packaged or received
    Text _askedFor;  // the player of the last fetch
    bool _isFetching = false;
    Connection _player;
    Routines _routines;
};

// A property that the program reads, declared once.
class DynamicSettingBase {
public:
    const std::string_view Type, Key;  // no key: it reads all of that type

    Ref<ConfigProperty> Find(const std::vector<Text>& tags = {}) const;  // null when nothing is said
    // throws for what no reader understands
    virtual void Try(const Text& value) const = 0;
    static const std::vector<const DynamicSettingBase*>& All();

    DynamicSettingBase(const DynamicSettingBase&) = delete;

protected:
    DynamicSettingBase(std::string_view type, std::string_view key);
    ~DynamicSettingBase() = default;
};

// An int, a double, a bool, a text, or a Value: JSON.
template <class T>
class DynamicSetting final : public DynamicSettingBase {
public:
    DynamicSetting(std::string_view type, std::string_view key, T builtIn = {})
        : DynamicSettingBase(type, key), _builtIn(std::move(builtIn)) {}

    // What can't be read is logged, and counts as 0, false or no value.
    T operator()(const std::vector<Text>& tags = {}) const { return Or(_builtIn, tags); }
    T Or(T otherwise, const std::vector<Text>& tags = {}) const;
    void Try(const Text& value) const override { Parse(value); }

private:
    static T Parse(const Text& value);

    const T _builtIn;
};

}
