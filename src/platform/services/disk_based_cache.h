// Copies of the server's records on this device: shown before it answers, and after a restart. How long one holds is its
// service's matter.
//
//   static const CacheKey key("LevelsManifestCache", 3);   // a new layout gets a new version
//   _cache->Set(key, answer->Data);
//   auto levels = _cache->Get<Ref<AchievementManifestResponseV2>>(key);
//
// A value is a Ref to a record, or whatever else a record's field can hold; T{} is none.
#pragma once
#include <any>

#include "platform/services/local_storage.h"

namespace Kindrel {

struct CacheKey {
    Text Key;

    CacheKey(std::string_view name, int version) : Key(Concat(name, '.', version)) {}
    CacheKey(std::string_view appNamespace, std::string_view name, int version)
        : Key(Concat(appNamespace, '.', name, '.', version)) {}

    // Who plays here. That is no copy: it lies in a folder of its own, outlasts a cleared cache, but no log-out.
    static constexpr const char* AppNamespace = "Kindrel.Services";
    static CacheKey UserKey() { return {AppNamespace, "User", 0}; }
    static CacheKey AppDataId() { return {AppNamespace, "AppDataId", 0}; }
};

class DiskBasedCache : public Tracked {
public:
    DiskBasedCache();

    std::string CacheVersionSuffix;  // keeps the files of test environments apart; set once, at the start

    template <class T>
    void Set(const CacheKey& key, T value) {
        if (value == T{}) return Remove(key);
        _storage->SaveObject(FilePath(key), value);
        _memory[key.Key] = std::move(value);
    }
    void Remove(const CacheKey& key);
    bool Exists(const CacheKey& key) const;

    // The very object that was set; after a restart, what was on the disk.
    template <class T>
    T Get(const CacheKey& key) {
        if (!_memory.contains(key.Key)) Keep(key, _storage->GetObject<T>(FilePath(key)));
        return Held<T>(key);
    }
    // The file is read on another thread. What is known already is called back within the call.
    template <class T>
    void GetAsync(const CacheKey& key, Answer<T> callback);

    // Deletes every file, but those whose names hold one of the texts.
    void Flush(const std::vector<Text>& filesToKeep = {});
    void ShutDown() { _memory.clear(); }  // the files stay

    std::filesystem::path FilePath(const CacheKey& key) const;

private:
    template <class T>
    void Keep(const CacheKey& key, T value) {
        _memory.try_emplace(key.Key, value == T{} ? std::any() : std::any(std::move(value)));
    }
    template <class T>
    T Held(const CacheKey& key) const;

    std::filesystem::path _directoryPath, _accountPath;
    std::unordered_map<Text, std::any> _memory;  // an empty entry: there is none
    int _flushes = 0;
    Service<LocalStorage> _storage;
};

template <class T>
void DiskBasedCache::GetAsync(const CacheKey& key, Answer<T> callback) {
    if (_memory.contains(key.Key)) return callback(Held<T>(key));
    _storage->GetObjectAsync<T>(
        FilePath(key), [self = Weak(this), key, flushes = _flushes, callback = std::move(callback)](T value) {
            if (!self || flushes != self->_flushes) return callback(T{});
            self->Keep(key, std::move(value));  // unless somebody has set or removed it meanwhile
            callback(self->template Held<T>(key));
        });
}

template <class T>
T DiskBasedCache::Held(const CacheKey& key) const {
    auto& value = _memory.at(key.Key);
    if (!value.has_value()) return T{};
    if (auto* held = std::any_cast<T>(&value)) return *held;
    throw InvalidCast("The cache holds something else under " + key.Key.Str());
}

}
