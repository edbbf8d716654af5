// The interface to the daily puzzle, for features that show its state or lead to it.
#pragma once
#include "base/date_time.h"
#include "base/enum_names.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

// From where the player has opened the puzzle, for analytics.
enum class DailyPuzzleCreationFunnel : int32_t { None, RightAlertSpot, EndOfTurnTray, EventsLobby, Deeplink };
ENUM_NAMES(DailyPuzzleCreationFunnel, None, RightAlertSpot, EndOfTurnTray, EventsLobby, Deeplink)

// Raised when the lobby may have to show another state of the puzzle.
struct DailyPuzzleDataUpdated : SingletonEvent<DailyPuzzleDataUpdated> {};
struct DailyPuzzleClosedEvent : SingletonEvent<DailyPuzzleClosedEvent> {};    // the puzzle is being closed
struct DailyPuzzleExpiredEvent : SingletonEvent<DailyPuzzleExpiredEvent> {};  // the puzzle's day is over
// A reminder of the next puzzle has been scheduled.
struct DailyPuzzleLocalNotificationSetEvent : SingletonEvent<DailyPuzzleLocalNotificationSetEvent> {};

// NEW: the player hasn't opened today's puzzle yet.
enum class DailyPuzzleState : int32_t { NEW = 0, ONGOING = 1, COMPLETED = 2 };
ENUM_NAMES(DailyPuzzleState, NEW, ONGOING, COMPLETED)

class IDailyPuzzleService : public virtual IBaseService {
public:
    virtual bool IsReadyAndEnabled() const = 0;
    virtual bool IsDayCompleted() const = 0;
    virtual DailyPuzzleState State() const = 0;
    // When the day ends, for the countdown in the lobby. Empty if there is nothing to count down to.
    virtual std::optional<DateTime> CountdownEnd() const = 0;
    virtual int GetCalendarRewardsPendingToClaim() const = 0;
    // Whether a reminder of the next puzzle is scheduled. It mentions the new daily chests, too.
    virtual bool IsLocalNotificationSet() const = 0;

    // A player who solves the puzzle gets one of the daily point chests twice.
    virtual int ExtraDPCIndex() const = 0;  // the index of that chest, or -1
    // Whether the player has solved the puzzle, and can still open that chest.
    virtual bool IsDPCAvailable() const = 0;

    virtual void GoToGame(DailyPuzzleCreationFunnel funnel) = 0;
};

}
