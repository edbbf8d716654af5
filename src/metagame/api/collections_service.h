// The albums of tiles and frames.
#pragma once
#include "app/lobby/api/enums/lobby.h"
#include "app/lobby/api/navigation_views.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct CompressedImageDto;

class ICollectionsService : public virtual IBaseService {
public:
    virtual bool FeatureEnabled() const { return false; }
    virtual bool HasFtueToRun() const { return false; }
    virtual FeatureAccessPointLocation AccessPoint() const { return FeatureAccessPointLocation::NONE; }
    virtual NavigationViews GetLobbyNavigationView() const { return NavigationViews::LOBBY_TILES; }
    virtual Ref<CompressedImageDto> GetThemedCoinAsset(const Text& /*commodityKey*/) const { return nullptr; }
};

}
