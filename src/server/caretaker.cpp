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

// The answer is false when a table is damaged, and only a repair helps.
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

// The last client may be gone before the server listens.
void Caretaker::EndWithLastClient(int clients, bool withCopy) {
    std::thread([this, clients, withCopy] {
        flock(clients, LOCK_EX);
        const auto stopped = StopAll();
        if (withCopy) TryToCopy([] { return Lock(); });  // the last moves, too; the router is paused already
        std::_Exit(0);
    }).detach();
}

void Caretaker::EndForRepair() {
    const auto stopped = StopAll();
    Log::Error("The database is damaged", {{"file", _file.string()}});
    SetAside(_file);
    std::_Exit(1);
}

// A repair takes the server away for a moment, and whoever plays would notice: it waits until nobody does, but not for long.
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
} catch (const IoError& failure) {  // that may be what is damaged
    Log::Error(failure);
}

void Caretaker::Tidy() {
    // a repair needs room for so many; without it, no server would start until there is some
    static constexpr int Copies = 3;
    bool isWhole;
    {
        std::lock_guard hold(_copying);  // a second for 5000 long games, and nobody waits for it
        isWhole = TryToCopy([this] { return _router.Pause(); });
    }
    if (!isWhole && fs::space(_file.parent_path()).available > Copies * fs::file_size(_file)) {
        AwaitRest();
        EndForRepair();
    }
    // last: it fails where an index is damaged, which the copy begins by making anew
    _router.ForgetOldAnswers();
}

// At once only if somebody has played: else there is nothing yet to be copied.
void Caretaker::KeepTidy(bool isDue) {
    static constexpr double Hour = 3600, Soon = 1;
    static constexpr int Rest = 100;  // it slows down others: never for more than one percent of the time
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
        if (isDamaged.get() && _router.isReadOnly && !MendIndexes(_file)) EndForRepair();
        _router.isReadOnly = false;
        KeepTidy(hasBeenPlayed);
    }).detach();
}

}
