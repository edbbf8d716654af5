// The client's root component: it lasts through all scenes, and what the client does in every frame hangs on it. The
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
    // What lies over every scene, from back to front as the screen file orders them.
    Weak<Node> popupsCanvas, tooltipCanvas, ftueCanvas, toastCanvas;
    static void Describe(PartFields& f);

    static Main* Instance();  // null before the start and after the end
    static Signal<>& OnUpdate();  // every frame, after the clock

    // The player leaves: the program ends, unless the server's settings want the window only to go out of the way.
    static void Quit();

    // After the last frame: everything static goes, in order. Whoever keeps files or connections ends them first.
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
