#include "platform/services/local_storage.h"

#include "base/files.h"
#include "engine/device.h"
#include "framework/mvvm/main.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/foundation/storage_files.h"

namespace Kindrel {

struct LocalStorage::Disk {
    using Content = std::shared_ptr<const Bytes>;  // null: the file has to be deleted

    std::mutex unsavedMutex;
    // What isn't on the disk yet, in the order in which it was last saved.
    OrderedMap<std::string, Content> unsavedFiles;
    std::mutex writeMutex;  // held while writing, so that older content never replaces newer content
    std::atomic<size_t> maxFileBytes = 10 << 20;
    std::atomic<bool> isWriteScheduled = false;     // WriteUnsaved will run soon on another thread
    std::atomic<bool> isEnding = false;  // the program ends, so every file is written at once

    void WriteUnsaved();
    bool TryWrite(const std::string& file, const Content& content) const;  // false if the disk takes nothing
    bool IsFileSizeOutOfBounds(const std::string& file, size_t size) const;  // if so, also logs an error
};

// ---- Saving ----

void LocalStorage::Save(const Path& file, Bytes content) {
    Obfuscate(content);
    QueueWrite(file, std::make_shared<const Bytes>(std::move(content)));
}

void LocalStorage::DeleteObject(const Path& file) {
    QueueWrite(file, nullptr);
}

void LocalStorage::QueueWrite(const Path& file, std::shared_ptr<const Bytes> content) {
    {
        std::lock_guard unsavedLock(_disk->unsavedMutex);
        // A file that is saved again moves to the end. SuperFreshValue relies on this, because its envelope
        // must not reach the disk before the value.
        _disk->unsavedFiles.Remove(file);
        _disk->unsavedFiles.Add(file, std::move(content));
    }
    if (_disk->isEnding) return FlushToDisk();
    FlushInBackground();
}

void LocalStorage::FlushInBackground() {
    if (_disk->isWriteScheduled.exchange(true)) return;
    _writeJobs.Add([disk = _disk] {
        disk->isWriteScheduled = false;
        disk->WriteUnsaved();
    });
}

void LocalStorage::DropUnsaved(const Function<bool(const Path& file)>& condition) {
    std::lock_guard writeLock(_disk->writeMutex);  // waits for the file that is being written
    std::lock_guard unsavedLock(_disk->unsavedMutex);
    for (auto& file : _disk->unsavedFiles.Keys()) {
        if (condition(file)) _disk->unsavedFiles.Remove(file);
    }
}

void LocalStorage::FlushToDisk() {
    _disk->WriteUnsaved();
}

void LocalStorage::Disk::WriteUnsaved() {
    std::lock_guard writeLock(writeMutex);
    std::unique_lock unsavedLock(unsavedMutex);
    while (!unsavedFiles.Empty()) {
        auto [file, content] = *unsavedFiles.begin();
        unsavedLock.unlock();
        if (!TryWrite(file, content)) {
            return MainThread::Post([] { DomainEvents::Raise(StorageRefusedEvent{}); });
        }
        unsavedLock.lock();
        // If the file was saved again in the meantime, the new content stays in the list.
        if (unsavedFiles.Get(file) == content) unsavedFiles.Remove(file);
    }
}

bool LocalStorage::Disk::TryWrite(const std::string& file, const Content& content) const {
    if (content && !IsFileSizeOutOfBounds(file, content->size())) {
        if (WriteFile(file, *content)) return true;
        Log::Error("Error writing to LocalStorage", {{"file", file}});
        if (Engine::Device::CheckDisk() != Engine::DiskState::Good) return false;
        // Other files can be written. Tries once more, in case the disk was full only for a moment.
        WriteFile(file, *content);
        return true;
    }
    std::error_code failure;
    std::filesystem::remove(file, failure);
    if (failure) {
        Log::Error("Failed to delete object at filePath", {{"file", file}, {"failure", failure.message()}});
    }
    return true;
}

// ---- Reading ----

bool LocalStorage::Exists(const Path& file) const {
    {
        std::lock_guard unsavedLock(_disk->unsavedMutex);
        if (auto* content = _disk->unsavedFiles.Find(file)) return *content != nullptr;
    }
    std::error_code missing;
    return std::filesystem::is_regular_file(file, missing);
}

std::optional<Bytes> LocalStorage::Read(Disk& disk, const Path& file) {
    std::optional<Bytes> content;
    std::unique_lock unsavedLock(disk.unsavedMutex);
    if (auto* unsavedContent = disk.unsavedFiles.Find(file)) {
        if (*unsavedContent) content = **unsavedContent;
    } else {
        unsavedLock.unlock();
        content = ReadFile(file);
        if (content && disk.IsFileSizeOutOfBounds(file, content->size())) {
            std::error_code failure;
            std::filesystem::remove(file, failure);
            return std::nullopt;
        }
    }
    if (content) Obfuscate(*content);
    return content;
}

bool LocalStorage::Disk::IsFileSizeOutOfBounds(const std::string& file, size_t size) const {
    if (size <= maxFileBytes) return false;
    Log::Error("Found too big object in cache", {{"file", file}, {"bytes", size}});
    return true;
}

void LocalStorage::LogUnreadable(const Path& file, const std::exception& failure) {
    Log::WithDimension("file", file.string()).Error(failure);
}

// ---- Beginning and end ----

LocalStorage::LocalStorage() : _disk(std::make_shared<Disk>()) {
    _shutdownConnection = Harbix::Main::ShuttingDown().Connect([this] {
        _disk->isEnding = true;
        FlushToDisk();
    });
}

void LocalStorage::SetMaxFileBytes(size_t bytes) {
    _disk->maxFileBytes = bytes;
}

}
