#include "platform/foundation/api/records/prerequisites.h"

namespace Kindrel {

const RecordType Prerequisite::record = RecordType::Of<Prerequisite>("Prerequisite", nullptr, {
    {1, "Id", &Prerequisite::Id},
}, {
    {100000, &UnknownPrerequisite::record},
    {100001, &QuestCompletedPrerequisite::record},
    {100002, &CommodityOwnedPrerequisite::record},
    {100003, &QuestGroupCompletedPrerequisite::record},
    {100004, &RandomIntervalPrerequisite::record},
    {100005, &PlayerLevelPrerequisite::record},
    {100008, &NotConnectedToFacebookPrerequisite::record},
    {100009, &NeverConnectedToFacebookPrerequisite::record},
    {100010, &NeverChangedNamePrerequisite::record},
    {100011, &OrPrerequisite::record},
    {100012, &AndPrerequisite::record},
    {100013, &QuestObjectivesCompletedPrerequisite::record},
});

const RecordType AndPrerequisite::record = RecordType::Of<AndPrerequisite>("AndPrerequisite", &Prerequisite::record, {
    {101, "Prerequisites", &AndPrerequisite::Prerequisites},
});

const RecordType CommodityOwnedPrerequisite::record = RecordType::Of<CommodityOwnedPrerequisite>("CommodityOwnedPrerequisite", &Prerequisite::record, {
    {101, "CommodityKey", &CommodityOwnedPrerequisite::CommodityKey},
    {102, "Quantity", &CommodityOwnedPrerequisite::Quantity},
});

const RecordType NeverChangedNamePrerequisite::record = RecordType::Of<NeverChangedNamePrerequisite>("NeverChangedNamePrerequisite", &Prerequisite::record, {});

const RecordType NeverConnectedToFacebookPrerequisite::record = RecordType::Of<NeverConnectedToFacebookPrerequisite>("NeverConnectedToFacebookPrerequisite", &Prerequisite::record, {});

const RecordType NotConnectedToFacebookPrerequisite::record = RecordType::Of<NotConnectedToFacebookPrerequisite>("NotConnectedToFacebookPrerequisite", &Prerequisite::record, {});

const RecordType OrPrerequisite::record = RecordType::Of<OrPrerequisite>("OrPrerequisite", &Prerequisite::record, {
    {101, "Prerequisites", &OrPrerequisite::Prerequisites},
});

const RecordType PlayerLevelPrerequisite::record = RecordType::Of<PlayerLevelPrerequisite>("PlayerLevelPrerequisite", &Prerequisite::record, {
    {101, "Level", &PlayerLevelPrerequisite::Level},
});

const RecordType QuestCompletedPrerequisite::record = RecordType::Of<QuestCompletedPrerequisite>("QuestCompletedPrerequisite", &Prerequisite::record, {
    {101, "QuestKey", &QuestCompletedPrerequisite::QuestKey},
});

const RecordType QuestGroupCompletedPrerequisite::record = RecordType::Of<QuestGroupCompletedPrerequisite>("QuestGroupCompletedPrerequisite", &Prerequisite::record, {
    {101, "Group", &QuestGroupCompletedPrerequisite::Group},
});

const RecordType QuestObjectivesCompletedPrerequisite::record = RecordType::Of<QuestObjectivesCompletedPrerequisite>("QuestObjectivesCompletedPrerequisite", &Prerequisite::record, {
    {101, "QuestKey", &QuestObjectivesCompletedPrerequisite::QuestKey},
});

const RecordType RandomIntervalPrerequisite::record = RecordType::Of<RandomIntervalPrerequisite>("RandomIntervalPrerequisite", &Prerequisite::record, {
    {101, "StartDate", &RandomIntervalPrerequisite::StartDate},
    {102, "Period", &RandomIntervalPrerequisite::Period},
    {103, "Combinations", &RandomIntervalPrerequisite::Combinations},
    {104, "ActiveOn", &RandomIntervalPrerequisite::ActiveOn},
});

const RecordType UnknownPrerequisite::record = RecordType::Of<UnknownPrerequisite>("UnknownPrerequisite", &Prerequisite::record, {});

}
