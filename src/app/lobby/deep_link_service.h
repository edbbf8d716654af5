// Follows links one after the other, as soon as the game can do so.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "framework/shell/api/navigation_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"

namespace Lexaro {

// Links are handled by a single routine. StartProcessing leaves it alone while it runs, so two
// links are not followed at once.
class DeepLinkService : public BaseService, public IDeepLinkService {
public:
    DeepLinkService();

    // A pause takes effect between links: the one under way is finished, and the rest stay queued
    // until SetPaused(false) starts the routine again.
    void SetPaused(bool paused) override;
    // A link that has left the queue stays pending until its arguments are taken or cleared.
    bool HasPending() const override {
        return !_queue.empty() || (_currentLink && _currentLink->IsProcessing());
    }
    Ref<DeepLinkRoute> GetDeepLink() override {
        return _currentLink && _currentLink->IsProcessing() ? _currentLink : nullptr;
    }
    Ref<DeepLinkRoute> PeekQueue() const override { return _queue.empty() ? nullptr : _queue.front(); }
    // Compares by identity, not by text, and looks only in the queue, so the current link goes on.
    void Remove(const DeepLinkRoute& link) override;
    Value::Map ConsumeReferrer() override;

protected:
    void Init() override;
    Ref<DeepLinkRoute> Activate(const Text& route, bool isNative) override;

private:
    void StartProcessing();
    Routine ProcessQueue();

    bool _isPaused = true;
    std::deque<Ref<DeepLinkRoute>> _queue;
    Ref<DeepLinkRoute> _currentLink;
    Text _ref, _subref, _trackingId;  // of the first link that had them
    Connection _linkActivated;
    Service<INavigationService> _navigation;
    RoutineHandle _processing;
    Routines _routines;
};

}
