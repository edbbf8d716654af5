/*
 * Checks the serializer against bytes written out by hand, in both directions. Most tests go
 * through tables that name a record type, give the record as JSON and the message as hex digits;
 * records are compared by their JSON. Further tests cover forms that the writer itself doesn't
 * produce, values that aren't records, long lists, and data or records that must be refused. All
 * of them share one serializer, which is possible because each call makes its own reader or
 * writer.
 */
#include "wire/serializers.h"

#include <gtest/gtest.h>

#include "base/encoding.h"
#include "base/json.h"
#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/prerequisites.h"
#include "platform/foundation/api/records/response.h"
#include "wire/message_writer.h"

using namespace Kindrel;

namespace {

Serializers serializers;

// The spaces are there for the human reader. The text must be valid hex, since the result is used
// without a check.
Bytes Hex(std::string text) {
    std::erase(text, ' ');
    return *FromHex(text);
}

Ref<Record> FromJson(const char* type, const char* json) {
    return FromJson(json, *RecordType::Named(type), true);
}

struct Example {
    const char* type;
    const char* record;
    const char* bytes;
};

}

TEST(Serializers, RecordsHaveTheExpectedBytes) {
    // In the FacebookError, the base fields 08 00 10 90 03 stand at the end. The subtype's part
    // comes before them as field 100 (A2 06) with 9 bytes: its own field A8 06 BE 01, which is
    // 190, and then a copy of the 5 base bytes.
    const Example examples[] = {
        {"Response", "{}", "10 01"},
        {"PlayedWord", R"({"Word": "AB"})", "0A 02 41 42 20 00 28 00"},
        {"FacebookError", R"({"StatusCode": 400, "FacebookErrorCode": 190})",
            "A2 06 09 08 00 10 90 03 A8 06 BE 01 08 00 10 90 03"},
        {"StartGameAction",
            R"({"UserId": 7, "TurnDate": "2020-01-01", "Id": "x", "Players": [7, 9], "GameId": "g"})",
            "A2 06 17 08 07 12 04 08 AC 9D 02 1A 01 78 20 00 A8 06 07 A8 06 09 B2 06 01 67 08 07 12 04 08 AC 9D 02 1A 01 78 20 00"},
        {"UnknownPrerequisite", "{}", "82 EA 30 00"},
        {"UnknownScheduledDate", "{}", "82 EA 30 00"},
        {"AndPrerequisite",
            R"({"Id": "a", "Prerequisites": [{"$type": "PlayerLevelPrerequisite", "Id": "b", "Level": 5}]})",
            "E2 EA 30 13 0A 01 61 AA 06 0D AA EA 30 06 0A 01 62 A8 06 05 0A 01 62 0A 01 61"},
        {"CommodityObjective", R"({"RequiredValue": 3, "Id": "x", "CommodityKey": "c"})",
            "8A EA 30 09 08 03 12 01 78 AA 06 01 63 08 03 12 01 78"},
        {"ScheduledDatesDto",
            R"({"Schedule": [{"$type": "FixedScheduledDate"}, {"$type": "PeriodicScheduledDate"}]})",
            "0A 04 8A EA 30 00 0A 04 92 EA 30 00"},
        {"QuestStatusResponse", R"({"Completed": ["a"], "Active": {"q": {"ObjectiveProgress": {"o": 3}}}})",
            "0A 01 61 1A 0C 0A 01 71 12 07 0A 05 0A 01 6F 10 03"},
        {"CompleteQuestClientAction",
            R"({"Id": "a", "Timestamp": 5, "SecondsSinceSessionStart": 1.5, "Key": "b"})",
            "EA EA 30 0E 0A 01 61 10 05 1D 00 00 C0 3F AA 06 01 62 0A 01 61 10 05 1D 00 00 C0 3F"},
        {"RecurringChallengeProgressEvent", R"({"OldProgress": -1})",
            "08 FF FF FF FF FF FF FF FF FF 01 10 00"},
        {"RecurringChallengeResponse", "{}", "12 04 08 01 10 0F"},
        {"CollectionsRarityChanceDto", R"({"Rarity": 2, "Chance": 0.25})",
            "08 02 11 00 00 00 00 00 00 D0 3F"},
        {"GachaDrawDto", R"({"CoolDownBetweenDraws": "00:30:00"})", "42 04 08 3C 10 02"},
        {"CommodityLoot", R"({"CommodityKey": "k", "Quantity": 5})", "8A EA 30 07 CA 0C 01 6B D0 0C 05"},
        {"LootResult",
            R"({"Loot": [{"Item": {"$type": "CommodityLoot", "CommodityKey": "k", "Quantity": 5}}]})",
            "0A 0D 0A 0B 8A EA 30 07 CA 0C 01 6B D0 0C 05"},
        {"Kindrel::LootResultOf<Kindrel::CommodityLoot>",
            R"({"Loot": [{"CommodityKey": "k", "Quantity": 5}]})", "0A 0B 8A EA 30 07 CA 0C 01 6B D0 0C 05"},
        {"LootGeneratorDto",
            R"({"Generator": {"Item": {"$type": "SingleItemLootTable", "Entries": [
             {"Item": {"$type": "CommodityLoot", "CommodityKey": "k", "Quantity": 5}, "Weight": 3}]}}})",
            "0A 18 0A 16 C2 A8 31 12 CA 0C 0F 0A 0B 8A EA 30 07 CA 0C 01 6B D0 0C 05 10 03"},
        {"LinearCommodityResourceGenerator",
            R"({"Interval": "01:00:00", "Capacity": "1.00:00:00", "CommodityKey": "k", "Rate": 0.5})",
            "8A EA 30 15 0A 04 08 02 10 01 12 02 08 02 AA 06 01 6B B2 06 04 08 05 18 02 0A 04 08 02 10 01 12 02 08 02"},
        {"PrizeBoxLootDto", R"({"Min": 1, "Max": 250, "Chance": 2.5})", "10 01 18 FA 01 2A 04 08 19 18 02"},
        {"TargetDto", R"({"Platform": "All"})", "20 BF 84 3D 28 00"},
        {"FacebookGiftingCooldownResponse", "{}", "10 01 B2 06 04 08 01 10 0F"},
        {"SynchronizeResponse", R"({"PhoneNumbersToUserIds": {"5": 7}})", "0A 05 0A 01 35 10 07"},
        {"LexaroGameCreateRequest", R"({"Opponents": [{"OpponentUserId": 5}]})",
            "18 05 20 00 28 00 40 00 48 00 50 00 A0 01 00 B2 01 02 18 05"},
        {"LexaroGameListPaginationRequest", "{}", "A2 06 06 C0 06 00 C8 06 01"},
    };
    // Each example is tested both ways: the record must give exactly these bytes, and the bytes
    // must give the same record.
    for (auto& [type, json, bytes] : examples) {
        SCOPED_TRACE(type);
        auto record = FromJson(type, json);
        EXPECT_EQ(HexUpper(serializers.Serialize(*record)), HexUpper(Hex(bytes)));
        // Reads the expected bytes and not those just written, so a mistake that the writer and
        // the reader share can't cancel itself out.
        auto read = serializers.Deserialize(Hex(bytes), record->recordType());
        EXPECT_EQ(ToJson(*read), ToJson(*record));
    }
}

