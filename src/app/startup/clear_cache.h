// Deletes what the client has stored on this device: on request, or after too many failed starts, if the
// server agrees.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class ClearCacheService : public BaseService {
public:
    void Clear(bool playerPrefsToo);
    void ClearDisk();  // the player stays signed in
    void ClearBundles();

protected:
    void Init() override;
};

// Counts failed starts. After too many of them, it asks the server whether to clear the caches.
class LoginAttemptsController {
public:
    // Called at the beginning of a start, which goes on when `onContinue` is called.
    void Increase(const Text& apiUrl, Answer<> onContinue);
    // Called at the end of a successful start. It also saves the settings that Increase needs the next
    // time, because the server's settings aren't loaded yet then.
    void LoginComplete(int userId);

private:
    Routine ClearCacheIfServerAgrees(Text apiUrl, int attempts, Answer<> onContinue);
    Routine SaveFirstError();

    Routines _routines;
};

}
