// Notifications on the desktop, such as "It's your turn!" and reminders. They appear only while the game's
// window isn't in front. A click on one opens the place in the game that it is about.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "base/value.h"
#include "platform/foundation/clock.h"
#include "platform/services/api/records/client_storage.h"
#include "sdk/care/api/customer_care.h"
#include "sdk/care/api/local_notifications.h"

namespace Lexaro {

// What a click on a notification opens. The program's own reminders have these places among their data.
// Others have them in a JSON text, as a server would send it.
struct MessagePayload {
    Text DeepLink, ContentId;
    bool IsHelpshift = false, IsLocal = false;

    explicit MessagePayload(const Value::Map& data);
};

// Notifies the player of games and answers. The player can switch notifications off; at first they are on.
// The window's title shows in how many games it is the player's turn.
class PushNotificationService : public BaseService, public IPushNotificationService, public Tracked {
public:
    PushNotificationService();
    bool CanAskForPush() const override { return !IsPushEnabled(); }
    bool IsAvailable() const override { return true; }
    bool IsPushEnabled() const override;
    void SetPushEnabled(bool enabled) override;

    // Shows a notification, unless the window is in front or the player has switched notifications off.
    void Notify(const Text& message, const Value::Map& data);
    // Makes the data that a notification from a server would have. This program creates them itself.
    static Value::Map MakeServerData(
        const Text& deepLink, const Text& contentId, const Text& origin = nullptr);

private:
    void Init() override;
    void UpdateWaitingGames();
    void UpdateTitle();
    void NotifyOfGame(
        const Text& gameId, const std::vector<int>& opponents, const char* pattern, const char* message);
    void OnClicked(const Value::Map& data);
    void ReportPushToken(const Text& userId);

    // The games in which it is the player's turn, with the opponents' ids. Empty until the games are known.
    std::optional<std::map<Text, std::vector<int>>> _waitingGames;
    bool _isInFront = true;
    // Whether the player has opened a notification since the window came to the front. Only the
    // first one leads to its place.
    bool _hasOpened = false;
    Text _tokenReportedFor;  // the player for whom the push token was reported last
    TickerTimeout _noticeRemoval;  // runs while the window is in front, until old notifications are removed
    Connection _focus;
};

// Reminders that features plan for a later time, one for each key. They are saved. What falls due while
// the program is closed is dropped.
class LocalNotificationService : public BaseService, public ILocalNotificationService {
public:
    void Set(const Text& key, DateTime when, const Text& message, const Text& deepLink,
        std::optional<DateTime> end) override;
    void Clear(const Text& key) override;
    bool IsPlanned(const Text& key) const override { return Schedule()->Schedule.Contains(key); }
    void ClearAll() override;

private:
    void Init() override;
    Ref<LocalNotificationSchedule> Schedule() const;
    void SaveSchedule(Ref<LocalNotificationSchedule> schedule);
    void ShowDueReminders();
};

}
