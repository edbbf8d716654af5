// Toasts about what the server tells of: the player's rooms, gifts, and whatever its rules have to say.
#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

struct GamePostedEvent;
struct LexaroSitAndGoEndEvent;

bool IsAwaitedElsewhere(const Text& gameId);  // the player is on turn there, and hasn't that match before him

class NewsToasts {
public:
    NewsToasts();

private:
    void OnRoomOver(const LexaroSitAndGoEndEvent& event);
    void OnLostPlacement(int tierId);
    void OnLatePost(const GamePostedEvent& event);  // of a round that was played without a connection
    void QueueRuled();
    void AwaitLastMinute(Base::DateTime after);  // of his clock, in a match that he isn't at

    Kindrel::TickerTimeout _lastMinute;
    std::optional<Base::DateTime> _lastRuled;
    Base::Connections _connections;
};

}
