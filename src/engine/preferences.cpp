/*
 * Keeps named ints, floats and strings in memory and stores them as one JSON object. Changes only
 * touch the map and set _hasUnsavedChanges. To save, PassToWriter turns the whole map into text
 * and leaves it with the Writer, which writes it on the caller's thread or on the pool. Only the
 * Writer's state is guarded by locks, so the map and the flag must stay on one thread, and a
 * failed write on the pool reports back through MainThread::Post.
 */
#include "engine/preferences.h"

#include <nlohmann/json.hpp>

#include "base/files.h"
#include "base/main_thread.h"
#include "base/routine.h"
#include "engine/device.h"

namespace Engine {

using Json = nlohmann::json;

// Writes the file, on any thread.
struct Preferences::Writer {
    std::mutex lock;
    std::optional<std::string> newestText;  // the newest values, until they have been written
    std::mutex writeLock;               // held while writing, or an older text could replace a newer one

    bool Write(const std::filesystem::path& file) {
        std::lock_guard one(writeLock);
        std::unique_lock hold(lock);
        auto newest = std::exchange(newestText, std::nullopt);
        // The file is written without `lock`, so PassToWriter never waits for the disk.
        hold.unlock();
        if (!newest || WriteFile(file, AsBytes(*newest))) return true;
        hold.lock();
        // If a newer text has arrived meanwhile, the failed one is dropped, since each text holds
        // all values.
        if (!newestText) newestText = std::move(newest);  // for the next call
        return false;
    }
};

Preferences::Preferences(std::filesystem::path file)
    : _file(std::move(file)), _writer(std::make_shared<Writer>()) {
    Load();
}

static Preferences* sharedPreferences = nullptr;  // what Shared() returns, once it has been called

Preferences& Preferences::Shared() {
    static Preferences shared(Device::DataFolder() / "preferences.json");
    sharedPreferences = &shared;
    return shared;
}

void Preferences::SaveShared(bool waits) {
    // Without a call of Shared() nothing can have changed, and the file needn't be loaded just to
    // save it.
    if (!sharedPreferences) return;
    auto report = [] {
        MainThread::Report("Preferences",
            std::make_exception_ptr(IoError("Settings could not be saved: is the disk full?")));
    };
    if (waits) {
        if (!sharedPreferences->Save()) report();
        return;
    }
    if (!sharedPreferences->_hasUnsavedChanges) return;
    sharedPreferences->PassToWriter();
    // The task shares ownership of the Writer and has its own copy of the path, so it needs
    // nothing of the Preferences while it writes.
    RunOnPool([writer = sharedPreferences->_writer, file = sharedPreferences->_file, report] {
        if (writer->Write(file)) return;
        MainThread::Post([report] {
            // PassToWriter has cleared the flag already. Setting it again makes the next
            // SaveShared try once more.
            sharedPreferences->_hasUnsavedChanges = true;
            report();
        });
    });
}

// If the file can't be read, it is renamed instead of overwritten, because its content may still be of use.
void Preferences::Load() {
    auto bytes = ReadFile(_file);
    Json json = bytes ? Json::parse(bytes->begin(), bytes->end(), /*cb=*/nullptr, /*allow_exceptions=*/false)
                      : Json();
    // A missing file also ends here, as null. The rename then fails, which is ignored, and the map
    // stays empty.
    if (!json.is_object()) {
        std::error_code ignored;
        std::filesystem::rename(_file, _file.string() + ".broken", ignored);
        return;
    }
    for (auto& [key, value] : json.items()) {
        if (value.is_number_float()) {
            _values[key] = value.get<float>();
        } else if (value.is_number_integer()) {
            _values[key] = int(value.get<int64_t>());
        } else if (value.is_string()) {
            _values[key] = value.get<std::string>();
        }
    }
}

bool Preferences::Save() {
    if (_hasUnsavedChanges) PassToWriter();
    // Called even without new changes: a text may still be with the pool. Write waits for a write
    // in progress and retries what that one failed to store.
    _hasUnsavedChanges = !_writer->Write(_file);
    return !_hasUnsavedChanges;
}

void Preferences::PassToWriter() {
    Json json = Json::object();
    for (auto& [key, value] : _values) {
        std::visit([&](auto& v) { json[key] = v; }, value);
    }
    std::lock_guard hold(_writer->lock);
    // Text that isn't valid UTF-8 gets replacement characters, where dump would otherwise throw.
    _writer->newestText =
        json.dump(/*indent=*/1, ' ', /*ensure_ascii=*/false, Json::error_handler_t::replace);
    _hasUnsavedChanges = false;
}

template <class T>
const T* Preferences::Find(std::string_view key) const {
    auto found = _values.find(key);
    // A value of another type counts as missing, so GetFloat on a stored int returns `otherwise`.
    return found == _values.end() ? nullptr : std::get_if<T>(&found->second);
}

int Preferences::GetInt(std::string_view key, int otherwise) const {
    auto* value = Find<int>(key);
    return value ? *value : otherwise;
}
float Preferences::GetFloat(std::string_view key, float otherwise) const {
    auto* value = Find<float>(key);
    return value ? *value : otherwise;
}
Text Preferences::GetText(std::string_view key, Text otherwise) const {
    auto* value = Find<std::string>(key);
    return value ? Text(*value) : otherwise;
}

void Preferences::SetValue(std::string_view key, Value value) {
    auto found = _values.find(key);
    // Values of different types are never equal: replacing the int 1 by the float 1 is a change.
    if (found != _values.end() && found->second == value) return;
    _values.insert_or_assign(std::string(key), std::move(value));
    _hasUnsavedChanges = true;
}

void Preferences::Rename(std::string_view key, std::string name) {
    auto found = _values.find(key);
    if (found == _values.end()) return;
    auto entry = _values.extract(found);
    entry.key() = std::move(name);
    // If `name` is taken, the value already there stays and the renamed one is lost.
    _values.insert(std::move(entry));
    _hasUnsavedChanges = true;
}

void Preferences::Delete(std::string_view key) {
    auto found = _values.find(key);
    if (found == _values.end()) return;
    _values.erase(found);
    _hasUnsavedChanges = true;
}

void Preferences::DeleteAll() {
    // Clearing an empty map changes nothing, but earlier unsaved changes must stay marked.
    _hasUnsavedChanges = _hasUnsavedChanges || !_values.empty();
    _values.clear();
}

}
