/*
 * Registers the prerequisite types and works out what their base class tells about them.
 * StateType() and GlobalId() aren't virtual: both look up the concrete type in the table in
 * KindOf, through the address of its record. A new type therefore needs an entry in the subtypes
 * of Prerequisite, a RECORD line and a row in KindOf. Without that row it counts as unknown.
 */
#include "platform/foundation/api/records/prerequisites.h"
#include "platform/foundation/date_periods.h"
#include "platform/foundation/random.h"

namespace Kindrel {

// A subtype has the number 100000 plus its number in global ids, such as 100002 and 2 for
// CommodityOwnedPrerequisite. The records of the subtypes are defined further down, so only their
// addresses can be relied on at this point.
const RecordType Prerequisite::record = RecordType::Of<Prerequisite>("Prerequisite", {RECORD_FIELDS(Prerequisite, Id = 1)}, {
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

RECORD(AndPrerequisite, Prerequisites = 101);
RECORD(CommodityOwnedPrerequisite, CommodityKey = 101, Quantity = 102);
RECORD(NeverChangedNamePrerequisite);
RECORD(NeverConnectedToFacebookPrerequisite);
RECORD(NotConnectedToFacebookPrerequisite);
RECORD(OrPrerequisite, Prerequisites = 101);
RECORD(PlayerLevelPrerequisite, Level = 101);
RECORD(QuestCompletedPrerequisite, QuestKey = 101);
RECORD(QuestGroupCompletedPrerequisite, Group = 101);
RECORD(QuestObjectivesCompletedPrerequisite, QuestKey = 101);
RECORD(RandomIntervalPrerequisite, StartDate = 101, Period = 102, Combinations = 103, ActiveOn = 104);
RECORD(UnknownPrerequisite);

namespace {

struct PrerequisiteKind {
    const RecordType* type;
    // 0 is reserved for the unknown kind; GlobalId tests for it.
    int globalIdNumber;
    PrerequisiteStateType state;
    bool hasGlobalId = true;
};

// Compares addresses, which works because a type has a single static record. The result refers to
// a static object and stays valid.
const PrerequisiteKind& KindOf(const Prerequisite& prerequisite) {
    using enum PrerequisiteStateType;
    // Columns: type, its number in global ids, state, whether it has a global id.
    static const PrerequisiteKind kinds[] = {
        {&QuestCompletedPrerequisite::record, 1, Incremental},
        {&CommodityOwnedPrerequisite::record, 2, Volatile},
        {&QuestGroupCompletedPrerequisite::record, 3, Incremental},
        {&RandomIntervalPrerequisite::record, 4, Volatile, false},
        {&PlayerLevelPrerequisite::record, 5, Incremental},
        {&NotConnectedToFacebookPrerequisite::record, 8, Volatile},
        {&NeverConnectedToFacebookPrerequisite::record, 9, Volatile},
        {&NeverChangedNamePrerequisite::record, 10, Incremental},
        {&OrPrerequisite::record, 11, Volatile, false},
        {&AndPrerequisite::record, 12, Volatile, false},
        {&QuestObjectivesCompletedPrerequisite::record, 13, Incremental},
    };
    // UnknownPrerequisite has no row above and ends up here, as does a type that was left out of
    // the table.
    static const PrerequisiteKind unknown{&UnknownPrerequisite::record, 0, Incremental};
    auto found = std::ranges::find(kinds, &prerequisite.recordType(), &PrerequisiteKind::type);
    return found == std::end(kinds) ? unknown : *found;
}

}

// For And and Or this is Volatile whatever conditions they contain, as the lookup goes by type
// alone.
PrerequisiteStateType Prerequisite::StateType() const { return KindOf(*this).state; }

// Joins "KD", the number of the kind and the values of its own fields with dots. A
// PlayerLevelPrerequisite with Level 7 gives "KD.5.7"; a NeverChangedNamePrerequisite has no
// fields of its own and gives just "KD.10".
Text Prerequisite::GlobalId() const {
    auto& kind = KindOf(*this);
    if (kind.globalIdNumber == 0) return "UNKNOWN";
    if (!kind.hasGlobalId) return nullptr;
    std::string id = Concat("KD.", kind.globalIdNumber);
    // Id belongs to the base and must stay out, or equal conditions from different quests would
    // get different ids. The order of the fields is part of the result.
    for (auto& field : recordType().OwnFields()) {  // texts and numbers
        field.Read(*this, [&](const void* value) {
            id += '.';
            // Whatever isn't a text is read as an int. A kind with dates, lists or other types
            // among its own fields must therefore have hasGlobalId set to false, as
            // RandomInterval, Or and And do.
            if (field.type->kind == Kind::Text) id += *static_cast<const Text*>(value);
            else id += std::to_string(*static_cast<const int*>(value));
        });
    }
    return id;
}

// The number of the period is the seed of a new generator, so nothing has to be stored: with a
// period of one day, any time on the third day gives period 2 and the same number. Another seed or
// generator would change which periods are active.
int RandomIntervalPrerequisite::GetActiveCombination(DateTime now) const {
    int64_t period = GetInterval(now, StartDate, Period);
    // The -1 lies outside the range of combinations, so IsActive doesn't find it in an ActiveOn
    // list that holds only valid combinations.
    return period < 0 ? -1 : MersenneTwister(int(uint32_t(period))).Next(0, Combinations);
}

}
