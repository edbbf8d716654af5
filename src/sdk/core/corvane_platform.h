// Passes the events of the program's frames and window on to the SDK's services (service_behaviour.h). Its
// node survives scene changes.
#pragma once
#include "engine/component.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class CorvanePlatform : public Component {
public:
    static CorvanePlatform& Instance();  // created by the first call

    void OnStarted() override;
    void OnTick() override;
    void OnFocus(bool focused) override;
    void OnPause(bool paused) override;
    void OnQuit() override;
};

}
