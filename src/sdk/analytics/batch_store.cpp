/*
 * Keeps serialized batches as numbered files, with an index of them in memory. The constructor
 * rebuilds the index from the files of earlier runs. Persist() reserves an id under the lock,
 * writes without it, and enters the batch afterwards, so OldestId() doesn't return a batch that is
 * still being written. Closing the store raises a count by which such a late write is recognized.
 */
#include "sdk/analytics/batch_store.h"

#include "base/numbers.h"
#include "sdk/core/logger.h"

namespace Corvane {

static constexpr const char* StoreTag = "ZINTERA-ANALYTICS BatchStore";
static constexpr std::string_view BatchExtension = ".batch";

BatchStore::BatchStore(MountPoint files, size_t capacity) : _files(std::move(files)), _capacity(capacity) {
    for (auto& name : _files.GetFiles()) {
        auto number = name.View().ends_with(BatchExtension)
            ? ParseNumber<int64_t>(name.View().substr(0, name.Size() - BatchExtension.size()))
            : std::nullopt;
        if (!number) continue;
        // An empty entry tells Get() to read the batch from its file.
        _batches[name];
        // New ids continue after the highest number found, so they don't overwrite a leftover
        // file.
        _lastNumber = std::max(_lastNumber, *number);
    }
}

std::optional<Text> BatchStore::ReserveId(int closingCount) {
    std::lock_guard hold(_lock);
    const bool isFull = _batches.size() >= _capacity;
    if (!_isOpen || closingCount != _closingCount || isFull) return {};
    constexpr size_t digitCount = 12;  // so that the ids are sorted by their numbers
    auto number = std::to_string(++_lastNumber);
    // Number 42 becomes 000000000042.batch. Without the zeros, 10 would come before 9 in the map.
    return Concat(std::string(digitCount - std::min(number.size(), digitCount), '0'), number, BatchExtension);
}

// Writes the file without holding the lock, so that other threads don't have to wait for the disk.
void BatchStore::Persist(const Bytes& batch, int closingCount) {
    const auto id = ReserveId(closingCount);
    if (!id) return;
    Bytes refused;
    try {
        _files.WriteAllBytes(*id, batch);
    } catch (const IoError& failure) {
        QDLogger::LogError(
            Concat("Unable to persist event batch because the disk is full or no longer writable: ",
                failure.what()),
            StoreTag);
        refused = batch;
    }
    std::lock_guard hold(_lock);
    // SetOpen() changes the count under the same lock, so an equal count means that the index
    // hasn't been cleared since ReserveId().
    if (closingCount == _closingCount) {
        _batches[*id] = std::move(refused);
    } else {
        // The store was closed while the file was being written.
        DeleteFile(*id);
    }
}

std::optional<Text> BatchStore::OldestId() const {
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
            Concat("Failed to load raw saved batch id [", id, "]: ", failure.what()), StoreTag);
        return {};
    }
}

// The callers hold the lock. It isn't recursive, so this method must not take it again.
void BatchStore::DeleteFile(const Text& id) {
    try {
        _files.DeleteFile(id);
    } catch (const IoError& failure) {
        QDLogger::LogError(Concat("Could not delete batch with id: ", id, " ", failure.what()), StoreTag);
    }
}

void BatchStore::Delete(const Text& id) {
    std::lock_guard hold(_lock);
    if (_batches.erase(id)) DeleteFile(id);
}

void BatchStore::SetOpen(bool open) {
    std::lock_guard hold(_lock);
    _isOpen = open;
    if (open) return;
    // A batch that is being written has no entry yet, so the loop below misses it. The new count
    // makes Persist() delete its file.
    ++_closingCount;
    for (auto& [id, batch] : _batches) DeleteFile(id);
    _batches.clear();
}

}
