// Keeps the metagame objects up to date. These are the tiles, cards, locks and other things that make up the
// player's progress.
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

// Raised when some of the player's own objects have changed.
struct MetagameObjectsUpdatedEvent : SingletonEvent<MetagameObjectsUpdatedEvent> {
    std::vector<Text> Keys;  // without duplicates
};

// Raised when the player has done all tasks of these objects. They can now be completed.
struct MetagameObjectsPendingCompletion {
    std::vector<Ref<MetagameObjectBase>> ObjectsPendingCompletion;
};

// The manifest is the server's list of all metagame objects, which is the same for all players. This service
// keeps a copy of it, and keeps the player's own objects in step with the server.
class IMetagameObjectService : public virtual IBaseService {
public:
    using UserDtos = std::vector<Ref<UserMetagameObjectDto>>;

    // Uses the copy on this device if there is one, and updates it in the background.
    virtual void LoadRootManifest(Answer<bool> callback) = 0;
    // Only fetches what has changed since the last update.
    virtual void UpdateManifest(Answer<bool> callback, NetworkRequestPriority) = 0;
    // Fetches the whole manifest again, and updates the player's objects and cosmetics with it.
    virtual void RefreshInventory() = 0;
    // Fetches the objects below these roots for the caller. The copy of the manifest doesn't change.
    virtual void ManifestByRoot(std::vector<int> rootIds, Answer<Ref<ManifestResponse>>) = 0;

    virtual void LoadUserInventory(LexaroProfileModel&, const UserDtos&) = 0;
    // Loads the player's own objects as they were last saved on this device. Returns false if there are none.
    virtual bool LoadUserInventoryCache() = 0;
    virtual void SaveUserInventoryCache() = 0;

    // Checks the tasks of the player's objects. If some objects are ahead of what the server has last said,
    // asks the server about them, and answers with the keys of the objects that it sends back.
    // `updatedKeys` are objects that the caller has changed. They are reported with the others.
    virtual void Eval(std::vector<Text> updatedKeys = {}, Answer<std::vector<Text>> callback = nullptr) = 0;
    virtual void Complete(const Text& key, Answer<bool> callback) = 0;
    virtual void EquipMetagameObject(Ref<EquipMetagameObjectRequest>, Answer<bool> callback) = 0;
};

}
