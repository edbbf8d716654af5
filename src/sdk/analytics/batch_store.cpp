#include "sdk/analytics/batch_store.h"

#include "base/numbers.h"
#include "sdk/core/logger.h"

namespace Corvane {

static constexpr const char* storeTag = "ZINTERA-ANALYTICS BatchStore";
static constexpr std::string_view extension = ".batch";

BatchStore::BatchStore(MountPoint files, size_t capacity) : _files(std::move(files)), _capacity(capacity) {
    for (auto& name : _files.GetFiles()) {
        auto number = name.View().ends_with(extension)
            ? ParseNumber<int64_t>(name.View().substr(0, name.Size() - extension.size()))
            : std::nullopt;
        if (!number) continue;
        _batches[name];
        _last = std::max(_last, *number);
    }
}

std::optional<Text> BatchStore::NextId() {
    std::lock_guard hold(_lock);
    if (!_open || _batches.size() >= _capacity) return {};
    constexpr size_t digitCount = 12;  // so that the ids are sorted by their numbers
    auto number = std::to_string(++_last);
    return Concat(std::string(digitCount - std::min(number.size(), digitCount), '0'), number, extension);
}

// Writes the file without holding the lock, so that other threads don't have to wait for the disk.
void BatchStore::Persist(const Bytes& batch) {
    const auto id = NextId();
    if (!id) return;
    Bytes refused;
    try {
        _files.WriteAllBytes(*id, batch);
    } catch (const IoError& failure) {
        QDLogger::LogError(
            Concat("Unable to persist event batch because the disk is full or no longer writable: ",
                failure.what()),
            storeTag);
        refused = batch;
    }
    std::lock_guard hold(_lock);
    if (_open) {
        _batches[*id] = std::move(refused);
    } else {
        // The store was closed while the file was being written.
        Erase(*id);
    }
}

std::optional<Text> BatchStore::Oldest() const {
    std::lock_guard hold(_lock);
    return _batches.empty() ? std::nullopt : std::optional(_batches.begin()->first);
}

size_t BatchStore::Count() const {
    std::lock_guard hold(_lock);
    return _batches.size();
}

Bytes BatchStore::Get(const Text& id) const {
    std::lock_guard hold(_lock);
    auto found = _batches.find(id);
    if (found == _batches.end()) return {};
    if (!found->second.empty()) return found->second;
    try {
        return _files.ReadAllBytes(id);
    } catch (const IoError& failure) {
        QDLogger::LogError(
            Concat("Failed to load raw saved batch id [", id, "]: ", failure.what()), storeTag);
        return {};
    }
}

void BatchStore::Erase(const Text& id) {
    try {
        _files.DeleteFile(id);
    } catch (const IoError& failure) {
        QDLogger::LogError(Concat("Could not delete batch with id: ", id, " ", failure.what()), storeTag);
    }
}

void BatchStore::Delete(const Text& id) {
    std::lock_guard hold(_lock);
    if (_batches.erase(id)) Erase(id);
}

void BatchStore::SetOpen(bool open) {
    std::lock_guard hold(_lock);
    _open = open;
    if (open) return;
    for (auto& [id, batch] : _batches) Erase(id);
    _batches.clear();
}

}
