// Records in files of their own, scrambled so that no editor shows them.
//
// What was saved can be read at once. The disk gets it a moment later, from another thread, whole or not at all: a file always
// reads back as something that was saved to it. What was saved later is never there without what was saved before it.
#pragma once
#include "base/answer.h"
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/api/serializer.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/job_queue.h"

namespace Kindrel {

struct StorageRefusedEvent {};  // the disk takes nothing: what is to be saved waits

class LocalStorage {
public:
    using Path = std::filesystem::path;

    LocalStorage();
    ~LocalStorage() { Finish(); }

    void SetFilePersistenceMaximumBytesSize(size_t bytes);  // a larger file counts as missing and is deleted

    // A Ref to a record, or whatever else a record's field can hold. T{} stands for a file that is missing or can't be read.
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

    // returns when everything is on the disk, where no end of the program can take it away, or the disk refuses
    void Finish();
    void SaveWhatWaits();  // after the disk has refused
    void DropWhatWaits(const Function<bool(const Path& file)>& condition);

private:
    struct Disk;
    static std::optional<Bytes> Read(Disk& disk, const Path& file);
    static void LogUnreadable(const Path& file, const std::exception& failure);
    template <class T>
    static T Load(Disk& disk, ISerializer& serializer, const Path& file);
    void Save(const Path& file, Bytes content);
    void Put(const Path& file, std::shared_ptr<const Bytes> content);  // none: the file is to go

    std::shared_ptr<Disk> _disk;  // shared with the threads that read and write
    JobQueue _writing;  // takes one thread, however much there is to save
    Service<ISerializer> _serializer;
    Connection _shuttingDown;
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
