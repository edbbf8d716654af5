// What a service knows of its player, in one record that goes with him. A soft restart puts an empty one in its place, once
// everybody has heard of it; so nobody clears members by hand. The service uses the record's members as its own.
//
//   struct QuestsOfPlayer {
//       std::vector<Ref<QuestModel>> _quests;
//       Connections _connections;  // whatever Init listens to ends with him, and begins anew with the next
//   };
//   class QuestService final : public BaseService, OfPlayer<QuestsOfPlayer>, public IQuestService { … };
//
// What shall outlast him stands beside it, in the service itself.
#pragma once
#include "framework/shell/api/teardown_events.h"

namespace Harbix {

template <class Known, class End = TeardownStartEvent>
class OfPlayer : protected Known {
protected:
    OfPlayer() : _end(EventChannel::Of<End>().AddLast([this](const void*) { Forget(); })) {}
    OfPlayer(const OfPlayer&) = delete;
    // also for tests, or a sign-out
    void Forget() { [[maybe_unused]] const Known last = std::exchange(static_cast<Known&>(*this), Known()); }

private:
    Connection _end;
};

}
