#include "engine/preferences.h"

#include <nlohmann/json.hpp>

#include "base/files.h"
#include "base/main_thread.h"
#include "engine/device.h"

namespace Engine {

using Json = nlohmann::json;

Preferences::Preferences(std::filesystem::path file) : _file(std::move(file)) { Load(); }

static Preferences* used = nullptr;

Preferences& Preferences::Shared() {
    static Preferences shared(Device::DataFolder() / "preferences.json");
    used = &shared;
    return shared;
}

void Preferences::SaveShared() {
    if (used && !used->Save()) MainThread::Report("Preferences", std::make_exception_ptr(IoError("Settings could not be saved: is the disk full?")));
}

// A file that can't be read is put aside, not overwritten: somebody may want to look at it.
void Preferences::Load() {
    auto bytes = ReadFile(_file);
    if (!bytes) return;
    Json json = Json::parse(bytes->begin(), bytes->end(), nullptr, false);
    if (!json.is_object()) {
        std::error_code ignored;
        std::filesystem::rename(_file, _file.string() + ".broken", ignored);
        return;
    }
    for (auto& [key, value] : json.items()) {
        if (value.is_number_float()) _values[key] = value.get<float>();
        else if (value.is_number_integer()) _values[key] = int(value.get<int64_t>());
        else if (value.is_string()) _values[key] = value.get<std::string>();
    }
}

bool Preferences::Save() {
    if (!_changed) return true;
    Json json = Json::object();
    for (auto& [key, value] : _values) {
        std::visit([&](auto& v) { json[key] = v; }, value);
    }
    auto text = json.dump(1, ' ', false, Json::error_handler_t::replace);
    if (!WriteFile(_file, AsBytes(text))) return false;
    _changed = false;
    return true;
}

template <class T>
const T* Preferences::Find(std::string_view key) const {
    auto found = _values.find(key);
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

void Preferences::Put(std::string_view key, Value value) {
    auto found = _values.find(key);
    if (found != _values.end() && found->second == value) return;
    _values.insert_or_assign(std::string(key), std::move(value));
    _changed = true;
}

void Preferences::Rename(std::string_view key, std::string name) {
    auto found = _values.find(key);
    if (found == _values.end()) return;
    auto entry = _values.extract(found);
    entry.key() = std::move(name);
    _values.insert(std::move(entry));
    _changed = true;
}

void Preferences::Delete(std::string_view key) {
    auto found = _values.find(key);
    if (found == _values.end()) return;
    _values.erase(found);
    _changed = true;
}

void Preferences::DeleteAll() {
    _changed = _changed || !_values.empty();
    _values.clear();
}

}
