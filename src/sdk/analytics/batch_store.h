// Stores batches of events until the collector has received them. The batches are files, so they survive
// the end of the program. If a file can't be written, its batch stays in memory. Thread-safe.
#pragma once
#include "platform/foundation/api/layers.h"
#include "sdk/core/mount_point.h"

namespace Corvane {

class BatchStore {
public:
    BatchStore(MountPoint files, size_t capacity);  // a full store ignores new batches

    // `closingCount` is what ClosingCount() returned after the events were recorded. If the store has been
    // closed since then, it ignores the batch, even if it is open again.
    void Persist(const Bytes& batch, int closingCount);
    std::optional<Text> OldestId() const;  // the id of the oldest batch
    size_t Count() const;
    Bytes Get(const Text& id) const;  // empty if the batch can't be read
    void Delete(const Text& id);

    // If the player refuses analytics, the store is closed. It then deletes all batches and ignores new ones.
    void SetOpen(bool open);
    bool IsOpen() const { return _isOpen; }  // doesn't wait for the disk
    int ClosingCount() const { return _closingCount; }  // how often the store has been closed

private:
    std::optional<Text> ReserveId(int closingCount);  // empty if the store doesn't take the batch
    void DeleteFile(const Text& id);

    mutable std::mutex _lock;
    MountPoint _files;
    size_t _capacity;
    std::map<Text, Bytes> _batches;  // by id, the oldest first; empty if the batch is a file
    int64_t _lastNumber = 0;
    std::atomic<bool> _isOpen = true;
    std::atomic<int> _closingCount = 0;
};

}
