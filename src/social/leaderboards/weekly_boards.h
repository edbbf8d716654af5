// Two rankings of the week, and those of the week before: of the player's circle, or of a game room. They are kept on this
// device, so that a place is compared with the one of the last time.
#pragma once
#include "framework/mvvm/model_base.h"
#include "modes/api/records/arena.h"
#include "platform/foundation/api/records/errors_and_events.h"

namespace Lexaro {

using WeeklyBoards = Ref<SocialLeaderboardResponse>;

// Whose they are.
struct WeeklyBoardsModel : ModelBase, Tracked {
    Text CacheName;
    // of those he plays with: the main one comes first, and what he does there is reported
    bool IsOfCircle = false;
    int StaleSeconds = 0;  // after which they are asked for again
    // "current" or "previous"
    Function<void(const Text& period, Function<void(const WeeklyBoards&, const Ref<Error>&)>)> Ask;
    Function<void(const Ref<Error>&)> OnUnavailable;  // and there are none from before, either
    Signal<> OnRenewed;  // the current ones have come from the server

    // and "last", the current ones as they were the last time, "seen", the previous ones that he has opened
    WeeklyBoards Kept(std::string_view period) const;
    bool IsPreviousNew() const;  // until he has opened them
    void MarkPreviousSeen();
    bool HasFailed() const { return _hasFailed; }
    void Refresh();  // those that are too old

private:
    void Fetch(const Text& period);
    void Take(const Text& period, const WeeklyBoards& boards, const Ref<Error>& error);

    std::set<Text> _awaited;
    bool _hasFailed = false;
};

void ReportWeeklyBoards(
    const char* interaction, Text button, Text entity = "", Text previousScreen = "", Text entityId = "");
void RegisterWeeklyBoards();

}
