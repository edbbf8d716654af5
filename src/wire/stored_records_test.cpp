// Every later version must be able to read what players have on their disks. stored_records.txt lists the
// stored fields, with the numbers and types under which they were written. Entries in the list must not
// change. New fields can be added at any time.
#include <gtest/gtest.h>

#include "base/files.h"
#include "base/record.h"
#include "base/strings.h"
#include "platform/foundation/api/layers.h"

using namespace Kindrel;

namespace {

constexpr const char* listOfStoredFields = "src/wire/stored_records.txt";

// The records that are stored, each with all records in it. The client stores the last five: the turns that
// the server hasn't accepted yet, the account, the installation's id, and what the player has done without a
// server. All others are in the server's tables. Copies that the client can request again aren't listed.
constexpr std::string_view storedRecords[] = {
    "GameDetailDto",
    "ProfileDTO",
    "ProfileStatsDTO",
    "HeadToHeadStatsDto",
    "StatWordPlay",
    "UserFeatureStatsDto",
    "MasterGachaPendingResponse",
    "PurchaseResponse",
    "LootGeneratorStateDto",
    "ClaimPrizeboxDto",
    "CalendarUserProfile",
    "LexaroRewardInboxEntryModel",
    "ShowdownEntrant",
    "ClimbState",
    "Journey",
    "PendingGames",
    "DeviceUserDto",
    "AppDataId",
    "ClientActionsRequest",
    "HarbixPurchaseRequest",
};

std::string Describe(const ValueType& type) {
    constexpr const char* names[] = {"Bool", "Int8", "UInt8", "Int16", "UInt16", "Int32", "UInt32", "Int64",
        "UInt64", "Float", "Double", "Enum", "Text", "Bytes", "DateTime", "TimeSpan", "Guid", "Decimal"};
    switch (type.kind) {
        case Kind::Record: return type.record->Name();
        case Kind::Optional: return Describe(*type.element) + "?";
        case Kind::List:
        case Kind::Set: return Describe(*type.element) + "[]";
        case Kind::Map: return Concat(Describe(*type.element), '[', Describe(*type.key), ']');
        default: return names[int(type.kind)];
    }
}

// All stored fields, by number and type, such as "Game.7 Text", with their names. The fields of subtypes are
// in the messages of their parents, under numbers of their own.
std::map<std::string, std::string> CurrentFields() {
    std::map<std::string, std::string> fields;
    std::set<const RecordType*> knownTypes;
    std::vector<const RecordType*> typesToList;
    auto addRecord = [&](const RecordType* type) {
        if (!type) throw InvalidOperation("A record of the list is gone");
        if (knownTypes.insert(&type->Root()).second) typesToList.push_back(&type->Root());
    };
    std::function<void(const ValueType&)> addRecordsIn = [&](const ValueType& type) {
        if (type.record) addRecord(type.record);
        for (auto* part : {type.element, type.key}) {
            if (part) addRecordsIn(*part);
        }
    };
    for (auto name : storedRecords) addRecord(RecordType::Named(name));
    while (!typesToList.empty()) {
        auto& type = *typesToList.back();
        typesToList.pop_back();
        for (auto& include : type.Includes()) {
            fields.emplace(Concat(type.Name(), '.', include.number, " is a"), include.type->Name());
            if (knownTypes.insert(include.type).second) typesToList.push_back(include.type);
        }
        // Fields of the parent are listed there. Other bases have no messages of their own, so their fields
        // belong to this record.
        for (auto* field : type.Fields()) {
            if (type.Parent() && std::ranges::count(type.Parent()->Fields(), field)) continue;
            fields.emplace(Concat(type.Name(), '.', field->number, ' ', Describe(*field->type)), field->name);
            addRecordsIn(*field->type);
        }
    }
    return fields;
}

}

TEST(StoredRecords, KeepTheNumbersAndTypesOfTheirFields) {
    auto list = ReadFile(listOfStoredFields);
    ASSERT_TRUE(list) << "Run the tests in the folder that contains src/";
    const auto currentFields = CurrentFields();
    size_t listedFields = 0;
    for (auto& line : Split(AsChars(*list), "\n", /*skipEmpty=*/true)) {
        const size_t space = line.View().rfind(' ');
        const std::string field(line.View().substr(0, space));
        const auto name = line.View().substr(space + 1);
        // Fields may get other names, but a subtype is known by its name.
        const auto current = currentFields.find(field);
        const bool isUnchanged =
            current != currentFields.end() && (!field.ends_with(" is a") || current->second == name);
        EXPECT_TRUE(isUnchanged)
            << line.View()
            << ": players have this field on their disks. Keep it, and give new fields other numbers.";
        ++listedFields;
    }
    EXPECT_GT(listedFields, 500u);
}

// Run this for each new version, so that its new fields are checked from then on:
//   build/check/lexaro-tests --gtest_also_run_disabled_tests --gtest_filter=StoredRecords.DISABLED_WriteTheList
TEST(StoredRecords, DISABLED_WriteTheList) {
    std::string list;
    for (auto& [field, name] : CurrentFields()) list += Concat(field, ' ', name, '\n');
    EXPECT_TRUE(WriteFile(listOfStoredFields, AsBytes(list)));
}
