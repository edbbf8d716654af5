// The SDK's part in the program's frames. Its node lasts through all scenes; other components of the SDK are added there:
//   CorvanePlatform::Instance().node->GetOrAdd<PushBridge>()
#pragma once
#include "engine/component.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class CorvanePlatform : public Component {
public:
    static CorvanePlatform& Instance();  // made at its first use

    void OnStarted() override;
    void OnTick() override;
    void OnFocus(bool focused) override;
    void OnPause(bool paused) override;
    void OnQuit() override;
};

}
