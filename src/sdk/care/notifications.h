// Reminders and "your turn" as messages of the desktop, while the window is not in front. A click leads to their place.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "base/value.h"
#include "platform/services/api/records/client_storage.h"
#include "sdk/care/api/customer_care.h"
#include "sdk/care/api/local_notifications.h"

namespace Lexaro {

// What a notice says to the program. One of the program's own has its places at hand, one from a server has them in a message.
struct MessagePayload {
    Text DeepLink, ContentId;
    bool IsHelpshift = false, IsLocal = false;

    explicit MessagePayload(const Value::Map& data);
};

// The permission is a switch of our own, on at first. The window's title counts the games in which the player is on turn.
class PushNotificationService : public BaseService, public IPushNotificationService, public Tracked {
public:
    PushNotificationService();
    bool CanAskForPush() const override { return !IsPushEnabled(); }
    bool IsAvailable() const override { return true; }
    bool IsPushEnabled() const override;
    void SetPushEnabled(bool enabled) override;

    // Shows it unless the window is in front, or the player wants none.
    void Notify(const Text& message, const Value::Map& data);
    // What a server would have sent; this program finds it out by itself.
    static Value::Map FromServer(const Text& deepLink, const Text& contentId, const Text& origin = nullptr);

private:
    void Init() override;
    void CountGames();
    void NotifyOfGame(const Text& gameId, const std::vector<int>& opponents, const char* message);
    void Open(const Value::Map& data);
    void TellOfToken(const Text& userId);

    // games that wait for the player, with the others in them; none before they are known
    std::optional<std::map<Text, std::vector<int>>> _onTurn;
    bool _inFront = true, _hasOpened = false;  // one notice leads somewhere each time that he comes back
    Text _tokenToldOf;  // the player
    Connection _focus;
    Connections _connections;
};

// What features want to remind of at a later time, one message for each key. It is kept between runs; what falls due while
// the program is closed is dropped.
class LocalNotificationService : public BaseService, public ILocalNotificationService {
public:
    void Set(const Text& key, DateTime when, const Text& message, const Text& deepLink) override;
    void Clear(const Text& key) override;
    bool IsPlanned(const Text& key) const override { return Schedule()->Schedule.Contains(key); }
    void ClearAll() override;

private:
    void Init() override;
    Ref<LocalNotificationSchedule> Schedule() const;
    void Keep(Ref<LocalNotificationSchedule> schedule);
    void ShowDue();

    Connections _connections;
};

}
