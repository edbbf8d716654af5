// What a player's progress is made of: locks, tiles, cards. Each joins the manifest's record, which is the same for everybody,
// with the player's own.
#pragma once
#include "metagame/api/records/metagame_objects.h"

namespace Lexaro {

class MetagameObjectBase : public Object {
public:
    Ref<MetagameObjectDto> Dto;  // shared by all players' objects of this key

    // The player's side.
    int UserId = 0;  // 0 before the server has spoken of it
    int Amount = 0;
    MetagameObjectStatus UserStatus{};         // as the server has it
    OrderedMap<int, DateTime> TasksCompleted;  // by id; this device may be ahead of the server

    void Hydrate(const UserMetagameObjectDto& user);
    Ref<UserMetagameObjectDto> ToUserDto() const;

    virtual MetagameObjectStatus Status() const;  // as it follows from rules, costs and tasks
    bool IsEligible() const { return Holds(Dto->EligibilityRules); }
    int LevelToUnlock() const;  // 0 when no rule names one
    void CheckForCompletedTasks();
    bool IsAheadOfServer() const { return Status() != UserStatus || TasksCompleted.Count() != _tasksOnServer; }

private:
    bool Holds(const std::vector<Ref<RuleDto>>& rules) const;
    size_t _tasksOnServer = 0;
};

// Keeps a feature closed while it is LOCKED.
class MetagameLockModel final : public MetagameObjectBase {};

class MetagameTileModel final : public MetagameObjectBase {
public:
    MetagameObjectStatus Status() const override { return Amount > 0 ? MetagameObjectStatus::OWNED : MetagameObjectBase::Status(); }
};

// The objects of one player, in the order in which they became known.
class MetagameObjectInventory {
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
    void Clear() { *this = {}; }

private:
    OrderedMap<Text, Ref<MetagameObjectBase>> _objects;
    OrderedMap<Text, Ref<UserMetagameObjectDto>> _userDtos;  // also of keys that the manifest hasn't yet
};

}
