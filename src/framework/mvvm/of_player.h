// A base for services that keep data about the player. The data lies in one record, whose members the
// service uses as its own. When the client restarts without ending the program, it raises a
// TeardownStartEvent. After all other handlers of that event, an empty record takes the place of the old
// one. So no service has to clear its members by hand.
//
//   struct QuestsOfPlayer {
//       std::vector<Ref<QuestModel>> _quests;
//       Connections _connections;  // ends what Init has subscribed to; the next Init subscribes again
//   };
//   class QuestService final : public BaseService, OfPlayer<QuestsOfPlayer>, public IQuestService { … };
//
// Data that must survive the restart is a member of the service itself.
#pragma once
#include "framework/shell/api/teardown_events.h"

namespace Harbix {

template <class Known, class End = TeardownStartEvent>
class OfPlayer : protected Known {
protected:
    OfPlayer() : _end(EventChannel::Of<End>().AddLast([this](const void*) { Forget(); })) {}
    OfPlayer(const OfPlayer&) = delete;
    // Clears the record. Services may also call it themselves, for instance at the beginning of Init.
    void Forget() { [[maybe_unused]] const Known last = std::exchange(static_cast<Known&>(*this), Known()); }

private:
    Connection _end;
};

}
