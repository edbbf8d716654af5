// Locks files by name, so that only one user at a time works with a file.
//
//   // The callback is called once the file is free. The file stays locked until `lock` is destroyed.
//   _files.RequestFileLock("winter", [](FileLocker::Lock lock) { … });
#pragma once
#include <set>

#include "base/answer.h"
#include "base/routine.h"
#include "base/text.h"

namespace Kindrel {
using namespace Base;

class FileLocker : public Tracked {
public:
    class Lock {
    public:
        Lock() = default;
        Lock(FileLocker& locker, Text key) : _locker(&locker), _key(std::move(key)) { locker.LockItem(_key); }
        Lock(Lock&& other) noexcept
            : _locker(std::exchange(other._locker, nullptr)), _key(std::move(other._key)) {}
        Lock& operator=(Lock&& other) noexcept {
            std::swap(_locker, other._locker);
            std::swap(_key, other._key);
            return *this;
        }
        ~Lock() {
            if (_locker) _locker->ReleaseLock(_key);
        }

    private:
        Weak<FileLocker> _locker;
        Text _key;
    };

    bool IsItemLocked(const Text& key) const { return _locked.contains(key); }
    void LockItem(const Text& key) { _locked.insert(key); }
    void ReleaseLock(const Text& key) { _locked.erase(key); }
    void RequestFileLock(const Text& key, Function<void(Lock)> callback) {
        _routines.Start(Wait(key, std::move(callback)));
    }

private:
    Routine Wait(Text key, Function<void(Lock)> callback) {
        co_await Until([this, key] { return !IsItemLocked(key); });
        callback(Lock(*this, key));
    }
    std::set<Text> _locked;
    Routines _routines;
};

}
