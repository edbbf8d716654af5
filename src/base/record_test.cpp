/*
 * Tests the record tables with two small types: Animal and its subtype Cat, which adds an enum, a
 * list, a map and a computed field. One test goes through root and name lookup, a deep copy that
 * must be equal yet separate, a write through a setter, and a copy between the two types.
 */
#include "base/record.h"

#include <gtest/gtest.h>

using namespace Base;

namespace RecordTest {

enum class FurColour : uint8_t { Red = 1, Blue = 5 };
ENUM_NAMES(FurColour, Red, Blue)

struct Animal : Record {
    Text Name;
    int Legs = 4;
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
struct Cat : Animal {
    FurColour Fur = FurColour::Blue;
    std::vector<Ref<Animal>> Friends;
    OrderedMap<Text, Ref<Animal>> ByName;
    // In hundredths: 250 gives a Chance of 2.5.
    int _chance = 250;
    Decimal Chance() const { return Decimal(_chance) / 100; }
    void SetChance(Decimal chance) { _chance = (chance * 100).ToInt(); }
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
const RecordType Cat::record = RecordType::Of<Cat>("Cat",
    {
        {101, "Fur", &Cat::Fur},
        {102, "Friends", &Cat::Friends},
        {103, "ByName", &Cat::ByName},
        {104, "Chance", Computed<&Cat::Chance, &Cat::SetChance>()},
    });
const RecordType Animal::record =
    RecordType::Of<Animal>("Animal", {RECORD_FIELDS(Animal, Name = 1, Legs = 2)},
        {
            {100, &Cat::record},
        });

}

TEST(Record, CanBeFoundByNameCopiedAndCompared) {
    using namespace RecordTest;
    EXPECT_EQ(&Cat::record.Root(), &Animal::record);
    EXPECT_EQ(RecordType::Named("RecordTest::Cat"), &Cat::record);
    EXPECT_EQ(EnumName(FurColour::Blue), "Blue");

    auto cat = Make<Cat>();
    cat->Name = "Mia";
    cat->Friends.push_back(Make<Animal>());
    // The same animal is now held twice. The copy gets two separate ones, which are still equal by
    // value.
    cat->ByName["self"] = cat->Friends[0];
    auto copy = DeepCopy(cat);
    EXPECT_TRUE(Equal(cat, copy));
    EXPECT_NE(cat->Friends[0], copy->Friends[0]);

    copy->ByName["self"]->Legs = 3;
    EXPECT_FALSE(Equal(cat, copy));
    EXPECT_EQ(cat->ByName["self"]->Legs, 4);

    // Change hands out a temporary Decimal and then calls SetChance, which turns 1.25 into 125.
    Cat::record.Find("Chance")->Change(
        *copy, [](void* value) { *static_cast<Decimal*>(value) = *Decimal::Parse("1.25"); });
    EXPECT_EQ(copy->_chance, 125);
    auto animal = Make<Animal>();
    // Animal's table has only Name and Legs, so the other fields of the cat are left out.
    CopyFields(*cat, *animal);
    EXPECT_EQ(animal->Name, "Mia");
}
