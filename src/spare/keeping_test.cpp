// Tests of deductions that the server doesn't know yet, of files that are locked, and of requests that
// several callers share.
#include <gtest/gtest.h>

#include "platform/foundation/common_service_factory.h"
#include "spare/commodity_deductions.h"
#include "spare/file_locker.h"
#include "spare/game_specific.h"
#include "spare/request_lock.h"
#include "wire/serializers.h"

using namespace Kindrel;

TEST(CommodityDeductions, ApplyUntilTheServerHasSubtractedThem) {
    CommonServiceFactory::Register<ISerializer, Serializers>();
    Service<DiskBasedCache>()->Flush();
    CommodityDeductions deductions;
    // Deducts from a new inventory of 100 gems each time, so that one result doesn't affect the
    // next.
    auto gems = [&] {
        Inventory inventory;
        inventory.InventoryItems["Gems"] = Make<InventoryItem>();
        inventory.InventoryItems["Gems"]->Quantity = 100;
        deductions.Deduct(inventory);
        return inventory.InventoryItems["Gems"]->Quantity;
    };
    deductions.Add("a", "Gems", 10);
    deductions.Add("a", "Gems", 5);
    deductions.Add("b", "Gems", 1);
    deductions.Add("b", "Coins", 1);
    // 100 - 10 - 5 - 1. Deductions with the same first argument add up, and the one for Coins
    // leaves the gems alone.
    EXPECT_EQ(gems(), 84);
    Service<DiskBasedCache>()->ShutDown();  // as if the game started again
    // Takes back both of the deductions made under "a", 10 and 5, so that 100 - 1 remains.
    deductions.Remove("a");
    EXPECT_EQ(gems(), 99);
}

TEST(FileLocker, GrantsEachFileToOneCallerAtATime) {
    FileLocker files;
    std::vector<FileLocker::Lock> locks;
    for (auto* file : {"winter", "winter", "summer"}) {
        files.RequestFileLock(file, [&](FileLocker::Lock lock) { locks.push_back(std::move(lock)); });
    }
    for (int i = 0; i < 3; ++i) Frame::Step(0.1);
    // One lock for winter and one for summer. The second request for winter has to wait.
    EXPECT_EQ(locks.size(), 2u);
    // Destroying the locks releases the files, which lets the waiting request have its turn.
    locks.clear();
    for (int i = 0; i < 3; ++i) Frame::Step(0.1);
    EXPECT_EQ(locks.size(), 1u);
    // The lock that was just granted is still in the vector, so the file is taken again.
    EXPECT_TRUE(files.IsItemLocked("winter"));
}

TEST(NetworkRequestLock, TheFirstCallerFetchesForAllOthers) {
    NetworkRequestLock<int> lock;
    using Call = std::pair<int, int>;  // the number of the caller, and the result for it
    std::vector<Call> calls;
    auto recordCall = [&](int caller) {
        return [&calls, caller](int result) { calls.emplace_back(caller, result); };
    };
    // There is nothing to extend before somebody has acquired the lock.
    EXPECT_FALSE(lock.Extend());
    EXPECT_TRUE(lock.Acquire(recordCall(1)));
    // False means that another caller is already fetching. The callback is kept all the same and
    // gets that caller's result.
    EXPECT_FALSE(lock.Acquire(recordCall(2)));
    EXPECT_TRUE(lock.Extend());
    // The negative time makes the present hold count as expired, so the lock changes hands without
    // a release. With no callback, this caller adds nothing to the calls.
    EXPECT_TRUE(lock.Acquire(nullptr, TimeSpan(-1)));  // the first caller has taken too long
    lock.Release(7);
    // A single release serves the callers in the order in which they came, even the first, whose
    // hold was taken over.
    EXPECT_EQ(calls, (std::vector{Call(1, 7), Call(2, 7)}));
    // The release has also freed the lock, so the next caller has to fetch for itself.
    EXPECT_TRUE(lock.Acquire(recordCall(3)));
}

TEST(GameSpecific, ChoicesDependOnTheGame) {
    std::string choices;
    // 0 and 14 get the first choice, and 19 gets the second.
    for (int game : {0, 14, 19}) {
        GameSpecific::SetGame(game);
        choices += GameSpecific::Choice('a', 'b');
    }
    EXPECT_EQ(choices, "aab");

    auto adjustments = Make<InventoryAdjustmentDto>();
    EXPECT_FALSE(HasAnyAdjustments(nullptr));
    EXPECT_FALSE(HasAnyAdjustments(adjustments));
    adjustments->Adjustments.push_back(Make<LineItemAdjustmentDto>());
    EXPECT_TRUE(HasAnyAdjustments(adjustments));
}
