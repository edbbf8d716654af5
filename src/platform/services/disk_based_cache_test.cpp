/*
 * Tests the cache together with the real storage and real files. Most tests follow one pattern:
 * set a value, drop the memory with Restart or ShutDown, and look at what comes back from the disk
 * or which files are left. Restart replaces both services, while ShutDown only empties the cache's
 * memory and leaves the storage with its unsaved data.
 */
#include "platform/services/disk_based_cache.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "base/routine.h"
#include "framework/mvvm/main.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/full_disk_testing.h"
#include "platform/foundation/testing.h"
#include "platform/services/api/records/client_storage.h"
#include "wire/serializers.h"

using namespace Kindrel;

namespace {

const CacheKey inventoryKey("Inventory", 1);

Ref<Inventory> Coins(int count) {
    auto inventory = Make<Inventory>();
    auto item = Make<InventoryItem>();
    item->Quantity = count;
    inventory->InventoryItems.Set("Coins", item);
    return inventory;
}
// Returns -1 for a missing record, so that tests can tell it from a count.
int CoinsOf(const Ref<Inventory>& inventory) {
    return inventory ? inventory->InventoryItems.At("Coins")->Quantity : -1;
}

// Files outlive a test, so the constructor clears both folders before each one. The serializers
// are registered first, as the storage needs them for records.
struct Caches : testing::Test {
    Caches() {
        CommonServiceFactory::Register<ISerializer, Serializers>();
        Cache().Flush();
    }
    static DiskBasedCache& Cache() { return *CommonServiceFactory::GetService<DiskBasedCache>(); }
    static LocalStorage& Storage() { return *CommonServiceFactory::GetService<LocalStorage>(); }
    static int CachedCoins() { return CoinsOf(Cache().Get<Ref<Inventory>>(inventoryKey)); }
    // New registrations stand for a new start of the program: the next access gets services with
    // empty memory. Tests call this right after Set, without a flush, so a pending save has to
    // survive it.
    static void Restart() {
        CommonServiceFactory::Register<DiskBasedCache, DiskBasedCache>();
        CommonServiceFactory::Register<LocalStorage, LocalStorage>();
    }
    // Flushes first, so the names show the state after all pending saves. One key from each folder
    // leads to the cached copies and to the account. The names are sorted because a directory has
    // no fixed order.
    static std::vector<std::string> FileNames() {
        Storage().FlushToDisk();
        std::vector<std::string> names;
        for (auto& key : {inventoryKey, CacheKey::AppDataId()}) {
            std::error_code missing;
            for (auto& file :
                std::filesystem::directory_iterator(Cache().FilePath(key).parent_path(), missing)) {
                names.push_back(file.path().filename());
            }
        }
        std::ranges::sort(names);
        return names;
    }
};

}

TEST_F(Caches, KeepRecordsOverRestarts) {
    auto three = Coins(3);
    Cache().Set(inventoryKey, three);
    // Before a restart, Get returns the very object that was set, not a copy.
    EXPECT_EQ(Cache().Get<Ref<Inventory>>(inventoryKey), three);
    three->InventoryItems.At("Coins")->Quantity = 4;  // changes the object, but not the file
    Restart();
    EXPECT_TRUE(Cache().Exists(inventoryKey));
    EXPECT_EQ(CachedCoins(), 3);

    Cache().Set(CacheKey("Names", 0), std::vector<Text>{"a", "b"});
    Restart();
    EXPECT_EQ(Cache().Get<std::vector<Text>>({"Names", 0}), (std::vector<Text>{"a", "b"}));
    EXPECT_EQ(FileNames(), (std::vector<std::string>{"Inventory.1.dat", "Names.0.dat"}));

    // A null record counts as no value, so this removes the entry and its file.
    Cache().Set(inventoryKey, Ref<Inventory>());
    EXPECT_FALSE(Cache().Exists(inventoryKey));
    Restart();
    EXPECT_EQ(CachedCoins(), -1);
    EXPECT_EQ(FileNames(), std::vector<std::string>{"Names.0.dat"});
}

TEST_F(Caches, ReadOnAnotherThread) {
    std::vector<int> receivedCoins;
    auto requestCoins = [&] {
        Cache().GetAsync<Ref<Inventory>>(
            inventoryKey, [&](const Ref<Inventory>& found) { receivedCoins.push_back(CoinsOf(found)); });
    };
    auto awaitAnswer = [&](size_t count) {
        // The answer is delivered by work posted to the main thread, so the loop has to run that
        // work itself.
        while (receivedCoins.size() < count) {
            MainThread::RunPostedWork();
            std::this_thread::yield();
        }
        EXPECT_EQ(receivedCoins.size(), count);
        return receivedCoins.back();
    };

    Cache().Set(inventoryKey, Coins(3));
    requestCoins();
    EXPECT_EQ(receivedCoins, std::vector{3});  // still in memory, so the callback came at once
    // Empties the memory but keeps the file, which forces the next request to read from the disk.
    Cache().ShutDown();
    requestCoins();
    EXPECT_EQ(awaitAnswer(2), 3);

    Cache().ShutDown();
    requestCoins();
    // Puts 5 into memory before the answer is delivered. The file may still have yielded 3, but an
    // existing entry isn't replaced.
    Cache().Set(inventoryKey, Coins(5));
    EXPECT_EQ(awaitAnswer(3), 5);  // what was set in the meantime counts

    Cache().ShutDown();
    requestCoins();
    // Flush raises the count that the request has remembered, so the callback gets null, whatever
    // was read.
    Cache().Flush();
    EXPECT_EQ(awaitAnswer(4), -1);
}

