/*
 * Checks that an edited content file is read again, that a fault leaves the last good version in
 * use, and that the test prices match the real files. The first test rewrites a temporary file and
 * calls LookForEdits to make each edit visible. The second merges prices into the files with
 * WithPrices and expects no unknown names.
 */
#include "server/core/content.h"

#include <gtest/gtest.h>

using namespace Lexaro::Server;
using namespace Kindrel;

namespace {

struct Price : Record {
    int Coins = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
const RecordType Price::record = RecordType::Of<Price>("TestPrice", {RECORD_FIELDS(Price, Coins = 1)});

}

TEST(Content, UsesEditedFilesUnlessTheyHaveAFault) {
    const auto folder = std::filesystem::temp_directory_path() / Concat("content-", getpid());
    // Content keeps only a view of this text, so it must live as long as the static objects below.
    // An absolute path replaces content/server when the two are joined.
    static const std::string path = folder / "price.json";
    auto edit = [&, edits = 0](std::string_view text) mutable {
        ASSERT_TRUE(WriteFile(path, text));
        // Each version gets a later date than the one before, even if both are written in the same moment.
        ++edits;
        std::filesystem::last_write_time(
            path, std::filesystem::file_time_type::clock::now() + std::chrono::seconds(edits));
    };
    edit(R"({"Coins": 5})");
    static const Content<Price> price{path};
    const Price& before = *price;

    edit(R"({"Coins": 6}  // more)");
    // Without a new LookForEdits call, Read doesn't compare dates and returns the version with 5.
    EXPECT_EQ(price->Coins, 5);
    ContentFile::LookForEdits();
    EXPECT_EQ(price->Coins, 6);
    EXPECT_EQ(before.Coins, 5) << "Whoever still reads the old version can go on";

    price.Copy()->Coins = 7;
    EXPECT_EQ(price->Coins, 6);

    edit(R"({"Cions": 7})");
    ContentFile::LookForEdits();
    EXPECT_EQ(price->Coins, 6);
    // If a file has a fault when it is first read, there is no older version to use.
    static const Content<Price> faultyPrice{path};
    try {
        (void)faultyPrice->Coins;
        FAIL() << "The misspelt name was accepted.";
    } catch (const FormatError& failure) {
        const std::string_view fault = failure.what();
        EXPECT_NE(fault.find("price.json"), fault.npos) << fault;
        EXPECT_NE(fault.find("Cions"), fault.npos) << fault;
    }

    // The missing file's date differs from the last one, so Read tries to load it, fails and keeps
    // 6.
    std::filesystem::remove_all(folder);
    ContentFile::LookForEdits();
    EXPECT_EQ(price->Coins, 6);
}

TEST(Content, HasEveryPriceThatTestsCountOn) {
    auto read = [](const std::string& path) {
        return ParseJson(AsChars(ReadFile(ContentFolder() / path).value()), true);
    };
    const Value pricesByFile = read("test_prices.json");
    for (auto& [file, prices] : pricesByFile.As<Value::Map>()) {
        std::vector<Text> unknownPrices;
        // The merged result is dropped, because only the unknown names matter here.
        WithPrices(read("server/" + file.Str()), prices, unknownPrices);
        EXPECT_EQ(unknownPrices, std::vector<Text>()) << file;
    }
}
