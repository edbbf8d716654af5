// A base for services that keep data about the player. The data lies in one record, whose members the
// service uses as its own. When the client restarts without ending the program, it raises a
// TeardownStartEvent. After all other handlers of that event, an empty record takes the place of the old
// one. So no service has to clear its members by hand when the client restarts.
//
//   struct QuestsOfPlayer {
//       std::vector<Ref<QuestModel>> _quests;
//       Connections _connections;  // what Init has subscribed to
//   };
//   class QuestService final : public BaseService, OfPlayer<QuestsOfPlayer>, public IQuestService { … };
//
// Data that must survive the restart is a member of the service itself.
//
// When the player tries a failed start again, Init is called again without that event. So it must begin with
// _connections.Clear() or ClearPlayerData().
#pragma once
#include "framework/shell/api/teardown_events.h"

namespace Harbix {

template <class PlayerData, class TeardownEvent = TeardownStartEvent>
class OfPlayer : protected PlayerData {
protected:
    OfPlayer()
        : _teardownConnection(
              EventChannel::Of<TeardownEvent>().AddLast([this](const void*) { ClearPlayerData(); })) {}
    OfPlayer(const OfPlayer&) = delete;
    // Clears the record. Services may also call it themselves, for instance at the beginning of Init.
    void ClearPlayerData() {
        [[maybe_unused]] const PlayerData last = std::exchange(static_cast<PlayerData&>(*this), PlayerData());
    }

private:
    Connection _teardownConnection;
};

}
