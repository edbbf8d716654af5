// Asks the server whether it still plays with this version of the client, and tells the player when it does not, when
// there is a newer one, or when it is closed.
#pragma once
#include "app/startup/version_status_service.h"
#include "base/signal.h"
#include "framework/mvvm/of_player.h"

namespace Lexaro {

struct WaitingForVersion {
    std::vector<Answer<bool>> _callbacks;  // of the check under way
};

class DeprecationManager : OfPlayer<WaitingForVersion>, public Tracked {
public:
    DeprecationManager();

    // Whether the client may go on: at once while nothing is known against it, but the server is asked in any case.
    void Refresh(Answer<bool> callback = nullptr);
    bool Resolved() const { return _resolved; }  // a check has come to its end

private:
    void OnLoad(const Ref<VersionStatusResponse>& news);  // none: what is known holds
    void Pretend(int which);
    void ClearCacheIfTold();
    bool ShowDialog();
    void Complete();
    bool IsOk() const { return _status->Status == VersionStatus::Ok; }

    Ref<VersionStatusResponse> _status = Make<VersionStatusResponse>();
    Ref<VersionStatusResponse> _pretended;  // by the console, in place of the server's answers
    bool _resolved = false, _seenSoftDeprecation = false, _showing = false;
    Connections _connections;
};

}
