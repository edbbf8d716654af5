// Keeps copies of the server's records on this device. They can be shown before the server answers, and after
// a restart. Each service decides how long its copies are valid.
//
//   static const CacheKey key("LevelsManifestCache", 3);   // a new layout gets a new version
//   _cache->Set(key, answer->Data);
//   auto levels = _cache->Get<Ref<AchievementManifestResponseV2>>(key);
//
// A value is a Ref to a record, or of another type that a record's field can have. T{} stands for no value.
#pragma once
#include <any>

#include "platform/services/local_storage.h"

namespace Kindrel {

struct CacheKey {
    Text Key;

    CacheKey(std::string_view name, int version) : Key(Concat(name, '.', version)) {}
    CacheKey(std::string_view appNamespace, std::string_view name, int version)
        : Key(Concat(appNamespace, '.', name, '.', version)) {}

    // The keys of the player's account. It is no copy of the server's data, so it is saved in its own folder,
    // and remains when the cache is cleared. Only Logout deletes it.
    static constexpr const char* AppNamespace = "Kindrel.Services";
    static CacheKey UserKey() { return {AppNamespace, "User", 0}; }
    static CacheKey AppDataId() { return {AppNamespace, "AppDataId", 0}; }
};

class DiskBasedCache : public Tracked {
public:
    DiskBasedCache();

    std::string CacheVersionSuffix;  // separates the files of test environments; set once, at the start

    template <class T>
    void Set(const CacheKey& key, T value) {
        if (value == T{}) return Remove(key);
        _storage->SaveObject(FilePath(key), value);
        _memory[key.Key] = std::move(value);
    }
    void Remove(const CacheKey& key);
    bool Exists(const CacheKey& key) const;

    // Returns the object that was passed to Set, or after a restart, a copy of it from the disk.
    template <class T>
    T Get(const CacheKey& key) {
        if (!_memory.contains(key.Key)) AddToMemory(key, _storage->GetObject<T>(FilePath(key)));
        return ValueInMemory<T>(key);
    }
    // Reads the file on another thread. If the value is already in memory, calls back at once.
    template <class T>
    void GetAsync(const CacheKey& key, Answer<T> callback);

    // Deletes all files, except those whose names contain one of the texts.
    void Flush(const std::vector<Text>& filesToKeep = {});
    void ShutDown() { _memory.clear(); }  // keeps the files

    std::filesystem::path FilePath(const CacheKey& key) const;

private:
    // Adds a value to the memory, unless there is an entry for the key.
    template <class T>
    void AddToMemory(const CacheKey& key, T value) {
        _memory.try_emplace(key.Key, value == T{} ? std::any() : std::any(std::move(value)));
    }
    template <class T>
    T ValueInMemory(const CacheKey& key) const;

    std::filesystem::path _directoryPath, _accountPath;
    std::unordered_map<Text, std::any> _memory;  // an empty entry means that there is no value on the disk
    int _clearCount = 0;  // calls of Flush
    Service<LocalStorage> _storage;
};

template <class T>
void DiskBasedCache::GetAsync(const CacheKey& key, Answer<T> callback) {
    if (_memory.contains(key.Key)) return callback(ValueInMemory<T>(key));
    _storage->GetObjectAsync<T>(FilePath(key),
        [self = Weak(this), key, clearCount = _clearCount, callback = std::move(callback)](T value) {
            if (!self || clearCount != self->_clearCount) return callback(T{});
            // If the value was set or removed in the meantime, that counts.
            self->AddToMemory(key, std::move(value));
            callback(self->template ValueInMemory<T>(key));
        });
}

template <class T>
T DiskBasedCache::ValueInMemory(const CacheKey& key) const {
    auto& value = _memory.at(key.Key);
    if (!value.has_value()) return T{};
    if (auto* typedValue = std::any_cast<T>(&value)) return *typedValue;
    throw InvalidCast("The cache holds something else under " + key.Key.Str());
}

}
