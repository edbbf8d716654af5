// Boards, on which the player earns stars, and collectibles, which are made of shards and can wear skins.
#pragma once
#include "metagame/api/metagame_objects.h"

namespace Lexaro {

// An object that the player can equip with another one that belongs to it, as a board with a tile.
class MetagameEquippableObject : public MetagameObjectBase {
public:
    virtual bool Equip(const MetagameObjectBase& part);  // false if the part doesn't fit
    virtual bool Unequip(const MetagameObjectBase& part) = 0;

protected:
    virtual bool AcceptsPart(MetagameObjectType type) const = 0;
    bool CanEquip(const MetagameObjectBase& part) const;
    Text _equippedKey;
};

class MetagameBoardModel final : public MetagameEquippableObject {
public:
    Text EquippedTileKey() const { return _equippedKey.OrIfEmpty("Tile.Global"); }
    bool Unequip(const MetagameObjectBase& tile) override;  // the board then has the common tile
    bool IsEligible() const override { return Amount >= 1 || MetagameObjectBase::IsEligible(); }

private:
    bool AcceptsPart(MetagameObjectType type) const override {
        return type == MetagameObjectType::Tile || type == MetagameObjectType::UpgradeableTile;
    }
    Ref<BaseUserState> GetUserState() const override;
    void SetUserState(const Ref<BaseUserState>& state) override;
};

// The stars of one board, or of all boards. CountOwned counts them with each call. Before that, it checks
// which tasks of the boards the player has completed.
class MetagameBoardStarsModel final : public MetagameObjectBase {
public:
    int CountOwned() override;
    MetagameObjectStatus Status() const override { return MetagameObjectStatus::UNLOCKED; }
    bool IsAheadOfServer() const override { return false; }

private:
    bool _isCounting = false;  // the tasks of a board may ask for the stars, too
};

class MetagameBoardXpModel final : public MetagameObjectBase {
public:
    std::optional<int> AmountToComplete() const override;
};

// A group of boards that are unlocked together, for a certain number of stars.
class MetagameTierModel final : public MetagameObjectBase {
public:
    MetagameTierType TierType() const;
    int StarsToUnlock() const;
    int BoardStarsEarned() const;
    int BoardStarsTotalRequired() const;
};

class MetagameCollectibleModel final : public MetagameEquippableObject {
public:
    const Text& EquippedSkinKey() const { return _equippedKey; }
    bool Unequip(const MetagameObjectBase& skin) override;  // false if the skin isn't equipped

private:
    bool AcceptsPart(MetagameObjectType type) const override {
        return type == MetagameObjectType::CollectibleSkin;
    }
    Ref<BaseUserState> GetUserState() const override;
    void SetUserState(const Ref<BaseUserState>& state) override;
};

// A piece of a collectible or of a skin.
class MetagameShardModel final : public MetagameObjectBase {
public:
    std::optional<int> AmountToComplete() const override;
    int PointsEarned() const override { return Amount; }
    int PointsTotalRequired() const override { return *AmountToComplete(); }
};

}
