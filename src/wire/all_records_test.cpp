// Tests that every record must pass.
#include <gtest/gtest.h>

#include "base/encoding.h"
#include "wire/serializers.h"
#include "wire/testing.h"

using namespace Kindrel;

namespace {

// Random values for Filler. Small numbers are as frequent as large ones.
struct AnyValues {
    // Chooses by type at compile time. A type with no branch of its own reaches the last one and
    // must accept a Guid.
    template <class T>
    static T RandomValue(std::mt19937_64& random) {
        // Shifts by 0 to 63 places, so the number of significant bits varies: a shift of 60 leaves
        // a value below 16.
        uint64_t bits = random() >> random() % 64;
        if constexpr (std::same_as<T, bool>) {
            return bits & 1;
        } else if constexpr (std::integral<T>) {
            return T(bits);
        } else if constexpr (std::floating_point<T>) {
            // Eighths give fractions that binary floating point can hold, and never NaN, which
            // would not equal itself after a round trip.
            return T(int64_t(bits)) / 8;
        } else if constexpr (std::same_as<T, Text>) {
            // About one text in eight is empty, to cover that case too.
            return random() % 8 ? Text(std::to_string(bits)) : Text("");
        } else if constexpr (std::same_as<T, Bytes>) {
            return AsBytes(std::to_string(bits));
        } else if constexpr (std::same_as<T, DateTime>) {
            return DateTime(int64_t(bits % DateTime::MaxTicks));
        } else if constexpr (std::same_as<T, TimeSpan>) {
            return TimeSpan(int64_t(bits));
        } else if constexpr (std::same_as<T, Decimal>) {
            // 64 bits shifted by at most 31 need no more than 95 bits, and the scale stays between
            // 0 and 28.
            return Decimal(Decimal::Mantissa(bits) << random() % 32, bits & 1, int(random() % 29));
        } else {
            return Guid::FromMixedEndian(std::bit_cast<std::array<uint8_t, 16>>(std::array{bits, random()}));
        }
    }
};

}

TEST(AllRecords, CanBeCreatedCopiedAndCompared) {
    size_t recordCount = 0;
    for (auto* type : RecordType::All()) {
        SCOPED_TRACE(type->FullName());
        // Also fails if two types share a full name, since the lookup can return only one of them.
        EXPECT_EQ(RecordType::Named(type->FullName()), type);
        if (type->IsAbstract()) {
            EXPECT_THROW(type->New(), InvalidOperation);
            continue;
        }
        ++recordCount;
        auto record = type->New();
        EXPECT_EQ(&record->recordType(), type);
        auto copy = DeepCopy(record);
        EXPECT_NE(copy.Get(), record.Get());
        EXPECT_TRUE(Equal(copy, record));
    }
    // Without a minimum, the loop would pass even if hardly any types were registered.
    EXPECT_GT(recordCount, 1200u);
}

TEST(AllRecords, HaveOneMemberForEachNumber) {
    for (auto* type : RecordType::All()) {
        SCOPED_TRACE(type->FullName());
        std::map<int, std::string> namesByNumber;
        for (auto* field : type->Fields()) {
            if (!field->number) continue;  // the field isn't in messages
            // emplace keeps the first owner of a number and returns false for the next, so a
            // duplicate is reported at the later member.
            const bool isFree = namesByNumber.emplace(field->number, field->name).second;
            EXPECT_TRUE(isFree) << field->number << ' ' << field->name;
        }
        for (auto& include : type->Includes()) {
            // Derived types use the same map as fields: a field numbered 5 and an include numbered
            // 5 clash.
            const bool isFree = namesByNumber.emplace(include.number, include.type->Name()).second;
            EXPECT_TRUE(isFree) << include.number;
            EXPECT_EQ(include.type->Parent(), type);
            EXPECT_TRUE(include.type->DerivesFrom(*type));
        }
    }
}

TEST(AllRecords, SurviveSerialisation) {
    Serializers serializers;
    Filler<AnyValues> filler;
    for (auto* type : RecordType::All()) {
        if (type->IsAbstract()) continue;
        SCOPED_TRACE(type->FullName());
        for (int i = 0; i < 3; ++i) {
            auto record = filler.Make(*type);
            auto bytes = serializers.Serialize(*record);
            auto read = serializers.Deserialize(bytes, *type);
            EXPECT_TRUE(Equal(read, record));
            // Comparing bytes as well catches differences that Equal doesn't see; hex makes a
            // failure readable.
            EXPECT_EQ(HexLower(serializers.Serialize(*read)), HexLower(bytes));
            EXPECT_TRUE(Equal(DeepCopy(record), record));
        }
    }
}

// Damaged data must be read or refused. It must never crash the program, or keep it busy forever.
TEST(AllRecords, SurviveDamagedData) {
    Serializers serializers;
    Filler<AnyValues> filler;
    size_t read = 0, refused = 0;
    for (auto* type : RecordType::All()) {
        if (type->IsAbstract()) continue;
        SCOPED_TRACE(type->FullName());
        auto bytes = serializers.Serialize(*filler.Make(*type));
        // A record that serialises to nothing is skipped, as there is no byte to damage.
        for (int i = 0; i < 5 && !bytes.empty(); ++i) {
            auto damaged = bytes;
            // Flips up to three bits. With none flipped and no later change, the data stays intact
            // and should be read.
            for (auto n = filler.Next(4); n > 0; --n) {
                damaged[filler.Next(damaged.size())] ^= 1 << filler.Next(8);
            }
            if (filler.Next(2)) damaged.resize(filler.Next(damaged.size()));
            // The added 1 allows an empty part, and keeps the range valid when damaged was cut to
            // nothing. The part is a copy because a vector can't insert a range of itself.
            Bytes part(damaged.begin() + filler.Next(damaged.size() + 1), damaged.end());
            if (filler.Next(2)) damaged.insert(damaged.end(), part.begin(), part.end());
            try {
                // Serialising the result again checks that whatever was accepted is a usable
                // record.
                serializers.Serialize(*serializers.Deserialize(damaged, *type));
                ++read;
            } catch (const Exception&) {
                ++refused;
            }
        }
    }
    // Both outcomes must be frequent, or the damage would be too slight or too severe to test both
    // paths.
    EXPECT_GT(read, 500u);
    EXPECT_GT(refused, 500u);
}
