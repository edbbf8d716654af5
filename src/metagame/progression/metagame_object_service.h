// Loads the manifest of metagame objects, and keeps the player's own objects in step with the server.
#pragma once
#include "framework/mvvm/of_player.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/metagame_objects.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {
class DiskBasedCache;
}

namespace Lexaro {

class ILexaroProfileService;

struct ObjectsOfPlayer {
    OrderedMap<Text, Ref<MetagameObjectDto>> _manifest;
    DateTime _lastModified;  // the newest DateModified in _manifest

    // Only one check is under way at a time. These keys and callbacks wait for the next one.
    std::vector<Text> _keysToCheck;
    std::vector<Answer<std::vector<Text>>> _checkCallbacks;
    std::weak_ptr<char> _runningCheck;  // expires with the request, even if it is dropped without an answer

    std::set<Text> _completingKeys;  // keys whose completion has been requested
    // Keys whose completion the server has refused. They aren't requested again before this time.
    std::map<Text, DateTime> _coolDowns;
};

class MetagameObjectService : public BaseService,
                              OfPlayer<ObjectsOfPlayer>,
                              public IMetagameObjectService,
                              public Tracked {
public:
    MetagameObjectService();

    void LoadRootManifest(Answer<bool> callback) override;
    void UpdateManifest(Answer<bool> callback, NetworkRequestPriority priority) override;
    void RefreshInventory() override;
    void ManifestByRoot(std::vector<int> rootIds, Answer<Ref<ManifestResponse>> callback) override;

    void LoadUserInventory(LexaroProfileModel& profile, const UserDtos& userDtos) override;
    bool LoadUserInventoryCache() override;
    void SaveUserInventoryCache() override;

    void Eval(std::vector<Text> updatedKeys = {}, Answer<std::vector<Text>> callback = nullptr) override;
    void Complete(const Text& key, Answer<bool> callback) override;
    void EquipMetagameObject(Ref<EquipMetagameObjectRequest> request, Answer<bool> callback) override;

private:
    MetagameObjectInventory& OwnInventory() const;
    void UpdateInventory(MetagameObjectInventory& inventory, const UserDtos& userDtos) const;
    void ApplyManifest(const ManifestResponse& manifest);
    // Objects that the server no longer has become inactive, and aren't saved any more.
    void DropMissing(const ManifestResponse& wholeManifest);
    void SendWaitingChecks();
    bool OnCompleted(const Text& key, const CompleteMetagameObjectResponse& response);
    void ClearCache();

    // ---- metagame_commands.cpp ----
    void AddConsoleCommands();
    // Ignores upper and lower case. Returns null if there is no such object.
    Ref<MetagameObjectBase> FindForConsole(const Text& key) const;
    // Returns the object with this key, followed by all objects that have it as their root.
    MetagameObjectInventory::Objects GetMetagameObjectsByCommodityKey(const Text& key) const;
    void ResetObjects(const MetagameObjectInventory::Objects& objects);

    Connections _lasting;
    Service<ILexaroProfileService> _profile;
    Service<DiskBasedCache> _cache;
};

}
