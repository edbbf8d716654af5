/*
 * Works out which parts an object can wear, and how many stars or shards the player has and needs.
 * Equipping only changes a key in memory, which travels to and from the player's record through
 * GetUserState and SetUserState. Star counts are added up from the boards' completed tasks
 * whenever they are asked for.
 */
#include "metagame/api/metagame_boards.h"

#include "metagame/api/records/metagame_metadata.h"
#include "metagame/api/records/metagame_state.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

static const char AllBoardStars[] = "BoardStars.All";

template <class Metadata>
static int AmountToCompleteIn(const MetagameObjectDto& dto) {
    auto metadata = dto.Metadata.As<Metadata>();
    return metadata ? metadata->AmountToComplete : 0;
}

// ---- Boards and collectibles ----

bool MetagameEquippableObject::CanEquip(const MetagameObjectBase& part) const {
    // A part without a parent fits all objects that accept its type. One with a parent fits that
    // parent alone.
    return (part.Dto->ParentId <= 0 || part.Dto->ParentId == Dto->Id) &&
        AcceptsPart(part.Dto->MetagameObjectType);
}

bool MetagameEquippableObject::Equip(const MetagameObjectBase& part) {
    if (!CanEquip(part)) return false;
    _equippedKey = part.Dto->Key;
    return true;
}

bool MetagameBoardModel::Unequip(const MetagameObjectBase& tile) {
    // The result tells whether the tile fits, not whether it was equipped. Taking off a fitting
    // tile that isn't on the board succeeds and leaves the equipped one in place.
    if (!CanEquip(tile)) return false;
    if (tile.Dto->Key == _equippedKey) _equippedKey = {};
    return true;
}

Ref<BaseUserState> MetagameBoardModel::GetUserState() const {
    auto state = Make<UserBoardState>();
    state->EquippedTileKey = EquippedTileKey();
    return state;
}

void MetagameBoardModel::SetUserState(const Ref<BaseUserState>& state) {
    // A state of another kind is ignored, and the equipped tile stays as it was.
    if (auto board = state.As<UserBoardState>()) _equippedKey = board->EquippedTileKey;
}

bool MetagameCollectibleModel::Unequip(const MetagameObjectBase& skin) {
    if (!CanEquip(skin) || skin.Dto->Key != _equippedKey) return false;
    _equippedKey = {};
    return true;
}

Ref<BaseUserState> MetagameCollectibleModel::GetUserState() const {
    auto state = Make<UserCollectibleState>();
    state->EquippedSkinKey = _equippedKey;
    return state;
}

void MetagameCollectibleModel::SetUserState(const Ref<BaseUserState>& state) {
    if (auto collectible = state.As<UserCollectibleState>()) _equippedKey = collectible->EquippedSkinKey;
}

// ---- Stars and experience ----

int MetagameBoardStarsModel::CountOwned() {
    if (UserId < 1 || !Inventory) return 0;
    auto metadata = Dto->Metadata.As<BoardStarsMetadata>();
    if (metadata && metadata->BoardId > 0) {
        auto board = Inventory->Get(metadata->BoardId);
        return board ? board->PointsEarned() : 0;
    }
    // A board's task may ask for the stars of all boards, which leads back to this function. That inner call
    // only adds up the stars, because checking the tasks again would never end.
    const bool isInnerCall = std::exchange(_isCounting, true);
    int stars = 0;
    for (auto& board : Inventory->Get(MetagameObjectType::Board)) {
        if (!isInnerCall) board->CheckForCompletedTasks();
        stars += board->PointsEarned();
    }
    // Only the outer call clears the flag. If an inner call did so, the next task that asks for
    // the stars would start checking all boards again.
    if (!isInnerCall) _isCounting = false;
    return stars;
}

std::optional<int> MetagameBoardXpModel::AmountToComplete() const {
    return AmountToCompleteIn<BoardXpMetadata>(*Dto);
}

std::optional<int> MetagameShardModel::AmountToComplete() const {
    // The metadata is of one kind, and the other lookup gives 0, so the maximum picks the one that
    // applies: max(0, 10) is 10 for a skin's shard. There is always a value, which
    // PointsTotalRequired relies on.
    return std::max(AmountToCompleteIn<CollectibleShardMetadata>(*Dto),
        AmountToCompleteIn<CollectibleSkinShardMetadata>(*Dto));
}

// ---- Tiers ----

MetagameTierType MetagameTierModel::TierType() const {
    auto metadata = Dto->Metadata.As<TierMetadata>();
    if (!metadata) return MetagameTierType::UNDEFINED;
    return ParseEnum<MetagameTierType>(metadata->TierType).value_or(MetagameTierType::UNDEFINED);
}

int MetagameTierModel::StarsToUnlock() const {
    for (auto& rule : Dto->EligibilityRules) {
        // Rules of other kinds have no such parameters and are passed over. Only the top level is
        // searched, not the rules inside a group.
        if (auto ruleParams = rule->Params.As<MetagameRuleParams>();
            ruleParams && ruleParams->Key == AllBoardStars) {
            return ruleParams->Value;
        }
    }
    return 0;
}

int MetagameTierModel::BoardStarsEarned() const {
    int stars = 0;
    for (auto& board : Children<MetagameBoardModel>()) stars += board->PointsEarned();
    return stars;
}

int MetagameTierModel::BoardStarsTotalRequired() const {
    int stars = 0;
    for (auto& board : Children<MetagameBoardModel>()) stars += board->PointsTotalRequired();
    return stars;
}

}
