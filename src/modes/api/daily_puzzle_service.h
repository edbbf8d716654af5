// The daily puzzle, as far as others lead to it or tell of it.
#pragma once
#include "base/date_time.h"
#include "base/enum_names.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

// From where the player has come.
enum class DailyPuzzleCreationFunnel : int32_t { None, RightAlertSpot, EndOfTurnTray, EventsLobby, Deeplink };
ENUM_NAMES(DailyPuzzleCreationFunnel, None, RightAlertSpot, EndOfTurnTray, EventsLobby, Deeplink)

// what the lobby shows of it
struct DailyPuzzleDataUpdated : SingletonEvent<DailyPuzzleDataUpdated> {};
struct DailyPuzzleClosedEvent : SingletonEvent<DailyPuzzleClosedEvent> {};          // a visit has ended
struct DailyPuzzleExpiredEvent : SingletonEvent<DailyPuzzleExpiredEvent> {};        // the day has
struct DailyPuzzleLocalNotificationSetEvent : SingletonEvent<DailyPuzzleLocalNotificationSetEvent> {};

enum class DailyPuzzleState : int32_t { NEW = 0, ONGOING = 1, COMPLETED = 2 };  // NEW: he has not seen it yet
ENUM_NAMES(DailyPuzzleState, NEW, ONGOING, COMPLETED)

class IDailyPuzzleService : public virtual IBaseService {
public:
    virtual bool IsReadyAndEnabled() const = 0;
    virtual bool IsDayCompleted() const = 0;
    virtual DailyPuzzleState State() const = 0;
    virtual std::optional<DateTime> TimeToTell() const = 0;  // the day's end, while it matters to him
    virtual int GetCalendarRewardsPendingToClaim() const = 0;
    virtual bool IsLocalNotificationSet() const = 0;  // it tells of the new day, chests and all

    // Who solves it gets one of the day's point chests twice.
    virtual int ExtraDPCIndex() const = 0;  // which of them, from 0; -1 for none
    virtual bool IsDPCAvailable() const = 0;  // it is solved, and that chest still to be opened
    virtual void GoToGame(DailyPuzzleCreationFunnel funnel) = 0;
};

}
