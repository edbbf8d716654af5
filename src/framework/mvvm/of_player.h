// A base for services that keep data about the player. The data lies in one record, whose members the
// service uses as its own. When the client restarts without ending the program, it raises a
// TeardownStartEvent. After all other handlers of that event, an empty record takes the place of the old
// one, and the service's _connections end. So no service has to clear its members by hand.
//
//   struct QuestsOfPlayer {
//       std::vector<Ref<QuestModel>> _quests;
//   };
//   class QuestService final : public BaseService, OfPlayer<QuestsOfPlayer>, public IQuestService { … };
//
// Data that must survive the restart is a member of the service itself. The record also survives when the
// player tries a failed start again, because that raises no such event.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/shell/api/teardown_events.h"

namespace Harbix {

template <class PlayerData, class TeardownEvent = TeardownStartEvent>
class OfPlayer : protected PlayerData, protected virtual Subscriber {
protected:
    OfPlayer()
        : _teardownConnection(
              EventChannel::Of<TeardownEvent>().AddLast([this](const void*) { ClearPlayerData(); })) {}
    OfPlayer(const OfPlayer&) = delete;
    // Clears the record and _connections. Services may also call it themselves, for instance at the beginning
    // of Init.
    void ClearPlayerData() {
        _connections.Clear();
        [[maybe_unused]] const PlayerData last = std::exchange(static_cast<PlayerData&>(*this), PlayerData());
    }

private:
    Connection _teardownConnection;
};

}
