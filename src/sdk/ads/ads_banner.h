// A strip with an advert. The screen whose layout it is a part of makes room for it; where there is to be none, it has no height.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/observable_behaviour.h"
#include "sdk/ads/house_network.h"

namespace Engine {
class LayoutElement;
}

namespace Harbix {

class AdsBanner final : public ObservableBehaviour {
private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDisabled() override { _connections.Clear(), _shown.Stop(); }
    void Refresh();
    Routine Show();
    Routine Slide(float to);
    void Follow();
    void OfferNoAds();

    HouseNetwork _network;
    const HouseAdvert* _advert = nullptr;
    RoutineHandle _shown;
    Connections _connections;

    Observable<bool> _isBannerLoaded;
    Observable<Ref<AssetConfig>> _picture;
    Observable<LocalizableString> _title;
    Observable<Color> _background;
    Observable<Action<>> _onFollow{{this, &AdsBanner::Follow}}, _onBannerUpsellClick{{this, &AdsBanner::OfferNoAds}};
};

}
