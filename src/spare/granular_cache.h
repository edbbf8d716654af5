// A cache that keeps many values in one file. Each value can be read by itself, so that they needn't all stay
// in memory.
//
//   GranularDiskBasedCache<Ref<ContentItem>> items("CacheDLCItems.dat");
//   items.SetCacheValue("winter", item);
//   items.FlushContent();
#pragma once
#include <fstream>

#include "base/files.h"
#include "base/routine.h"
#include "engine/device.h"
#include "platform/foundation/api/serializer.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "platform/foundation/storage_files.h"

namespace Kindrel {

template <class T>
class GranularDiskBasedCache {
public:
    explicit GranularDiskBasedCache(std::string_view fileName)
        : _file(Engine::Device::DataFolder() / "GranularDiskBasedCacheDirectory" / EncodeFileName(fileName)) {
    }

    void SetCacheValue(const Text& key, T value) { _memory.Set(key, std::move(value)); }
    T TryGetValue(const Text& key);  // T{} if there is none
    bool ContainsKey(const Text& key) const { return _memory.Contains(key) || _sections.contains(key); }
    std::vector<Text> AllKeys() const;

    // Writes all values to the file, on another thread. A call during the writing has the file written once
    // more afterwards.
    void FlushContent();
    bool IsWriting() const { return _isWriting; }
    void ClearCache() {
        _memory.Clear();
        _sections.clear();
    }
    void OnDidReceiveMemoryWarning();  // frees the values that can be read from the file

private:
    // A value's place in the file.
    struct MemorySection {
        size_t Offset, Length;
    };
    using Sections = std::map<Text, MemorySection>;
    Routine Write(Bytes content, Sections sections);

    const std::filesystem::path _file;
    OrderedMap<Text, T> _memory;
    Sections _sections;  // as this object last wrote the file; a file from an earlier run isn't read
    bool _isWriting = false;
    bool _isObsolete = false;  // FlushContent was called during the writing and has to run again
    Service<ISerializer> _serializer;
    Routines _routines;
};

template <class T>
std::vector<Text> GranularDiskBasedCache<T>::AllKeys() const {
    std::vector<Text> keys = _memory.Keys();
    for (auto& [key, section] : _sections) {
        if (!_memory.Contains(key)) keys.push_back(key);
    }
    return keys;
}

template <class T>
T GranularDiskBasedCache<T>::TryGetValue(const Text& key) {
    if (auto* known = _memory.Find(key)) return *known;
    auto section = _sections.find(key);
    if (section == _sections.end()) return T{};
    try {
        Bytes content(section->second.Length);
        std::ifstream file(_file, std::ios::binary);
        file.seekg(std::streamoff(section->second.Offset));
        if (!file.read(reinterpret_cast<char*>(content.data()), std::streamsize(content.size()))) {
            throw IoError("The file is shorter than it was");
        }
        Obfuscate(content);
        T value = _serializer->template Deserialize<T>(content);
        _memory.Set(key, value);
        return value;
    } catch (const std::exception& failure) {
        Log::WithDimension("key", key).Error(failure);
        _sections.erase(section);
        return T{};
    }
}

template <class T>
void GranularDiskBasedCache<T>::FlushContent() {
    _isObsolete = _isWriting;
    if (_isWriting) return;
    Bytes all;
    Sections sections;
    for (auto& key : AllKeys()) {
        // TryGetValue also keeps the value in memory, because the file is about to be replaced.
        const Bytes one = _serializer->Serialize(TryGetValue(key));
        sections[key] = {all.size(), one.size()};
        all.insert(all.end(), one.begin(), one.end());
    }
    Obfuscate(all);
    _isWriting = true;
    _routines.Start(Write(std::move(all), std::move(sections)));
}

template <class T>
Routine GranularDiskBasedCache<T>::Write(Bytes content, Sections sections) {
    const bool isWritten =
        co_await Worker([file = _file, content = std::move(content)] { return WriteFile(file, content); });
    _isWriting = false;
    _sections = isWritten ? std::move(sections) : Sections();
    if (!isWritten) Log::Error("The cache's file can't be written", {{"file", _file.string()}});
    if (_isObsolete) FlushContent();
}

template <class T>
void GranularDiskBasedCache<T>::OnDidReceiveMemoryWarning() {
    if (_isWriting) return;
    for (auto& [key, section] : _sections) _memory.Remove(key);
}

}
