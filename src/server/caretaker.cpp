#include "server/caretaker.h"

#include <sys/file.h>
#include <unistd.h>

#include "platform/foundation/clock.h"
#include "platform/foundation/log.h"
#include "server/core/database_check.h"
#include "server/core/database_copy.h"
#include "server/core/database_files.h"
#include "server/core/repeated_task.h"
#include "server/players/players.h"
#include "server/features.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// Returns false if a table is damaged, so that only a repair helps.
bool Caretaker::TryToCopy(const std::function<Lock()>& pauseRouter) {
    try {
        CopyDatabase(_file, [&](auto& fresh, auto& old) {
            return RestoreDamagedRecords(_database, fresh, old, pauseRouter);
        });
    } catch (const DamageError& failure) {
        Log::Error(failure);
        return false;
    } catch (const std::exception& failure) {
        Log::Error(failure);
    }
    return true;
}

// SQLite's log may hold changes that the database doesn't have yet. If a backup program then puts back an
// earlier database, SQLite would add them to that one. So the log is written into the database, and emptied.
void Caretaker::EmptyLog() try {
    _database.Run("PRAGMA wal_checkpoint(TRUNCATE)");
} catch (const std::exception& failure) {
    Log::Error(failure);
}

// The thread is started before the server listens, because the last client may be gone by then.
void Caretaker::EndWithLastClient(int clientsLock, bool withCopy) {
    std::thread([this, clientsLock, withCopy] {
        if (TEMP_FAILURE_RETRY(flock(clientsLock, LOCK_EX)) != 0) {
            // Clients may still be running, so the server goes on.
            return Log::Error("Can't find out when the last client has gone");
        }
        const auto locks = StopCopiesAndRequests();
        if (withCopy) {
            EmptyLog();
            // This copy has the last moves. The router is paused already, so there is nothing to lock.
            TryToCopy([] { return Lock(); });
        }
        std::_Exit(0);
    }).detach();
}

void Caretaker::EndServerForRepair() {
    const auto locks = StopCopiesAndRequests();
    Log::Error("The database is damaged", {{"file", _file.string()}});
    RenameToDamaged(_file);
    std::_Exit(1);
}

// Waits until no player is active, because players would notice that the server is gone for a moment. It
// doesn't wait for long, though.
void Caretaker::WaitUntilPlayersRest() try {
    static constexpr int IdleSeconds = 30, MaxWaitSeconds = 600, StepSeconds = 5;
    for (int waitedSeconds = 0; waitedSeconds < MaxWaitSeconds; waitedSeconds += StepSeconds) {
        {
            const auto pause = _router.Pause();
            const auto lastVisit = LastVisit(_database);
            const bool isQuiet = !lastVisit ||
                Clock::Instance()->ServerTime() - *lastVisit > TimeSpan::FromSeconds(IdleSeconds);
            if (isQuiet) return;
        }
        std::this_thread::sleep_for(std::chrono::seconds(StepSeconds));
    }
} catch (const IoError& failure) {
    // The damage may prevent reading the last visit. Then the repair begins at once.
    Log::Error(failure);
}

void Caretaker::RunMaintenance() {
    bool isIntact;
    {
        // This takes a second for 5000 long games. Requests don't have to wait for it.
        std::lock_guard hold(_copying);
        isIntact = TryToCopy([this] { return _router.Pause(); });
    }
    if (!isIntact) {
        // If there isn't enough space for a repair, this server goes on, because the next one couldn't start.
        static constexpr int FilesOfRepair = 3;  // each as large as the database
        if (fs::space(_file.parent_path()).available > FilesOfRepair * fs::file_size(_file)) {
            WaitUntilPlayersRest();
            EndServerForRepair();
        }
    }
    // This comes last, because it fails if an index is damaged. The copy has rebuilt such indexes.
    _router.DeleteOldAnswers();
}

// Returns false if one of the two files can't be read.
bool Caretaker::TryToRestoreRecords() try {
    std::lock_guard hold(_copying);
    const fs::path copy = CopyPathOf(_file);
    if (HasAccounts(copy)) RestoreDamagedRecords(_database, _file, copy, [this] { return _router.Pause(); });
    return true;
} catch (const std::exception& failure) {
    Log::Error(failure);
    return false;
}

void Caretaker::RepeatMaintenance(std::chrono::minutes copyDelay) {
    static constexpr double SecondsBetweenCopies = 3600, SecondsBetweenDamageChecks = 1;
    // The work slows down requests. So each pause is at least a hundred times as
    // long as the work before.
    static constexpr int PauseFactor = 100;
    KeepDoing(
        SecondsBetweenDamageChecks,
        [this] {
            auto pause = _router.Pause();
            const bool isNeeded = std::exchange(_database.hasFoundDamage, false);
            pause.unlock();
            if (isNeeded) RunMaintenance();
        },
        PauseFactor);
    // Damaged records can't wait for the copy: without a profile, its player can't play.
    const bool canWait = copyDelay > std::chrono::minutes(0) && TryToRestoreRecords();
    if (canWait) std::this_thread::sleep_for(copyDelay);
    KeepDoing(SecondsBetweenCopies, [this] { RunMaintenance(); }, PauseFactor);
}

void Caretaker::StartRegularWork(std::shared_future<bool> isDamaged, std::chrono::minutes copyDelay) {
    std::thread([this, isDamaged = std::move(isDamaged), copyDelay] {
        // Unless the router is read-only, main() has checked or repaired the database already.
        if (isDamaged.get() && _router.isReadOnly && !RebuildIndexes(_file)) EndServerForRepair();
        _router.isReadOnly = false;
        RepeatMaintenance(isDamaged.get() ? std::chrono::minutes(0) : copyDelay);
    }).detach();
}

}
