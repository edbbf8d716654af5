/*
 * Watches for signs that the disk can't be written to and warns the player until it can. Refused
 * storage, a lost connection and certain server failures all lead to one routine, which checks the
 * disk itself before it says anything. It repeats check and dialog until the check succeeds, then
 * flushes the local storage.
 */
#include "app/popups/disk_watch.h"

#include "base/awaited.h"
#include "engine/device.h"
#include "engine/dialog.h"
#include "framework/assets/api/localizable_string.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/network/api/network_events.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/local_storage.h"
#include "rules/board/api/lexaro_errors.h"

namespace Lexaro {

using Engine::Device, Engine::DiskState;

DiskWatch::DiskWatch() {
    auto checkDisk = [this](bool isFull = false) {
        // One warning routine runs at a time, so a burst of failures doesn't stack dialogs.
        // Reports that arrive meanwhile are dropped, including the news that the disk is full.
        if (!_warning.IsRunning()) _warning = _routines.Start(WarnUntilWritable(isFull));
    };
    _connections +=
        DomainEvents::RegisterDomainEventHandler<StorageRefusedEvent>([checkDisk](auto&) { checkDisk(); });
    // The game server saves to the same disk. When it can't, it may report a full disk or some other failure,
    // or stop answering.
    _connections += DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([checkDisk](auto& e) {
        if (!e.IsOnline) checkDisk();
    });
    _connections +=
        Service<HarbixNetworkRequestFactory>()->OnRequestFailure.Connect([checkDisk](auto failure) {
            // A full disk is told apart from the general failures because the routine believes
            // this report even when its own check finds nothing wrong.
            const bool isFull = LexaroErrors::General::DiskFull.Is(failure.Error);
            const bool hasFailed = Errors::General::InternalServerError.Is(failure.Error) ||
                Errors::General::ServiceUnavailable.Is(failure.Error);
            if (isFull || hasFailed) checkDisk(isFull);
        });
}

Routine DiskWatch::WarnUntilWritable(bool isReportedFull) {
    for (;;) {
        // The check runs on a worker, so a slow disk doesn't hold up the code that started this
        // routine.
        DiskState state = co_await Worker([] { return Device::CheckDisk(); });
        // The server's report counts only once: after the first warning, the player may have made room.
        const bool wasReportedFull = std::exchange(isReportedFull, false);
        // If the server reports a full disk and the check says Good, the first round still warns.
        // In the second round the flag is false, so Good ends the loop.
        if (wasReportedFull && state == DiskState::Good) state = DiskState::Full;
        if (state == DiskState::Good) break;
        const bool isFull = state == DiskState::Full;
        const LocalizableString title = isFull ? "DISK_FULL_TITLE"_text : "DISK_LOCKED_TITLE"_text;
        const LocalizableString message = isFull ? "DISK_FULL_MESSAGE"_text : "DISK_LOCKED_MESSAGE"_text;
        // For a disk that is locked, the data folder is added on a line of its own, so the player
        // can see which place is meant.
        const std::string folder = isFull ? "" : Concat('\n', Device::PathToShow(Device::DataFolder()));
        Awaited<std::optional<size_t>> answered;
        Engine::Dialog::Show(title.Localize(), Concat(message.Localize(), folder),
            {"DISK_GO_ON"_text.Localize()}, answered.Callback());
        // Without this wait the loop would check again at once and open dialog after dialog.
        co_await answered;
    }
    // Also reached when the first check finds the disk in order and no dialog was shown.
    Service<LocalStorage>()->FlushInBackground();
}

}
