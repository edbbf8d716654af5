// The objects that make up a player's progress: locks, tiles, cards and others. Each object combines a record
// of the manifest, which is the same for all players, with the record of one player.
#pragma once
#include "metagame/api/records/metagame_objects.h"

namespace Lexaro {

class MetagameObjectInventory;

class MetagameObjectBase : public Object {
public:
    Ref<MetagameObjectDto> Dto;  // from the manifest; all players' objects with this key share it
    Weak<MetagameObjectInventory> Inventory;  // also contains the object's parent and children

    // From the player's record.
    int UserId = 0;  // 0 until the server has sent a record for this object
    int Amount = 0;
    MetagameObjectStatus UserStatus{};  // according to the server
    OrderedMap<int, DateTime> TasksCompleted;  // by the task's id; may be ahead of the server
    OrderedMap<DateTime, MetagameObjectStatus> StatusHistory;

    void Hydrate(const UserMetagameObjectDto& user);
    Ref<UserMetagameObjectDto> ToUserDto() const;

    // Works out the status from the server's status, the rules, the costs and the tasks.
    virtual MetagameObjectStatus Status() const;
    virtual bool IsEligible() const { return MeetsRules(Dto->EligibilityRules); }
    int LevelToUnlock() const;  // 0 if no rule asks for a level
    void CheckForCompletedTasks();
    virtual bool IsAheadOfServer() const {
        return Status() != UserStatus || TasksCompleted.Count() != _tasksOnServer;
    }

    virtual MetagameLockReason LockReason() const { return MetagameLockReason::UNDEFINED; }
    virtual MetagameRarity Rarity() const { return MetagameRarity::UNDEFINED; }
    virtual int PointsEarned() const;  // for completed tasks
    virtual int PointsTotalRequired() const;
    int PointsRemainingToComplete() const { return std::max(PointsTotalRequired() - PointsEarned(), 0); }
    int GetCompletionRewardAmount(const Text& commodityKey) const;
    virtual int CountOwned() { return Amount; }
    // How many copies the player needs. Empty for objects that don't need several copies.
    virtual std::optional<int> AmountToComplete() const { return {}; }
    virtual bool HasProgress() const { return !TasksCompleted.Empty(); }

protected:
    // What the player has equipped the object with. Only boards and collectibles have such a state.
    virtual Ref<BaseUserState> GetUserState() const { return nullptr; }
    virtual void SetUserState(const Ref<BaseUserState>&) {}

    // Returns only active children.
    template <class Kind>
    std::vector<Ref<Kind>> Children() const {
        std::vector<Ref<Kind>> found;
        for (auto& child : AllChildren()) {
            if (auto wanted = child.template As<Kind>()) found.push_back(wanted);
        }
        return found;
    }

private:
    std::vector<Ref<MetagameObjectBase>> AllChildren() const;
    bool MeetsRules(const std::vector<Ref<RuleDto>>& rules) const;
    size_t _tasksOnServer = 0;  // how many completed tasks the server has reported
};

// Locks a feature of the game as long as the status is LOCKED.
class MetagameLockModel final : public MetagameObjectBase {};

// One of the cards that make up a tile. The player completes it by collecting several copies.
class MetagameCardModel final : public MetagameObjectBase {
public:
    MetagameRarity Rarity() const override;
    int PointsEarned() const override;
    int PointsTotalRequired() const override;
    std::optional<int> AmountToComplete() const override { return PointsTotalRequired(); }
    bool HasProgress() const override { return Amount > 0 || MetagameObjectBase::HasProgress(); }
};

class MetagameTileObject : public MetagameObjectBase {
public:
    MetagameObjectStatus Status() const override {
        return Amount > 0 ? MetagameObjectStatus::OWNED : MetagameObjectBase::Status();
    }
    MetagameLockReason LockReason() const override;
    MetagameRarity Rarity() const override;
    std::vector<int> RelatedFeatureIds() const;  // the features that can bring the tile
};

class MetagameTileModel final : public MetagameTileObject {
public:
    std::vector<Ref<MetagameCardModel>> GetCards() const { return Children<MetagameCardModel>(); }
    bool HasProgress() const override;
};

class MetagameCollectionModel final : public MetagameObjectBase {
public:
    std::vector<Ref<MetagameTileModel>> GetTiles() const { return Children<MetagameTileModel>(); }
};

// The player owns a frame as soon as its rules are met, unless the frame must be bought.
class MetagameAvatarFrameModel final : public MetagameObjectBase {
public:
    MetagameObjectStatus Status() const override;
    MetagameLockReason LockReason() const override;
};

// ---- The masters ----
// Each currency of the masters has collections. A collection stands for one tile that the player can upgrade,
// and the collection's tiles are the steps of that tile.

class MetagameUpgradeableTileModel final : public MetagameTileObject {
public:
    int CurrencyToComplete() const;  // the amount that the task "Currency" asks for
    int PointsEarned() const override;  // how much of the currency the player has
    int PointsTotalRequired() const override { return CurrencyToComplete(); }
};

class MetagameLexaroMastersCurrencyModel;

class MetagameUpgradeableCollectionModel final : public MetagameObjectBase {
public:
    Ref<MetagameLexaroMastersCurrencyModel> GetCurrency() const;
    std::vector<Ref<MetagameUpgradeableTileModel>> GetTiles() const {
        return Children<MetagameUpgradeableTileModel>();
    }
};

class MetagameLexaroMastersCurrencyModel final : public MetagameObjectBase {
public:
    std::vector<Ref<MetagameUpgradeableCollectionModel>> GetUpgradeableCollections() const {
        return Children<MetagameUpgradeableCollectionModel>();
    }
};

// All objects of one player, in the order in which they were added.
class MetagameObjectInventory : public Tracked {
public:
    using Objects = std::vector<Ref<MetagameObjectBase>>;

    // These find inactive objects, too. The first two return null if there is no such object.
    Ref<MetagameObjectBase> TryGetMetagameObject(const Text& key) const { return _objects.Get(key); }
    Ref<MetagameObjectBase> Get(int id) const;
    Objects GetMetagameObjects() const;

    // These return only active objects.
    Ref<MetagameObjectBase> Get(const Text& key) const;
    Objects Get(MetagameObjectType type) const;
    Objects Get() const;
    OrderedMap<int, Ref<MetagameObjectBase>> GetObjectsAvailableForCompletion() const;  // by id
    static bool IsActive(const MetagameObjectBase& object);

    // The manifest's record and the player's record of an object may arrive in any order.
    void UpsertMetagameObjectDto(const Ref<MetagameObjectDto>& dto);
    void UpsertUserMetagameObjectDto(const Ref<UserMetagameObjectDto>& user);
    Ref<UserMetagameObjectDto> GetUserObjectDto(const Text& key) const { return _userDtos.Get(key); }
    // Updates the player's records from the objects, and returns them.
    OrderedMap<Text, Ref<UserMetagameObjectDto>> GetAndSetUserMetagameObjectDtos();
    void Clear() {
        _objects = {};
        _userDtos = {};
    }

private:
    OrderedMap<Text, Ref<MetagameObjectBase>> _objects;
    OrderedMap<Text, Ref<UserMetagameObjectDto>> _userDtos;  // also for keys that aren't in the manifest yet
};

}
