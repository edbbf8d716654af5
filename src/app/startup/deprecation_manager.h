// Asks the server whether this version of the client may still be used. Tells the player if it may not, if
// there is a newer version, or if the server is closed for maintenance.
#pragma once
#include "app/startup/version_status_service.h"
#include "base/signal.h"
#include "framework/mvvm/of_player.h"

namespace Lexaro {

struct WaitingForVersion {
    std::vector<Answer<bool>> _callbacks;  // called at the end of the check under way
};

class DeprecationManager : OfPlayer<WaitingForVersion>, public Tracked {
public:
    DeprecationManager();

    // Starts a check, unless one is under way. `callback` gets whether the client may go on. If the last
    // known status is Ok, it is called at once, otherwise at the end of the check.
    void Refresh(Answer<bool> callback = nullptr);
    bool Resolved() const { return _isResolved; }  // true after the first check

private:
    void OnLoad(const Ref<VersionStatusResponse>& newStatus);  // null: the last known status remains
    void SimulateStatus(int which);
    void ClearCacheIfRequested();
    bool ShowDialog();  // false if there is nothing to tell the player
    void Complete();
    bool IsOk() const { return _status->Status == VersionStatus::Ok; }

    Ref<VersionStatusResponse> _status = Make<VersionStatusResponse>();
    Ref<VersionStatusResponse> _simulatedStatus;  // set by the console; replaces the server's answers
    bool _isResolved = false, _hasSeenSoftDeprecation = false, _isDialogOpen = false;
    Connections _lasting;
};

}
