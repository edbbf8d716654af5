// Wipes what the client has stored on this device: when it is told to, or when it does not get through its start any more.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class ClearCacheService : public BaseService {
public:
    void Clear(bool playerPrefsToo);
    void ClearDisk();  // who is signed in stays
    void ClearBundles();

protected:
    void Init() override;

private:
    Connections _commands;
};

// Counts the starts since the last one that came to its end. After too many the server says whether to wipe the caches.
class LoginAttemptsController {
public:
    void Increase(const Text& apiUrl, Answer<> onContinue);
    // also keeps the server's settings for the next start: this comes before them
    void LoginComplete(int userId);

private:
    Routine Ask(Text apiUrl, int attempts, Answer<> onContinue);
    Routine WatchErrors();

    Routines _routines;
};

}
