// What a player's progress is made of: locks, tiles, cards. Each joins the manifest's record, which is the same for everybody,
// with the player's own.
#pragma once
#include "metagame/api/records/metagame_objects.h"

namespace Lexaro {

class MetagameObjectInventory;

class MetagameObjectBase : public Object {
public:
    Ref<MetagameObjectDto> Dto;  // shared by all players' objects of this key
    Weak<MetagameObjectInventory> Inventory;  // where its parent and its children are

    // The player's side.
    int UserId = 0;  // 0 before the server has spoken of it
    int Amount = 0;
    MetagameObjectStatus UserStatus{};  // as the server has it
    OrderedMap<int, DateTime> TasksCompleted;  // by id; this device may be ahead of the server
    OrderedMap<DateTime, MetagameObjectStatus> StatusHistory;

    void Hydrate(const UserMetagameObjectDto& user);
    Ref<UserMetagameObjectDto> ToUserDto() const;

    virtual MetagameObjectStatus Status() const;  // as it follows from rules, costs and tasks
    virtual bool IsEligible() const { return Holds(Dto->EligibilityRules); }
    int LevelToUnlock() const;  // 0 when no rule names one
    void CheckForCompletedTasks();
    virtual bool IsAheadOfServer() const {
        return Status() != UserStatus || TasksCompleted.Count() != _tasksOnServer;
    }

    virtual MetagameLockReason LockReason() const { return MetagameLockReason::UNDEFINED; }
    virtual MetagameRarity Rarity() const { return MetagameRarity::UNDEFINED; }
    virtual int PointsEarned() const;  // of its tasks
    virtual int PointsTotalRequired() const;
    int PointsRemainingToComplete() const { return std::max(PointsTotalRequired() - PointsEarned(), 0); }
    int GetCompletionRewardAmount(const Text& commodityKey) const;
    virtual int AmountOwned() const { return Amount; }
    virtual std::optional<int> AmountToComplete() const { return {}; }  // of those that take several copies
    virtual bool HasProgress() const { return !TasksCompleted.Empty(); }

protected:
    // What the player has put on it.
    virtual Ref<BaseUserState> GetUserState() const { return nullptr; }
    virtual void SetUserState(const Ref<BaseUserState>&) {}

    template <class Kind>
    std::vector<Ref<Kind>> Children() const {  // the active ones
        std::vector<Ref<Kind>> found;
        for (auto& child : AllChildren()) {
            if (auto wanted = child.template As<Kind>()) found.push_back(wanted);
        }
        return found;
    }

private:
    std::vector<Ref<MetagameObjectBase>> AllChildren() const;
    bool Holds(const std::vector<Ref<RuleDto>>& rules) const;
    size_t _tasksOnServer = 0;
};

// Keeps a feature closed while it is LOCKED.
class MetagameLockModel final : public MetagameObjectBase {};

// One of the pieces of which a tile is made. It takes several copies.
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
    std::vector<int> RelatedFeatureIds() const;  // where it is to be found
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

// Whoever may have it has it, unless it has a price.
class MetagameAvatarFrameModel final : public MetagameObjectBase {
public:
    MetagameObjectStatus Status() const override;
    MetagameLockReason LockReason() const override;
};

// ---- The masters: a currency, under it tiles that grow, under each its steps ----

class MetagameUpgradeableTileModel final : public MetagameTileObject {
public:
    int CurrencyToComplete() const;  // as its task "Currency" says
    int PointsEarned() const override;  // what the player has of the currency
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

// The objects of one player, in the order in which they became known.
class MetagameObjectInventory : public Tracked {
public:
    using Objects = std::vector<Ref<MetagameObjectBase>>;

    // Whether active or not; null when there is none.
    Ref<MetagameObjectBase> TryGetMetagameObject(const Text& key) const { return _objects.Get(key); }
    Ref<MetagameObjectBase> Get(int id) const;
    Objects GetMetagameObjects() const;

    // Only active ones.
    Ref<MetagameObjectBase> Get(const Text& key) const;
    Objects Get(MetagameObjectType type) const;
    Objects Get() const;
    OrderedMap<int, Ref<MetagameObjectBase>> GetObjectsAvailableForCompletion() const;  // by id
    static bool IsActive(const MetagameObjectBase& object);

    // Either may come first.
    void UpsertMetagameObjectDto(const Ref<MetagameObjectDto>& dto);
    void UpsertUserMetagameObjectDto(const Ref<UserMetagameObjectDto>& user);
    Ref<UserMetagameObjectDto> GetUserObjectDto(const Text& key) const { return _userDtos.Get(key); }
    OrderedMap<Text, Ref<UserMetagameObjectDto>> GetAndSetUserMetagameObjectDtos();  // as the objects are now
    void Clear() { _objects = {}, _userDtos = {}; }

private:
    OrderedMap<Text, Ref<MetagameObjectBase>> _objects;
    OrderedMap<Text, Ref<UserMetagameObjectDto>> _userDtos;  // also of keys that the manifest hasn't yet
};

}
