// What the platform's quests mean by their dates and keys. A quest that recurs has a run for each period, and each run a key.
#pragma once
#include "wire/api/records/objectives.h"
#include "spare/records/quests.h"

namespace Kindrel {

// It counts only what happens once the quest has begun; others look at what the player has.
bool IsTrackedActively(const Objective& objective);
bool RequiresActivation(const QuestDto& quest);

// when the present run began, or the first will
std::optional<DateTime> GetRecurrenceDate(const QuestDto& quest, DateTime now);

struct QuestRunKey {
    Text Quest, Milestone, Run;  // "daily@m1@20240601000000"; none without one

    static QuestRunKey Of(const Text& quest, DateTime start, const Text& milestone = nullptr);
    static std::optional<QuestRunKey> Parse(const Text& key);
    Text ToText() const;
};

// A milestone from 3 to 5 stands for three: "id.0" at 3, "id.1" at 4, "id.2" at 5.
std::vector<std::pair<Text, int>> StepsOf(const QuestMilestone& milestone);
// "id" and 2 of "id.2", −1 where there is no number
std::pair<Text, int> GetMilestoneKeyAndIteratorFromIteratorKey(const Text& key);

}
