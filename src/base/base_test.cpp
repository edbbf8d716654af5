/*
 * Tests the basic types of Base: text, weak references, signals, answers, routines, ordered maps,
 * dates, decimals, Guids and records. Tests of things that happen in sequence write to a list and
 * compare the whole list at the end, so a wrong order, a missing entry and an extra one all fail.
 * Frames pass only when a test steps them or runs the posted work itself.
 */
#include <gtest/gtest.h>

#include "base/answer.h"
#include "base/record.h"
#include "base/routine.h"
#include "base/signal.h"

using namespace Base;

TEST(Text, AbsentIsNotEmpty) {
    EXPECT_NE(Text(), Text(""));
    EXPECT_TRUE(Text().Empty() && Text("").Empty());
    // An absent Text equals nullptr but no string, although Empty() is true for both.
    EXPECT_FALSE(Text() == "");
    EXPECT_TRUE(Text("a") == "a" && Text("a") == std::string("a") && Text() == nullptr);
    EXPECT_EQ(Concat("a", 1, true, 2.5, Text("b")), "a1True2.5b");
}

TEST(Weak, ReadsNullOnceTheObjectIsGone) {
    struct Thing : Tracked {
        int n = 7;
    };
    auto thing = std::make_unique<Thing>();
    Weak<Thing> weak(thing.get());
    EXPECT_EQ(weak->n, 7);
    // The unique_ptr still owns the memory, so the test can look at a lost object without reading
    // freed storage. Existing and new Weak references to it are both null from here on.
    thing->Lose();
    EXPECT_FALSE(weak);
    EXPECT_FALSE(Weak(thing.get()));
    EXPECT_THROW(weak->n = 1, NullReference);
}

TEST(Signal, EndedIsHeardOnceMoreDestroyedFallsSilent) {
    Signal<int> signal;
    std::vector<std::string> heard;
    Connection ended, destroyed;
    // Runs first in Raise(1) and cuts off the two later handlers in different ways. The ended one
    // is still called in the raise under way, but not in Raise(2). The destroyed one isn't called
    // again at all.
    auto first = signal.Connect([&](int n) {
        heard.push_back(Concat("first ", n));
        ended.End();
        destroyed = {};
    });
    ended = signal.Connect([&](int n) { heard.push_back(Concat("ended ", n)); });
    destroyed = signal.Connect([&](int n) { heard.push_back(Concat("destroyed ", n)); });
    signal.Raise(1);
    signal.Raise(2);
    EXPECT_EQ(heard, (std::vector<std::string>{"first 1", "ended 1", "first 2"}));
}

TEST(Answer, DroppedUncalledAnswersFailedInTheNextFrame) {
    std::vector<bool> answers;
    {
        Answer<bool> called([&](bool ok) { answers.push_back(ok); });
        called(true);
        Answer<bool> lost([&](bool ok) { answers.push_back(ok); });
    }
    // The failure of `lost` is only posted so far, and `called` has nothing left to report.
    EXPECT_EQ(answers, std::vector<bool>{true});
    MainThread::RunPosted();
    EXPECT_EQ(answers, (std::vector<bool>{true, false}));
}

namespace {
struct Log {
    std::vector<std::string> lines;
    // Writes its line when the routine's local variables are destroyed, which shows that an ended
    // routine is cleaned up and not just left suspended.
    struct Guard {
        Log& log;
        std::string line;
        ~Guard() { log.lines.push_back(line); }
    };
};
Routine Inner(Log& log, bool fail) {
    log.lines.push_back("inner");
    co_await NextFrame();
    // Thrown after a suspension, so the exception has to travel through the co_await in Outer to
    // reach its catch.
    if (fail) throw InvalidOperation("inner failed");
    log.lines.push_back("inner done");
}
Routine Outer(Log& log) {
    Log::Guard guard{log, "outer gone"};
    co_await Inner(log, false);
    try {
        co_await Inner(log, true);
    } catch (const InvalidOperation& e) {
        log.lines.push_back(e.what());
    }
    int value = co_await Worker([] { return 42; });
    log.lines.push_back(std::to_string(value));
    // Keeps the routine suspended, so that the test can end the owner while it is still running.
    co_await Seconds(100);
    log.lines.push_back("never");
}
Routine EndsItsOwner(Log& log, std::unique_ptr<Routines>& owner) {
    // Destroys the Routines that runs this very routine. It may go on to its next co_await, but is
    // never resumed after that.
    owner.reset();
    log.lines.push_back("still running");
    co_await NextFrame();
    log.lines.push_back("never");
}
}