// Other programs may write a record in another form, or with fields that are unknown here.
TEST(Serializers, ReadOtherFormsAndSkipUnknownFields) {
    // The long PlayedWord example has its Score as a fixed 32-bit number (25) and then the unknown
    // field 99 in each remaining form: varint (98 06), delimited (9A 06), fixed 64-bit (99 06) and
    // a group (9B 06 to 9C 06). The raw ticks of the GachaDrawDto are 0x989680, or 10,000,000,
    // which make one second.
    const Example examples[] = {
        {"WordMove", R"({"BoardIndexes": [1, 300, 2]})",
            "12 03 01 AC 02 10 02 1D 00 00 00 00"},  // two elements packed together, then a single one
        {"CompleteQuestClientAction", R"({"Id": "a", "Timestamp": 5, "Key": "b"})",
            "0A 01 61 10 05 EA EA 30 04 AA 06 01 62"},  // the fields of the base type come first
        {"PlayedWord", R"({"Word": "B", "Score": 7})", "0A 01 41 20 07 0A 01 42"},  // the last one counts
        {"PlayedWord", R"({"Score": 7})",
            "25 07 00 00 00 98 06 01 9A 06 01 41 99 06 00 00 00 00 00 00 00 00 9B 06 08 01 9C 06"},
        {"TargetDto", R"({"MinimumClientVersion": {"MajorVersion": 1, "MinorVersion": 2}})",
            "12 02 08 01 12 02 10 02"},  // a record in two parts
        {"GachaDrawDto", R"({"DrawLimitEpoch": "1970-01-01T00:00:01"})",
            "39 80 96 98 00 00 00 00 00"},  // raw ticks
        {"ContentItemContext", R"({"BaseUrls": ["a"]})", "0A 01 61"},
    };
    for (auto& [type, json, bytes] : examples) {
        SCOPED_TRACE(json);
        // Compared with a record made from JSON, not with bytes, because the writer would put
        // these records in its own form.
        EXPECT_EQ(ToJson(*serializers.Deserialize(Hex(bytes), *RecordType::Named(type))),
            ToJson(*FromJson(type, json)));
    }
    // The 1 comes as a single field (08 01), and 2 and 3 come packed in one field of two bytes (0A
    // 02 02 03). Both forms add to the same list.
    EXPECT_EQ(serializers.Deserialize<std::vector<int>>(Hex("08 01 0A 02 02 03")), (std::vector{1, 2, 3}));
}

