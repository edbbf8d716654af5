/*
 * Keeps settings that a server can change, with several variants for a key. The constructor fills
 * _types from the packaged file and the cache. Fetch() then requests the types that are out of
 * date, and StoreAnswer() puts the answer into memory and the cache file. To read a value, a
 * DynamicSetting looks up its type, takes the variant whose tags fit best and parses its text. A
 * type must be registered with RegisterConfigType() before a fetch, or it isn't requested.
 */
#include "sdk/config/dynamic_config.h"

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "engine/http.h"
#include "platform/foundation/clock.h"
#include "sdk/core/common_config.h"
#include "sdk/core/logger.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "sdk/core/shared_fact.h"

namespace Corvane {

namespace {

constexpr const char* DynamicConfigTag = "ZINTERA-REMOTECONFIG DynamicRemoteConfig";
constexpr const char* CacheFile = "dynamic_remote_config_cache.json";

}

// What is kept for one type, in memory and in the cache file. IsExpired() judges its age by the
// timestamp.
struct DynamicRemoteConfig::Stored : Record {
    ConfigType::Properties properties;
    DateTime timestamp;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(ConfigProperty, key = 1, id = 2, description = 3, version = 4, value = 5, configType = 6, tags = 7);
const RecordType DynamicRemoteConfig::Stored::record =
    RecordType::Of<Stored>("StoredConfigType", {RECORD_FIELDS(Stored, properties = 1, timestamp = 2)});

// ---- Finding a variant ----

bool ConfigProperty::HasAllTags(const std::vector<Text>& filterValues) const {
    // Each filter value must be among the tags, while ScoreTags() asks the reverse. A property
    // without tags never passes, but with no filter values any tagged one does.
    return !tags.empty() && std::ranges::all_of(filterValues, [&](auto& value) {
        return std::ranges::find(tags, value) != tags.end();
    });
}

int ConfigProperty::GetValueAsInt() const {
    return ParseNumber<int>(value).value_or(0);
}

// Rates how well a variant fits. Each of its tags adds 2 to the power of its index among the filter
// values. The result is −1 if a tag isn't among them.
static int ScoreTags(const std::vector<Text>& tags, const std::vector<Text>& filterValues) {
    // With the filter values a, b, c, the tags a and b give 1 + 2 = 3, and c alone gives 4, so a
    // later filter value outweighs the earlier ones together. No tags give 0, which makes an
    // untagged variant the last resort.
    uint32_t score = 0;
    for (auto& tag : tags) {
        auto position = std::ranges::find(filterValues, tag);
        if (position == filterValues.end()) return -1;
        score += uint32_t(1) << ((position - filterValues.begin()) % 32);
    }
    return int(score);
}

Ref<ConfigProperty> ConfigType::GetConfigProperty(
    const Text& key, const std::vector<Text>& filterValues) const {
    Ref<ConfigProperty> best;
    int highest = -1;
    for (auto& property : _properties) {
        if (property->key != key) continue;
        int score = ScoreTags(property->tags, filterValues);
        // As the search starts at −1, a variant with a foreign tag is never taken, and the result
        // may be null. Among equals the first one stays.
        if (score > highest) {
            highest = score;
            best = property;
        }
    }
    return best;
}

ConfigType::Properties ConfigType::GetAllConfigProperties(
    const Text& key, const std::vector<Text>& filterValues) const {
    Properties found;
    std::ranges::copy_if(_properties, std::back_inserter(found), [&](auto& property) {
        // A null key stands for all keys; an empty one doesn't.
        return (key.Null() || property->key == key) && property->HasAllTags(filterValues);
    });
    return found;
}

// ---- Stored properties ----

DynamicRemoteConfig::DynamicRemoteConfig()
    : _files(GetMountPointForLocalPersistentStorage("zintera-remoteconfig")) {
    // The cache is loaded after the packaged settings, so its entry wins where both have a type.
    // Types that only the package has remain.
    if (auto packaged = ReadFile(Engine::Device::ContentFolder() / "settings" / "dynamic_config.json")) {
        Load([&] { return std::string(AsChars(*packaged)); }, "The packaged settings");
    }
    if (_files.Exists(CacheFile)) Load([this] { return _files.ReadAllText(CacheFile).Str(); }, CacheFile);
}

// The document comes as a function so that a failure to read it is caught here, just like one to
// parse it. Entries set before a failure stay.
void DynamicRemoteConfig::Load(Callee<std::string()> document, const char* where) {
    try {
        const Value types = ParseJson(document());
        for (auto& [name, entry] : types.As<Value::Map>()) {
            // An entry without a readable timestamp is skipped, as its age couldn't be judged.
            if (DateTime::Parse(entry["timestamp"].ToText())) _types.Set(name, FromJson<Stored>(entry));
        }
    } catch (const std::exception& failure) {
        QDLogger::LogError(Concat(where, " cannot be read: ", failure.what()), DynamicConfigTag);
    }
}

void DynamicRemoteConfig::StoreAnswer(const ConfigType::Properties& answer) {
    // The answer is a flat list, which is grouped by type first: A/x, B/y, A/z become A with x and
    // z, and B with y. _types changes only after the loop, so a property without a type throws
    // before anything is replaced.
    OrderedMap<Text, Ref<Stored>> received;
    for (auto& property : answer) {
        if (property->configType.Null()) {
            throw FormatError(Concat("The property ", property->key, " has no type"));
        }
        auto& stored = received[property->configType];
        if (!stored) stored = Make<Stored>();
        stored->timestamp = DateTime::UtcNow();
        stored->properties.push_back(property);
    }
    // A type is replaced as a whole, so properties that the server no longer sends disappear.
    // Types missing from the answer keep what they have.
    for (auto& [name, stored] : received) _types.Set(name, stored);
    // If the file can't be written, the new settings still apply in memory.
    try {
        _files.WriteAllBytes(CacheFile, ToJson(_types));
    } catch (const IoError& failure) {
        QDLogger::LogError(Concat("Failed to persist: ", failure.what()), DynamicConfigTag);
    }
}

ConfigType DynamicRemoteConfig::GetConfigType(const Text& configType) const {
    auto stored = _types.Get(configType);
    return ConfigType(stored ? stored->properties : ConfigType::Properties());
}

void DynamicRemoteConfig::RegisterConfigType(const Text& configType, int cacheMinutes) {
    _cacheMinutes.Set(configType, cacheMinutes);
}

bool DynamicRemoteConfig::IsExpired(const Text& configType, int minutes) const {
    auto stored = _types.Get(configType);
    // A type that was never stored counts as expired, so the first fetch requests it.
    return !stored || !IsFresh(stored->timestamp, TimeSpan::FromMinutes(minutes), DateTime::UtcNow());
}

// ---- Settings ----

static std::vector<const DynamicSettingBase*>& AllDynamicSettings() {
    // Settings may be global objects in other source files, whose order of construction isn't
    // fixed. The list is therefore made on first use, and it is never destroyed.
    static auto& all = *new std::vector<const DynamicSettingBase*>;
    return all;
}

DynamicSettingBase::DynamicSettingBase(std::string_view type, std::string_view key) : Type(type), Key(key) {
    // The list keeps the address and nothing removes it, so a setting must stay in place for as
    // long as the list is used.
    AllDynamicSettings().push_back(this);
}

const std::vector<const DynamicSettingBase*>& DynamicSettingBase::All() {
    return AllDynamicSettings();
}

Ref<ConfigProperty> DynamicSettingBase::Find(const std::vector<Text>& tags) const {
    return SdkService<DynamicRemoteConfig>()->GetConfigType(Type).GetConfigProperty(Key, tags);
}

template <class T>
T DynamicSetting<T>::Parse(const Text& value) {
    if constexpr (std::same_as<T, Value>) {
        return ParseJson(value.View());
    } else if constexpr (std::same_as<T, Text>) {
        return value;
    } else if constexpr (std::same_as<T, bool>) {
        const Text word = ToLower(Trim(value.View()));
        if (word != "true" && word != "false") throw FormatError(Concat(value, " is neither true nor false"));
        return word == "true";
    } else {
        const auto number = ParseNumber<T>(value);
        if (!number) {
            throw FormatError(Concat(value, std::integral<T> ? " is no whole number" : " is no number"));
        }
        return *number;
    }
}

template <class T>
T DynamicSetting<T>::Or(T fallback, const std::vector<Text>& tags) const {
    const auto property = Find(tags);
    // The fallback is for a missing or null value. Text that can't be parsed leads to a warning
    // and the type's empty value, such as 0 or false.
    if (!property || property->value.Null()) return fallback;
    try {
        return Parse(property->value);
    } catch (const FormatError& failure) {
        QDLogger::LogWarning(Concat(Type, ", ", Key, ": ", failure.what()), DynamicConfigTag);
        return {};
    }
}

// The templates are defined in this source file, so a setting of another type needs a line here to
// link.
template class DynamicSetting<bool>;
template class DynamicSetting<int>;
template class DynamicSetting<double>;
template class DynamicSetting<Text>;
template class DynamicSetting<Value>;

// ---- Requests to the server ----

void DynamicRemoteConfig::Fetch() {
    FetchTypes(/*ignoreCache=*/false);
}

void DynamicRemoteConfig::FetchTypes(bool ignoreCache) {
    // The first fetch subscribes to changes of the player, and later ones keep that connection.
    if (!_playerChanges) {
        _playerChanges = SdkService<UserIdProvider>()->Changed.Connect(
            [this](const Text& userId) { OnPlayerChanged(userId); });
    }
    // Only one request runs at a time; a call during it is dropped, not queued.
    if (!_isFetching) _routines.Start(RequestTypes(ignoreCache));
}

void DynamicRemoteConfig::OnPlayerChanged(const Text& userId) {
    // Before the first fetch there is no player to compare with. Afterwards, a different one
    // causes a request for all registered types, however fresh they are.
    if (!_fetchedPlayer.Empty() && _fetchedPlayer != userId) FetchTypes(/*ignoreCache=*/true);
}

Routine DynamicRemoteConfig::RequestTypes(bool ignoreCache) {
    _isFetching = true;
    // The destructor clears the flag however the routine ends, even by an exception. Otherwise no
    // further fetch could start.
    struct Guard {
        DynamicRemoteConfig* config;
        ~Guard() { config->_isFetching = false; }
    } guard{this};

    // This is set even if nothing has to be requested, so that OnPlayerChanged() notices the next player.
    _fetchedPlayer = SdkService<UserIdProvider>()->Get();
    std::vector<Text> types;
    for (auto& [name, minutes] : _cacheMinutes) {
        if (ignoreCache || IsExpired(name, minutes)) types.push_back(name);
    }
    if (!types.empty()) {
        SdkService<ServiceHost> host;
        co_await Until([host] { return host->IsReachable(); });
        // The player may have changed during the wait, so the id is read again to match the
        // request.
        _fetchedPlayer = SdkService<UserIdProvider>()->Get();
        auto token = SdkService<DeviceTokenProvider>()->Get();
        Value requestBody = Value::Map{
            {"configTypes", types}, {"userId", _fetchedPlayer.Or("")}, {"deviceToken", token.Or("")}};
        auto answer = co_await Engine::Http::Send({
            .url = Concat(host->Address(), "/v1/apps/", CommonConfig::GetConfig().ApiKey, "/configuration"),
            .method = "POST",
            .headers = {{"Content-Type", "application/json"}},
            .body = AsBytes(ToJson(requestBody)),
            .timeoutSeconds = 5,
        });
        try {
            // An unsuccessful answer takes the same way as an unreadable one: a warning is logged
            // and the stored settings stay in use.
            if (!answer.Ok()) throw IoError(answer.message);
            StoreAnswer(FromJson<ConfigType::Properties>(answer.Text()));
        } catch (const std::exception& failure) {
            QDLogger::LogWarning(Concat("Response ERROR: ", failure.what()), DynamicConfigTag);
        }
    }
    // This is raised even if nothing was requested or the request failed, so it marks the end of a
    // fetch, not a change. The guard still holds _isFetching here.
    OnFetchCompleted.RaiseGuarded(DynamicConfigTag);
}

}