TEST(Routine, NestsFailsWaitsAndEndsWithItsOwner) {
    Log log;
    auto owner = std::make_unique<Routines>();
    auto handle = owner->Start(Outer(log));
    // The worker may take any number of frames, so the loop waits for its result instead of
    // counting steps. The check for an empty log comes first because back() needs an element.
    while (log.lines.empty() || log.lines.back() != "42") {
        Frame::Step(0.01);
        std::this_thread::yield();
    }
    EXPECT_TRUE(handle.Running());
    // Destroys the suspended Outer, so its guard writes "outer gone". The handle can still be
    // asked afterwards.
    owner.reset();
    EXPECT_FALSE(handle.Running());
    EXPECT_EQ(log.lines, (std::vector<std::string>{"inner", "inner done", "inner", "inner failed", "42", "outer gone"}));

    log.lines.clear();
    owner = std::make_unique<Routines>();
    owner->Start(EndsItsOwner(log, owner));
    Frame::Step(0.01);
    EXPECT_EQ(log.lines, std::vector<std::string>{"still running"});
}

TEST(OrderedMap, KeepsOrderThroughManyChanges) {
    OrderedMap<int, int> map;
    // 37 and 101 have no common factor, so all 100 keys differ. They aren't sorted either: the
    // values 1, 3 and 5 have the keys 37, 10 and 84.
    for (int i = 0; i < 100; ++i) map[(i * 37) % 101] = i;
    for (int i = 0; i < 100; i += 2) EXPECT_TRUE(map.Remove((i * 37) % 101));
    // The even values are gone, so iteration must give 1, 3, 5 and so on, in the order of
    // insertion.
    int expected = 1;
    for (auto& [key, value] : map) {
        EXPECT_EQ(value, expected);
        EXPECT_EQ(map.At(key), value);
        expected += 2;
    }
    // 37 is the key of the value 1, which wasn't removed. Add refuses a duplicate, while the index
    // operator would overwrite it.
    EXPECT_THROW(map.Add(37, 0), InvalidArgument);
    EXPECT_THROW(map.At(1000), KeyNotFound);
}

TEST(DateTime, TellsTheCalendarAndReadsWhatItWrites) {
    DateTime time(2024, 1, 31, 23, 59, 59, 123, DateTimeKind::Utc);
    EXPECT_EQ(time.ToString(), "2024-01-31T23:59:59.1230000Z");
    EXPECT_EQ(DateTime::Parse(time.ToString()), time);
    // February has no 31st, so the day is cut to the last one, the 29th in a leap year.
    EXPECT_EQ(time.AddMonths(1).Format("d MMM yyyy, ddd"), "29 Feb 2024, Thu");
    // The offset is subtracted: 23:59:59 at +02:00 is 21:59:59 in UTC.
    EXPECT_EQ(DateTime::Parse("2024-01-31T23:59:59+02:00"), DateTime(2024, 1, 31, 21, 59, 59));
    EXPECT_EQ(DateTime::Parse("Sun, 06 Nov 1994 08:49:37 GMT"), DateTime(1994, 11, 6, 8, 49, 37));
    EXPECT_EQ(DateTime::Parse("2023-02-29"), std::nullopt);
    EXPECT_EQ(DateTime::Max().ToString(), "9999-12-31T23:59:59.9999999");
    EXPECT_THROW(DateTime::Max().AddDays(1), OutOfRange);
    EXPECT_EQ(TimeSpan::Parse("-1.02:03:04.5")->ToString(), "-1.02:03:04.5000000");
}

