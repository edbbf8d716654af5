#include "platform/services/local_storage.h"

#include "base/files.h"
#include "engine/device.h"
#include "framework/mvvm/main.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/foundation/storage_names.h"

namespace Kindrel {

struct LocalStorage::Disk {
    using Content = std::shared_ptr<const Bytes>;  // null: the file has to be deleted

    std::mutex lock;
    // What isn't on the disk yet, in the order in which it was last saved.
    OrderedMap<std::string, Content> unsaved;
    std::mutex writing;  // held while writing, so that older content never replaces newer content
    std::atomic<size_t> maximumSize = 10 << 20;
    std::atomic<bool> isDue = false;     // WriteUnsaved will run soon on another thread
    std::atomic<bool> isEnding = false;  // the program ends, so every file is written at once

    void WriteUnsaved();
    bool Write(const std::string& file, const Content& content) const;  // false if the disk takes nothing
    bool IsFileSizeOutOfBounds(const std::string& file, size_t size) const;  // if so, also logs an error
};

// ---- Saving ----

void LocalStorage::Save(const Path& file, Bytes content) {
    Obfuscate(content);
    Put(file, std::make_shared<const Bytes>(std::move(content)));
}

void LocalStorage::DeleteObject(const Path& file) {
    Put(file, nullptr);
}

void LocalStorage::Put(const Path& file, std::shared_ptr<const Bytes> content) {
    {
        std::lock_guard hold(_disk->lock);
        // A file that is saved again moves to the end. SuperFreshValue relies on this, because its envelope
        // must not reach the disk before the value.
        _disk->unsaved.Remove(file);
        _disk->unsaved.Add(file, std::move(content));
    }
    if (_disk->isEnding) return Finish();
    SaveWhatWaits();
}

void LocalStorage::SaveWhatWaits() {
    if (_disk->isDue.exchange(true)) return;
    _writing.Add([disk = _disk] {
        disk->isDue = false;
        disk->WriteUnsaved();
    });
}

void LocalStorage::DropWhatWaits(const Function<bool(const Path& file)>& condition) {
    std::lock_guard one(_disk->writing);  // waits for the file that is being written
    std::lock_guard hold(_disk->lock);
    for (auto& file : _disk->unsaved.Keys()) {
        if (condition(file)) _disk->unsaved.Remove(file);
    }
}

void LocalStorage::Finish() {
    _disk->WriteUnsaved();
}

void LocalStorage::Disk::WriteUnsaved() {
    std::lock_guard one(writing);
    std::unique_lock hold(lock);
    while (!unsaved.Empty()) {
        auto [file, content] = *unsaved.begin();
        hold.unlock();
        if (!Write(file, content)) {
            return MainThread::Post([] { DomainEvents::Raise(StorageRefusedEvent{}); });
        }
        hold.lock();
        // If the file was saved again in the meantime, the new content stays in the list.
        if (unsaved.Get(file) == content) unsaved.Remove(file);
    }
}

bool LocalStorage::Disk::Write(const std::string& file, const Content& content) const {
    if (content && !IsFileSizeOutOfBounds(file, content->size())) {
        if (WriteFile(file, *content)) return true;
        Log::Error("Error writing to LocalStorage", {{"file", file}});
        if (Engine::Device::Disk() != Engine::DiskState::Good) return false;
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
        std::lock_guard hold(_disk->lock);
        if (auto* content = _disk->unsaved.Find(file)) return *content != nullptr;
    }
    std::error_code missing;
    return std::filesystem::is_regular_file(file, missing);
}

std::optional<Bytes> LocalStorage::Read(Disk& disk, const Path& file) {
    std::optional<Bytes> content;
    std::unique_lock hold(disk.lock);
    if (auto* unsaved = disk.unsaved.Find(file)) {
        if (*unsaved) content = **unsaved;
    } else {
        hold.unlock();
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
    if (size <= maximumSize) return false;
    Log::Error("Found too big object in cache", {{"file", file}, {"bytes", size}});
    return true;
}

void LocalStorage::LogUnreadable(const Path& file, const std::exception& failure) {
    Log::WithDimension("file", file.string()).Error(failure);
}

// ---- Beginning and end ----

LocalStorage::LocalStorage() : _disk(std::make_shared<Disk>()) {
    _shuttingDown = Harbix::Main::ShuttingDown().Connect([this] {
        _disk->isEnding = true;
        Finish();
    });
}

void LocalStorage::SetFilePersistenceMaximumBytesSize(size_t bytes) {
    _disk->maximumSize = bytes;
}

}