TEST(Serializers, AlsoHandleEnumsMapsAndLists) {
    // A value that isn't a record is wrapped as field 1, so the enum becomes the tag 08 and its
    // number.
    EXPECT_EQ(serializers.Serialize(PlatformStore(9)), Hex("08 09"));
    EXPECT_EQ(serializers.Deserialize<PlatformStore>(Hex("08 09")), PlatformStore(9));
    OrderedMap<Text, std::vector<int>> map{{"k", {1, 2}}, {"", {}}};
    // The first entry has 7 bytes: the key "k" (0A 01 6B) and then 1 and 2 as two fields with
    // number 2. The second has an empty key, which is still written (0A 00), and no elements.
    EXPECT_EQ(serializers.Serialize(map), Hex("0A 07 0A 01 6B 10 01 10 02 0A 02 0A 00"));
    // The extra parentheses keep the macro from splitting its arguments at the comma within the
    // template.
    EXPECT_EQ((serializers.Deserialize<OrderedMap<Text, std::vector<int>>>(serializers.Serialize(map))), map);
    // No data is a valid message without fields, so the list is empty rather than an error.
    EXPECT_TRUE(serializers.Deserialize<std::vector<Ref<Response>>>({}).empty());
}

// A player's list of past matches grows for years.
TEST(Serializers, ReadLongLists) {
    OrderedMap<Text, int> matches;
    // Each entry is an inner message. There are as many as the empty tiles that
    // RefuseMalformedData expects to be refused, so the limit on inner messages must not stop a
    // list with real content.
    for (int i = 0; i < 300'000; ++i) matches.Set(Concat("a past match, ", i), i);
    EXPECT_EQ((serializers.Deserialize<OrderedMap<Text, int>>(serializers.Serialize(matches))), matches);
}

TEST(Serializers, RefuseMalformedData) {
    // Nests a condition in AndPrerequisites, from the inside out. Each level wraps the bytes
    // twice: as an element of the list (101), and then as the subtype's part (100012).
    auto nestedConditions = [](int levels) {
        Bytes bytes = Hex("82 EA 30 00");
        for (; levels > 0; --levels) {
            for (int number : {101, 100012}) {
                // A new writer for each layer, because a second Write would put another field next
                // to the first, not around it.
                MessageWriter outer;
                outer.Write(number, valueType<Bytes>, &bytes);
                bytes = outer.WrittenBytes();
            }
        }
        return HexUpper(bytes);
    };

    std::string emptyTiles;
    // Each tile takes two bytes, the tag 12 and the length 0, yet would make the reader create a
    // whole record. So 600,000 bytes ask for 300,000 records.
    for (int i = 0; i < 300'000; ++i) emptyTiles += "1200";
    std::string manyOpponents;
    // Field 22 (B2 01) with two bytes of content, which set an opponent's field 3 to 5.
    for (int i = 0; i < 101; ++i) manyOpponents += "B201021805";
    struct Case {
        const char* type;
        std::string bytes;
        // Part of the message is enough; the place in front of it may be longer.
        const char* error;
    };
    // Some cases rest on a number. In 12 03 08 80 02, the Flags are 256, one more than a byte
    // holds. The time out of range has no unit and so counts days: about 4.6 * 10^18 of them, far
    // too many to be turned into ticks.
    const Case cases[] = {
        {"PlayedWord", "0A 05 41", "PlayedWord.Word: Longer than the data around it"},
        {"PlayedWord", "20 80", "PlayedWord.Score: The data ends within a number"},
        {"PlayedWord", "20 FF FF FF FF FF FF FF FF FF FF FF", "PlayedWord.Score: A number without an end"},
        {"PlayedWord", "22 00", "PlayedWord.Score: Something else than a number"},
        {"PlayedWord", "08 01", "PlayedWord.Word: A number in place of something longer"},
        {"PlayedWord", "12 03 08 80 02", "PlayedWord.Tiles: TransferTile.Flags: A number out of range"},
        {"PlayedWord", "9B 06", "A group without an end"},
        {"PlayedWord", "9C 06", "An unknown kind of field"},
        {"Prerequisite", "", "No subtype is named"},
        {"Prerequisite", "82 EA 30 00 8A EA 30 00", "Two subtypes in one message"},
        {"LootItem", "9A EA 30 00", "No subtype is named"},
        {"ActionBase", "AA 06 00", "No subtype is named"},  // an action without a type
        {"PiggyBankDto", "42 02 0A 00 42 02 0A 00",
            "PiggyBankDto.CommoditiesConversions: A key that stands twice"},
        {"PiggyBankDto", "42 00", "An entry without a key"},
        {"RecurringChallengeResponse", "12 04 08 01 10 07", "An unknown unit or kind of time"},
        {"RecurringChallengeResponse", "12 0A 08 FE FF FF FF FF FF FF FF 7F", "A time out of range"},
        {"AndPrerequisite", nestedConditions(200), "Too many records within each other"},
        {"PlayedWord", emptyTiles, "PlayedWord.Tiles: Too many messages in one"},
        {"LexaroGameCreateRequest", manyOpponents,
            "LexaroGameCreateRequest.Opponents: A field that comes too often"},
    };
    for (auto& [type, bytes, error] : cases) {
        // Many cases have the same type, so the expected error tells them apart.
        SCOPED_TRACE(error);
        try {
            serializers.Deserialize(Hex(bytes), *RecordType::Named(type));
            // Reached just if nothing was thrown. It records the failure and lets the remaining
            // cases run.
            ADD_FAILURE() << "The data was read, although it is malformed";
        } catch (const FormatError& e) {
            EXPECT_NE(e.Message().find(error), std::string::npos) << e.Message();
        }
    }

    // A record can't contain itself, and a list can't contain null.
    auto condition = Make<AndPrerequisite>();
    // The record now contains itself, so the writer goes down until it reaches Wire::MaxDepth and
    // throws InvalidOperation.
    condition->Prerequisites.push_back(condition);
    EXPECT_THROW(serializers.Serialize(*condition), InvalidOperation);
    // Replacing the list also ends the cycle made above. The null element writes nothing, which
    // WriteElements notices by the unchanged size.
    condition->Prerequisites = {nullptr};
    EXPECT_THROW(serializers.Serialize(*condition), InvalidArgument);
}
