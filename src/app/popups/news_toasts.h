// Creates toasts about news from the server: arenas, moves that were lost, gifts, clocks that run out, and
// the toasts that the server's rules define.
#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

struct GamePostedEvent;
struct LexaroSitAndGoEndEvent;

// Whether it is the player's turn in this match, while the player is somewhere else.
bool IsOwnTurnElsewhere(const Text& gameId);

class NewsToasts {
public:
    NewsToasts();

private:
    void OnRoomOver(const LexaroSitAndGoEndEvent& event);
    void OnLostPlacement(int tierId);
    void OnOfflineMovesPosted(const GamePostedEvent& event);  // for a round that was played offline
    void QueueRuleToasts();                              // queues the toasts of the server's rules
    // Waits for the next moment after this time at which a toast has to warn of the player's running clock in
    // some match. Most turns have two: when the clock has run for half a minute, and when the last minute
    // begins.
    void ScheduleClockWarning(Base::DateTime after);

    Kindrel::TickerTimeout _clockWarning;
    std::optional<Base::DateTime> _ruleToastsQueuedAt;
    Base::Connections _connections;
};

}
