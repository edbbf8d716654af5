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

    virtual void LoadRootManifest(Answer<bool> callback) { callback(true); }  // what is kept will do
    virtual void UpdateManifest(Answer<bool> /*callback*/, NetworkRequestPriority) {}  // by what has changed since
    virtual void RefreshInventory() {}                                                 // from the whole manifest anew
    virtual void ManifestByRoot(std::vector<int> /*rootIds*/, Answer<Ref<ManifestResponse>>) {}  // for the caller alone: nothing is kept

    virtual void LoadUserInventory(LexaroProfileModel&, const UserDtos&) {}
    virtual bool LoadUserInventoryCache() { return false; }  // the player's own, if this device has kept any
    virtual void SaveUserInventoryCache() {}

    // Asks the server about objects that seem to have moved on; answers with the keys that it spoke of.
    virtual void Eval(std::vector<Text> /*updatedKeys*/ = {}, Answer<std::vector<Text>> /*callback*/ = nullptr) {}
    virtual void Complete(const Text& /*key*/, Answer<bool> /*callback*/) {}
    virtual void EquipMetagameObject(Ref<EquipMetagameObjectRequest>, Answer<bool> /*callback*/) {}
};

}
