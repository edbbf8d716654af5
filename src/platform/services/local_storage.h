// Saves records on this device, each in its own file. The files are scrambled, so that they can't be read in
// an editor.
//
// What was saved can be read at once. Another thread writes it to the disk a moment later, in the order in
// which it was last saved. Each file is replaced as a whole, so it always contains something that was saved
// to it.
#pragma once
#include "base/answer.h"
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/api/serializer.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/job_queue.h"

namespace Kindrel {

struct StorageRefusedEvent {};  // nothing can be written to the disk; what was saved waits in memory

class LocalStorage {
public:
    using Path = std::filesystem::path;

    LocalStorage();
    ~LocalStorage() { FlushToDisk(); }

    void SetMaxFileBytes(size_t bytes);  // larger files are deleted and count as missing

    // T is a Ref to a record, or another type that a record's field can have. T{} stands for a file that is
    // missing or can't be read.
    template <class T>
    void SaveObject(const Path& file, const T& object) {
        Save(file, _serializer->Serialize(object));
    }
    template <class T>
    T GetObject(const Path& file) const {
        return Load<T>(*_disk, *_serializer.Get(), file);
    }
    template <class T>
    void GetObjectAsync(const Path& file, Answer<T> callback) const;
    void DeleteObject(const Path& file);
    bool Exists(const Path& file) const;

    // Writes everything to the disk that isn't there yet, and returns when this is done or has failed.
    void FlushToDisk();
    void FlushInBackground();  // tries again after a StorageRefusedEvent
    // Drops what isn't on the disk yet, for the files that match `condition`.
    void DropUnsaved(const Function<bool(const Path& file)>& condition);

private:
    struct Disk;
    static std::optional<Bytes> Read(Disk& disk, const Path& file);
    static void LogUnreadable(const Path& file, const std::exception& failure);
    template <class T>
    static T Load(Disk& disk, ISerializer& serializer, const Path& file);
    void Save(const Path& file, Bytes content);
    void QueueWrite(const Path& file, std::shared_ptr<const Bytes> content);  // null deletes the file

    std::shared_ptr<Disk> _disk;  // shared with the threads that read and write
    JobQueue _writeJobs;  // runs on one thread, however much there is to save
    Service<ISerializer> _serializer;
    Connection _shutdownConnection;
};

template <class T>
T LocalStorage::Load(Disk& disk, ISerializer& serializer, const Path& file) {
    try {
        if (auto content = Read(disk, file)) return serializer.Deserialize<T>(*content);
    } catch (const std::exception& failure) {
        LogUnreadable(file, failure);
    }
    return T{};
}

template <class T>
void LocalStorage::GetObjectAsync(const Path& file, Answer<T> callback) const {
    RunOnPool([disk = _disk, serializer = _serializer.Get(), file, callback = std::move(callback)]() mutable {
        MainThread::Post([callback = std::move(callback), object = Load<T>(*disk, *serializer, file)] {
            callback(object);
        });
    });
}

}
