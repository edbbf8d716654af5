#include "server/caretaker.h"

#include <sys/file.h>

#include "platform/foundation/clock.h"
#include "platform/foundation/log.h"
#include "server/core/database_check.h"
#include "server/core/database_copy.h"
#include "server/core/database_files.h"
#include "server/core/keep_doing.h"
#include "server/players/players.h"
#include "server/rooms.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// Returns false if a table is damaged, so that only a repair helps.
bool Caretaker::TryToCopy(const std::function<Lock()>& pause) {
    try {
        CopyDatabase(
            _file, [&](auto& fresh, auto& old) { return PutBackDamaged(_database, fresh, old, pause); });
    } catch (const DamageError& failure) {
        Log::Error(failure);
        return false;
    } catch (const std::exception& failure) {
        Log::Error(failure);
    }
    return true;
}

// The thread is started before the server listens, because the last client may be gone by then.
void Caretaker::EndWithLastClient(int clients, bool withCopy) {
    std::thread([this, clients, withCopy] {
        flock(clients, LOCK_EX);
        const auto stopped = StopAll();
        // This copy has the last moves. The router is paused already, so there is nothing to lock.
        if (withCopy) TryToCopy([] { return Lock(); });
        std::_Exit(0);
    }).detach();
}

void Caretaker::EndForRepair() {
    const auto stopped = StopAll();
    Log::Error("The database is damaged", {{"file", _file.string()}});
    SetAside(_file);
    std::_Exit(1);
}

// Waits until no player is active, because players would notice that the server is gone for a moment. It
// doesn't wait for long, though.
void Caretaker::AwaitRest() try {
    static constexpr int Rest = 30, Longest = 600, Step = 5;  // seconds
    for (int waited = 0; waited < Longest; waited += Step) {
        {
            const auto pause = _router.Pause();
            const auto last = LastVisit(_database);
            if (!last || Clock::Instance()->ServerTime() - *last > TimeSpan::FromSeconds(Rest)) return;
        }
        std::this_thread::sleep_for(std::chrono::seconds(Step));
    }
} catch (const IoError& failure) {
    // The damage may prevent reading the last visit. Then the repair begins at once.
    Log::Error(failure);
}

void Caretaker::Tidy() {
    // A repair needs space for this many files of the same size. If there is less, this server goes
    // on, because the next one couldn't start.
    static constexpr int Copies = 3;
    bool isWhole;
    {
        // This takes a second for 5000 long games. Requests don't have to wait for it.
        std::lock_guard hold(_copying);
        isWhole = TryToCopy([this] { return _router.Pause(); });
    }
    if (!isWhole && fs::space(_file.parent_path()).available > Copies * fs::file_size(_file)) {
        AwaitRest();
        EndForRepair();
    }
    // This comes last, because it fails if an index is damaged. The copy has rebuilt such indexes.
    _router.ForgetOldAnswers();
}

// `isDue`: the first copy is made at once. This isn't necessary if nobody has played yet.
void Caretaker::KeepTidy(bool isDue) {
    static constexpr double Hour = 3600, Soon = 1;
    // The work slows down requests. So each pause is at least a hundred times as
    // long as the work before.
    static constexpr int Rest = 100;
    KeepDoing(
        Hour,
        [this, isDue]() mutable {
            if (std::exchange(isDue, true)) Tidy();
        },
        Rest);
    KeepDoing(
        Soon,
        [this] {
            auto pause = _router.Pause();
            const bool isNeeded = std::exchange(_database.hasMetDamage, false);
            pause.unlock();
            if (isNeeded) Tidy();
        },
        Rest);
}

void Caretaker::Begin(std::shared_future<bool> isDamaged, bool hasBeenPlayed) {
    std::thread([this, isDamaged = std::move(isDamaged), hasBeenPlayed] {
        // Unless the router is read-only, main() has checked or repaired the database already.
        if (isDamaged.get() && _router.isReadOnly && !MendIndexes(_file)) EndForRepair();
        _router.isReadOnly = false;
        KeepTidy(hasBeenPlayed);
    }).detach();
}

}
