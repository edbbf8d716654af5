// The rankings of this week and the last one, either among the player's friends and opponents or in a game
// room. They are kept on this device, so that a view can show who has moved up or down since the last time.
#pragma once
#include "framework/mvvm/model_base.h"
#include "modes/api/records/arena.h"
#include "platform/foundation/api/records/errors_and_events.h"

namespace Lexaro {

using WeeklyBoards = Ref<SocialLeaderboardResponse>;

// There are two rankings for each week, Main and LiveOps.
struct WeeklyBoardsModel : ModelBase, Tracked {
    Text CacheName;
    // The rankings compare the player with friends and opponents, not with the members of a game room. The
    // view then shows the Main ranking first, and reports what the player does.
    bool IsOfCircle = false;
    int StaleSeconds = 0;  // the age at which Refresh asks for the current rankings again
    using Callback = Function<void(const WeeklyBoards&, const Ref<Error>&)>;
    // Requests rankings from the server. The period is "current" or "previous".
    Function<void(const Text& period, Callback)> SendRequest;
    // Called if the server didn't send the current rankings, and there are no older ones to show.
    Function<void(const Ref<Error>&)> OnUnavailable;
    Signal<> OnRenewed;  // the server has sent the current rankings

    // Returns the rankings on this device, or null. Apart from "current" and "previous", the period can be
    // "last", which means the current rankings before their latest update.
    WeeklyBoards CachedBoards(std::string_view period) const;
    // Whether the previous rankings have points, and the player hasn't opened them yet.
    bool IsPreviousNew() const;
    void MarkPreviousSeen();
    bool HasFailed() const { return _hasFailed; }
    void Refresh();  // asks for the rankings that are too old

private:
    void Fetch(const Text& period);
    void StoreAnswer(const Text& period, const WeeklyBoards& boards, const Ref<Error>& error);

    std::set<Text> _pendingPeriods;  // the periods for which the server hasn't answered yet
    bool _hasFailed = false;
};

void ReportWeeklyBoards(
    const char* interaction, Text button, Text entity = "", Text previousScreen = "", Text entityId = "");
void RegisterWeeklyBoards();

}
