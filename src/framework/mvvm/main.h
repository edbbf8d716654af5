// The client's root component. It lasts through all scenes, and runs what the client does in every frame. The
// game's own main component derives from it.
#pragma once
#include "base/signal.h"
#include "engine/node.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

class INavigationService;
class ITriggerService;

class Main : public Component {
public:
    // The canvases above every scene, from back to front.
    Weak<Node> popupsCanvas, tooltipCanvas, ftueCanvas, toastCanvas;
    static void Describe(PartFields& f);

    static Main* Instance();  // null before the start and after the end
    static Signal<>& OnUpdate();  // raised in every frame, after the clock's update

    // Ends the program because the player wants to leave. If the server's settings say so, the window is only
    // minimised.
    static void Quit();

    // ShutDown is called after the last frame. It first raises ShuttingDown, so that services can close their
    // files and connections, and then ends all static objects in order.
    static Signal<>& ShuttingDown();
    static void ShutDown();

    void OnCreated() override;
    void OnTick() override;
    void OnDestroyed() override;

private:
    Service<INavigationService> _navigation;
    Service<ITriggerService> _triggers;
    Connection _settingsChanged;
};

}
