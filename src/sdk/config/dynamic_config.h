// Properties that the maker may change for some players only, in named types. A type that has grown old is asked for again
// at the start, and all are when another player signs in. Before the first answer the packaged values hold:
// content/settings/dynamic_config.json.
//
//   SdkService<DynamicRemoteConfig> config;
//   config->RegisterConfigType("AdsSupplyConfig", 720);                              // while the packages start
//   if (auto rule = config->GetConfigType("AdsSupplyConfig").GetConfigProperty("capping", {"segment-a", "game.classicTurn"})) …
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
    int GetValueAsInt() const;                                     // 0 for what is none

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
    Properties GetAllConfigProperties(const Text& key, const std::vector<Text>& filterValues) const;  // of any key when it is absent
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
    OrderedMap<Text, int> _cacheMinutes;       // by registered type
    OrderedMap<Text, Ref<Stored>> _types;      // packaged or received
    Text _askedFor;                            // the player of the last fetch
    bool _isFetching = false;
    Connection _player;
    Routines _routines;
};

}
