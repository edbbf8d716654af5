#include "base/record.h"

#include <gtest/gtest.h>

using namespace Base;

TEST(AllRecords, AreMadeCopiedAndCompared) {
    size_t made = 0;
    for (auto* type : RecordType::All()) {
        SCOPED_TRACE(type->FullName());
        EXPECT_EQ(RecordType::Named(type->FullName()), type);
        if (type->Abstract()) {
            EXPECT_THROW(type->New(), InvalidOperation);
            continue;
        }
        ++made;
        auto record = type->New();
        EXPECT_EQ(&record->recordType(), type);
        auto copy = DeepCopy(record);
        EXPECT_NE(copy.Get(), record.Get());
        EXPECT_TRUE(Equal(copy, record));
    }
    EXPECT_GT(made, 1200u);
}

TEST(AllRecords, HaveOneMemberForEachNumber) {
    for (auto* type : RecordType::All()) {
        SCOPED_TRACE(type->FullName());
        std::map<int, std::string> taken;
        for (auto* field : type->Fields()) EXPECT_TRUE(taken.emplace(field->number, field->name).second) << field->number << ' ' << field->name;
        for (auto& include : type->Includes()) {
            EXPECT_TRUE(taken.emplace(include.number, include.type->Name()).second) << include.number;
            EXPECT_EQ(include.type->Parent(), type);
        }
    }
}
