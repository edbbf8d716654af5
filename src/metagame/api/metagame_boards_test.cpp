/*
 * Tests boards, tiers, collectibles and shards through a real inventory, without a server. Add
 * puts a player's record and a manifest entry into the inventory and returns the model that the
 * inventory made from them. The tests then equip parts or count points on these models.
 */
#include <gtest/gtest.h>

#include "metagame/api/metagame_boards.h"
#include "metagame/api/records/metagame_metadata.h"
#include "metagame/api/records/metagame_state.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/triggers/api/records/rules.h"

using namespace Lexaro;

namespace {

struct MetagameBoards : testing::Test {
    Ref<MetagameObjectInventory> inventory = Make<MetagameObjectInventory>();
    // Starts at 1 because a ParentId of 0 means that there is no parent.
    int nextId = 1;

    // The inventory asks the clock whether an object is in season, so Add couldn't look up its
    // object without one.
    MetagameBoards() { CommonServiceFactory::Register<IClock, Clock>(); }

    template <class Kind>
    Ref<Kind> Add(const char* key, MetagameObjectType type, int parent = 0,
        Ref<BaseMetadata> metadata = nullptr, int amount = 0) {
        auto dto = Make<MetagameObjectDto>();
        dto->Id = nextId++;
        dto->Key = key;
        dto->MetagameObjectType = type;
        dto->ParentId = parent;
        dto->Metadata = metadata;
        dto->Active = true;
        // An object is active only before its end date, and the lookup by key at the end of Add
        // returns null for inactive ones.
        dto->DateEnd = DateTime::Max();
        auto user = Make<UserMetagameObjectDto>();
        user->Key = key;
        // It has to be positive, as CountOwned returns 0 for a user id below 1.
        user->UserId = 7;
        user->Amount = amount;
        inventory->UpsertUserMetagameObjectDto(user);
        inventory->UpsertMetagameObjectDto(dto);
        return inventory->Get(Text(key)).As<Kind>();
    }
    // The task has no rules, so CheckForCompletedTasks leaves it alone. It counts as done only if
    // it is recorded here, and no rule engine is needed.
    static void AddTask(MetagameObjectBase& board, int id, int stars, bool isDone) {
        auto task = Make<MetagameObjectTaskDto>();
        task->Id = id;
        task->Points = stars;
        board.Dto->CompletionTasks.push_back(task);
        if (isDone) board.TasksCompleted.Set(id, DateTime::UtcNow());
    }
};

}

TEST_F(MetagameBoards, ABoardAcceptsOnlyItsOwnOrCommonTiles) {
    auto board = Add<MetagameBoardModel>("Board.Sea", MetagameObjectType::Board);
    auto other = Add<MetagameBoardModel>("Board.Wood", MetagameObjectType::Board);
    auto shell = Add<MetagameTileModel>("Tile.Shell", MetagameObjectType::Tile, board->Dto->Id);
    auto leaf = Add<MetagameTileModel>("Tile.Leaf", MetagameObjectType::Tile, other->Dto->Id);
    auto plain = Add<MetagameTileModel>("Tile.Plain", MetagameObjectType::Tile);

    EXPECT_EQ(board->EquippedTileKey(), "Tile.Global");

    // The leaf belongs to the other board. The next attempt fails for a different reason: a board
    // has no parent here, but its type isn't accepted.
    EXPECT_FALSE(board->Equip(*leaf));
    EXPECT_FALSE(board->Equip(*other));
    EXPECT_TRUE(board->Equip(*plain));
    EXPECT_TRUE(board->Equip(*shell));
    // The plain tile fits but has been replaced by the shell, so this succeeds and changes
    // nothing.
    EXPECT_TRUE(board->Unequip(*plain));

    EXPECT_EQ(board->ToUserDto()->UserState.As<UserBoardState>()->EquippedTileKey, "Tile.Shell");
    // Sends the state through a record and back, as saving and loading would.
    inventory->UpsertUserMetagameObjectDto(board->ToUserDto());
    EXPECT_EQ(board->EquippedTileKey(), "Tile.Shell");
    EXPECT_TRUE(board->Unequip(*shell));
    EXPECT_EQ(board->EquippedTileKey(), "Tile.Global");
}

TEST_F(MetagameBoards, StarsAreCountedPerBoardPerTierAndInTotal) {
    auto metadata = Make<TierMetadata>();
    metadata->TierType = "PREMIUM";
    auto tier = Add<MetagameTierModel>("Tier.2", MetagameObjectType::Tier, 0, metadata);
    auto rule = Make<RuleDto>();
    auto ruleParams = Make<MetagameRuleParams>();
    ruleParams->Key = "BoardStars.All";
    ruleParams->Value = 30;
    rule->Params = ruleParams;
    tier->Dto->EligibilityRules.push_back(rule);
    auto sea = Add<MetagameBoardModel>("Board.Sea", MetagameObjectType::Board, tier->Dto->Id);
    auto wood = Add<MetagameBoardModel>("Board.Wood", MetagameObjectType::Board);
    AddTask(*sea, 1, 3, true);
    AddTask(*sea, 2, 5, false);
    AddTask(*wood, 3, 4, true);

    EXPECT_EQ(tier->TierType(), MetagameTierType::PREMIUM);
    EXPECT_EQ(tier->StarsToUnlock(), 30);
    // Only the sea board is the tier's child. Its first task is done, which gives 3 of 3 + 5 = 8
    // stars.
    EXPECT_EQ(tier->BoardStarsEarned(), 3);
    EXPECT_EQ(tier->BoardStarsTotalRequired(), 8);

    auto woodMetadata = Make<BoardStarsMetadata>();
    woodMetadata->BoardId = wood->Dto->Id;
    auto allStars = Add<MetagameBoardStarsModel>("BoardStars.All", MetagameObjectType::BoardStars);
    // Without metadata the stars of both boards count, 3 + 4 = 7, whether or not a board is in the
    // tier.
    EXPECT_EQ(allStars->CountOwned(), 7);
    auto woodStars =
        Add<MetagameBoardStarsModel>("BoardStars.Wood", MetagameObjectType::BoardStars, 0, woodMetadata);
    EXPECT_EQ(woodStars->CountOwned(), 4);
}

TEST_F(MetagameBoards, CollectiblesWearSkinsAndShardsShowProgress) {
    auto fox = Add<MetagameCollectibleModel>("Fox", MetagameObjectType::Collectible);
    auto red = Add<MetagameObjectBase>("Fox.Red", MetagameObjectType::CollectibleSkin, fox->Dto->Id);
    auto blue = Add<MetagameObjectBase>("Fox.Blue", MetagameObjectType::CollectibleSkin, fox->Dto->Id);

    EXPECT_TRUE(fox->Equip(*red));
    // A collectible refuses to take off a skin that it isn't wearing, where a board would return
    // true.
    EXPECT_FALSE(fox->Unequip(*blue));
    EXPECT_EQ(fox->EquippedSkinKey(), "Fox.Red");
    EXPECT_TRUE(fox->Unequip(*red));
    EXPECT_TRUE(fox->EquippedSkinKey().Empty());

    auto shardMetadata = Make<CollectibleSkinShardMetadata>();
    shardMetadata->AmountToComplete = 10;
    auto shard = Add<MetagameShardModel>(
        "Fox.Red.Shard", MetagameObjectType::CollectibleSkinShard, 0, shardMetadata, 4);
    // A shard's points are the amount owned, not points from tasks.
    EXPECT_EQ(shard->PointsEarned(), 4);
    EXPECT_EQ(shard->PointsTotalRequired(), 10);
}