TEST(Decimal, IsExact) {
    EXPECT_EQ((Decimal(250) / 100).ToString(), "2.5");
    // As doubles, 2.3 * 100 is slightly less than 230, and cutting off the fraction would give
    // 229.
    EXPECT_EQ((*Decimal::Parse("2.3") * 100).ToInt(), 230);
    EXPECT_EQ((Decimal(1) / 3).ToString(), "0.3333333333333333333333333333");
    // -0.125 lies midway between -0.12 and -0.13, and the tie goes to the even digit.
    EXPECT_EQ((*Decimal::Parse("-0.125")).Round(2).ToString(), "-0.12");
    EXPECT_LT(*Decimal::Parse("-1.5"), *Decimal::Parse("-1.49"));
    EXPECT_EQ(*Decimal::Parse("1.50"), *Decimal::Parse("1.5"));
    EXPECT_EQ((*Decimal::Parse("0.1") + *Decimal::Parse("0.2")).ToString(), "0.3");
    EXPECT_THROW(Decimal(int64_t(1) << 40).ToInt(), Overflow);
}

TEST(Guid, ReadsWhatItWrites) {
    auto guid = Guid::Parse("00112233-4455-6677-8899-aabbccddeeff");
    ASSERT_TRUE(guid);
    EXPECT_EQ(guid->ToString(), "00112233-4455-6677-8899-aabbccddeeff");
    // Mixed() reverses the bytes of the first group, 00112233, so 0x33 comes first.
    EXPECT_EQ(guid->Mixed()[0], 0x33);
    EXPECT_EQ(Guid::FromMixed(guid->Mixed()), *guid);
    EXPECT_NE(Guid::New(), Guid::New());
    EXPECT_EQ(Guid::Parse("00112233445566778899aabbccddeefg"), std::nullopt);
}

// ---- Records ----

namespace RecordTest {

// The values have a gap, so a name can't be found by using the value as an index.
enum class Colour : uint8_t { Red = 1, Blue = 5 };
ENUM_NAMES(Colour, Red, Blue)

struct Animal : Record {
    Text Name;
    int Legs = 4;
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
struct Cat : Animal {
    Colour Fur = Colour::Blue;
    std::vector<Ref<Animal>> Friends;
    OrderedMap<Text, Ref<Animal>> ByName;
    // Holds hundredths: 250 stands for a Chance of 2.5.
    int _chance = 250;
    Decimal Chance() const { return Decimal(_chance) / 100; }
    void SetChance(Decimal chance) { _chance = (chance * 100).ToInt(); }
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
// Statics in one file are initialised in the order of their definitions. Animal::record isn't
// built yet at this point, so only its address may be used here.
const RecordType Cat::record = RecordType::Of<Cat>("Cat", &Animal::record, {
    {101, "Fur", &Cat::Fur},
    {102, "Friends", &Cat::Friends},
    {103, "ByName", &Cat::ByName},
    {104, "Chance", Computed<&Cat::Chance, &Cat::SetChance>()},
});
const RecordType Animal::record = RecordType::Of<Animal>("Animal", nullptr, {
    {1, "Name", &Animal::Name},
    {2, "Legs", &Animal::Legs},
}, {
    {100, &Cat::record},
});

}

TEST(Record, TablesAreLinkedCopiedAndCompared) {
    using namespace RecordTest;
    EXPECT_EQ(&Cat::record.Root(), &Animal::record);
    EXPECT_EQ(RecordType::Named("RecordTest::Cat"), &Cat::record);
    EXPECT_EQ(EnumName(Colour::Blue), "Blue");

    auto cat = Make<Cat>();
    cat->Name = "Mia";
    cat->Friends.push_back(Make<Animal>());
    // The same animal is in the list and the map.
    cat->ByName["self"] = cat->Friends[0];
    auto copy = DeepCopy(cat);
    EXPECT_TRUE(Equal(cat, copy));
    EXPECT_NE(cat->Friends[0], copy->Friends[0]);
    // Changes only the copy, so the original must keep its 4 legs.
    copy->ByName["self"]->Legs = 3;
    EXPECT_FALSE(Equal(cat, copy));
    EXPECT_EQ(cat->ByName["self"]->Legs, 4);

    // Chance has no field of its own, so the new value must pass through SetChance, which stores
    // 1.25 as 125. The callback has to cast to the exact type, Decimal.
    Cat::record.Find("Chance")->Change(*copy, [](void* value) { *static_cast<Decimal*>(value) = *Decimal::Parse("1.25"); });
    EXPECT_EQ(copy->_chance, 125);
    auto animal = Make<Animal>();
    // The target is of the base type and has no room for the fields that only a Cat has.
    CopyFields(*cat, *animal);
    EXPECT_EQ(animal->Name, "Mia");
}