TEST_F(Caches, DeletingCachedCopiesKeepsTheAccount) {
    Cache().Set(CacheKey::UserKey(), Coins(1));
    // The file must exist before its folder is compared with the deleted one and before the
    // restart.
    Storage().FlushToDisk();
    auto account = Cache().FilePath(CacheKey::UserKey());
    auto copies = Cache().FilePath(inventoryKey).parent_path();
    std::filesystem::remove_all(copies);
    Restart();
    EXPECT_EQ(CoinsOf(Cache().Get<Ref<Inventory>>(CacheKey::UserKey())), 1);

    std::filesystem::create_directories(copies);
    // Old installations have the account in the folder of the copies.
    std::filesystem::rename(account, copies / account.filename());
    // The constructor of the next cache finds the account among the copies and moves it back.
    Restart();
    EXPECT_EQ(CoinsOf(Cache().Get<Ref<Inventory>>(CacheKey::UserKey())), 1);
}

// FullDisk keeps all files from growing.
TEST_F(Caches, DataIsSavedLaterIfTheDiskIsFull) {
    int refused = 0;
    auto listening = DomainEvents::RegisterDomainEventHandler<StorageRefusedEvent>([&](auto&) { ++refused; });

    // Puts an older value on the disk, so that a stale 3 would be noticed below.
    Cache().Set(inventoryKey, Coins(3));
    Storage().FlushToDisk();
    {
        Testing::FullDisk full;
        Cache().Set(inventoryKey, Coins(4));
        Storage().FlushToDisk();
        // With the cache's memory empty, the 4 can only come from the storage, which holds what it
        // couldn't write.
        Cache().ShutDown();
        EXPECT_EQ(CachedCoins(), 4);
    }

    // The event arrives through work posted to the main thread. How often a save is refused isn't
    // fixed, hence only "more than none".
    MainThread::RunPostedWork();
    EXPECT_GT(refused, 0);

    // The disk has room again, so this writes the value that was held back.
    Storage().FlushInBackground();
    Restart();
    EXPECT_EQ(CachedCoins(), 4);
}

TEST_F(Caches, FlushKeepsTheNamedNamespaces) {
    Cache().Set(CacheKey::AppDataId(), Coins(1));
    Cache().Set(inventoryKey, Coins(1));
    Cache().Flush({CacheKey::AppNamespace});
    EXPECT_EQ(FileNames(), std::vector<std::string>{"Kindrel.Services.AppDataId.0.dat"});
    // Flush also empties the memory, otherwise the deleted record would still be found there.
    EXPECT_EQ(CachedCoins(), -1);

    Cache().Flush();
    EXPECT_EQ(FileNames(), std::vector<std::string>());

    // The suffix comes right after the version: key "../a/b.2" gives "b.2q.dat" at the end. The
    // slashes are encoded, so the file stays in the cache's folder.
    Cache().CacheVersionSuffix = "q";
    Cache().Set(CacheKey("../a/b", 2), Coins(1));
    EXPECT_EQ(FileNames(), std::vector<std::string>{"..%2Fa%2Fb.2q.dat"});
}

TEST_F(Caches, DamagedFilesAreIgnoredAndReplaced) {
    auto file = Cache().FilePath(inventoryKey);
    Cache().Set(inventoryKey, Coins(3));
    Storage().FlushToDisk();
    auto whole = *ReadFile(file);
    EXPECT_EQ(AsChars(whole).find("Coins"), std::string_view::npos);  // the file is scrambled

    // Cuts off the last two bytes, as if the file had been damaged.
    WriteFile(file, Bytes(whole.begin(), whole.end() - 2));
    // A file that was being written when the program was killed.
    WriteFile(file.string() + ".1-1.new", "a beginning");
    Restart();

    Testing::HeardLog log;
    EXPECT_EQ(CachedCoins(), -1);
    // The damage is reported once, and the caller just sees a missing value.
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 1);
    // The unfinished .new file is gone after the restart, while the damaged file stays until a new
    // value replaces it.
    EXPECT_EQ(FileNames(), std::vector<std::string>{"Inventory.1.dat"});

    Cache().Set(inventoryKey, Coins(7));
    Restart();
    EXPECT_EQ(CachedCoins(), 7);
}

TEST_F(Caches, FilesAboveTheSizeLimitAreDeleted) {
    Cache().Set(inventoryKey, Coins(3));
    Storage().FlushToDisk();
    size_t size = ReadFile(Cache().FilePath(inventoryKey))->size();
    Restart();
    // A file of exactly the maximum size is still read. One byte less, as below, and reading
    // deletes it.
    Storage().SetMaxFileBytes(size);
    EXPECT_EQ(CachedCoins(), 3);

    Cache().ShutDown();
    Storage().SetMaxFileBytes(size - 1);
    EXPECT_EQ(CachedCoins(), -1);
    EXPECT_EQ(FileNames(), std::vector<std::string>());

    Storage().SetMaxFileBytes(size);
    Cache().Set(inventoryKey, Coins(3));
    Storage().FlushToDisk();
    // The larger number makes the record too big to save. The file with the old 3 must go as well,
    // or it would come back after a restart.
    Cache().Set(inventoryKey, Coins(300000));
    EXPECT_EQ(FileNames(), std::vector<std::string>());
}

TEST_F(Caches, DataSavedDuringShutdownReachesTheDisk) {
    auto shuttingDown = Harbix::Main::ShuttingDown().Connect([] { Cache().Set(inventoryKey, Coins(3)); });
    Storage();
    Harbix::Main::ShuttingDown().Raise();
    // Looks for the file directly, because FileNames would flush and so hide a save that was
    // missed.
    EXPECT_TRUE(std::filesystem::exists(Cache().FilePath(inventoryKey)));
}
