#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Lexaro {

class MetagameObjectBase;
struct EquipMetagameObjectRequest;
struct LexaroProfileModel;
struct ManifestResponse;
struct UserMetagameObjectDto;

// Objects of the player's own have changed.
struct MetagameObjectsUpdatedEvent : SingletonEvent<MetagameObjectsUpdatedEvent> {
    std::vector<Text> Keys;  // each once
};

struct MetagameObjectsPendingCompletion {
    std::vector<Ref<MetagameObjectBase>> ObjectsPendingCompletion;
};

// Keeps the manifest of metagame objects, and the player's own objects in step with the server.
class IMetagameObjectService : public virtual IBaseService {
public:
    using UserDtos = std::vector<Ref<UserMetagameObjectDto>>;

    virtual void LoadRootManifest(Answer<bool> callback) = 0;  // what is kept will do
    // by what has changed since
    virtual void UpdateManifest(Answer<bool> callback, NetworkRequestPriority) = 0;
    virtual void RefreshInventory() = 0;  // from the whole manifest anew
    // for the caller alone: nothing is kept
    virtual void ManifestByRoot(std::vector<int> rootIds, Answer<Ref<ManifestResponse>>) = 0;

    virtual void LoadUserInventory(LexaroProfileModel&, const UserDtos&) = 0;
    virtual bool LoadUserInventoryCache() = 0;  // the player's own, if this device has kept any
    virtual void SaveUserInventoryCache() = 0;

    // Asks the server about objects that seem to have moved on; answers with the keys that it spoke of.
    virtual void Eval(std::vector<Text> updatedKeys = {}, Answer<std::vector<Text>> callback = nullptr) = 0;
    virtual void Complete(const Text& key, Answer<bool> callback) = 0;
    virtual void EquipMetagameObject(Ref<EquipMetagameObjectRequest>, Answer<bool> callback) = 0;
};

}
