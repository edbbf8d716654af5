// Rules for the dates and keys of the platform's quests. A recurring quest has a run in each period, and each
// run has a key.
#pragma once
#include "wire/api/records/objectives.h"
#include "spare/records/quests.h"

namespace Kindrel {

// Whether the objective counts only what happens after the quest has begun. Other objectives look at what the
// player already has.
bool IsTrackedActively(const Objective& objective);
bool RequiresActivation(const QuestDto& quest);

// The start of the current run, or of the first run if that is still to come. Empty if the quest isn't
// repeatable.
std::optional<DateTime> GetRecurrenceDate(const QuestDto& quest, DateTime now);

// The key of a quest's run, or of a milestone in it. As a text, it is "daily@20240601000000" or
// "daily@m1@20240601000000".
struct QuestRunKey {
    Text Quest, Milestone, Run;

    static QuestRunKey Of(const Text& quest, DateTime start, const Text& milestone = nullptr);
    static std::optional<QuestRunKey> Parse(const Text& key);
    Text ToText() const;
};

// The steps of a milestone, each with its key and the value that it requires. A milestone from 3 to 5 has
// three: "id.0" at 3, "id.1" at 4 and "id.2" at 5.
std::vector<std::pair<Text, int>> StepsOf(const QuestMilestone& milestone);
// Splits the key of a step: "id.2" gives "id" and 2. A key without a number gives itself and −1.
std::pair<Text, int> GetMilestoneKeyAndIteratorFromIteratorKey(const Text& key);

}
