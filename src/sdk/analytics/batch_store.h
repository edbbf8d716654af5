// Batches of events, each from the moment it is made until the collector has it: as files, so that they outlive the program.
// What the disk refuses stays in memory. Any thread.
#pragma once
#include "platform/foundation/api/layers.h"
#include "sdk/core/mount_point.h"

namespace Corvane {

class BatchStore {
public:
    BatchStore(MountPoint files, size_t capacity);  // a full store takes nothing more

    void Persist(const Bytes& batch);
    std::optional<Text> Oldest() const;  // its id
    size_t Count() const;
    Bytes Get(const Text& id) const;  // empty when it cannot be read
    void Delete(const Text& id);

    // Closed it forgets everything, and takes nothing: the player does not want to be reported on.
    void SetOpen(bool open);
    bool IsOpen() const { return _open; }  // at once, whatever the disk is doing

private:
    std::optional<Text> NextId();  // none: it takes nothing
    void Erase(const Text& id);

    mutable std::mutex _lock;
    MountPoint _files;
    size_t _capacity;
    std::map<Text, Bytes> _batches;  // by id, ascending with their age; empty for what is a file
    int64_t _last = 0;
    std::atomic<bool> _open = true;
};

}
