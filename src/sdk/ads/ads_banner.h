// A strip with an advert. The screen whose layout it is a part of makes room for it, or `_moved` gives way; where there is to be
// none, it has no height. The lobby of every upright window has one; a tall one goes by the setting
// "ads-banner-placement-eligibility", which may name matches and the lobbies of modes, too.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/observable_behaviour.h"
#include "sdk/ads/ad_reports.h"
#include "sdk/analytics/frame_rates.h"
#include "sdk/ads/house_network.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {
struct GameDetailDto;
}

namespace Harbix {

class AdsBanner final : public ObservableBehaviour {
public:
    static bool IsAllowedIn(const Lexaro::GameDetailDto& game);
    static void Describe(PartFields& f);

private:
    bool HasPlace() const;  // the page shows one if the server lets it
    Text WhyNone() const;  // in that place; "" when nothing is against it
    bool IsWanted() const { return HasPlace() && WhyNone().Empty(); }
    void TellWhyNone();
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTick() override;
    void Refresh();
    Text PlaceName() const;
    bool IsCovered() const;
    Routine Show();
    void Hide(const char* reason = "NONE");
    void Dismiss(const char* reason);
    Routine Slide(float to);
    void MakeRoom(float height);
    void GiveRoomBack();
    void Follow();
    void OfferNoAds();
    HouseNetwork* AtHand();  // who has one for the strip, or null

    // the second where the server has closed the first, or it has none
    HouseNetwork _network, _bidder{AdMediator::NIMBUS};
    const HouseAdvert* _advert = nullptr;  // the one that is seen
    float _room = 0;  // that `_moved` has made
    bool _isBelowAdvert = false;  // that fills the screen
    Corvane::FrameRates _frameRates;  // while it is
    Corvane::SdkService<AdReports> _reports;
    Text _toldWhyNone;  // by this page
    RoutineHandle _shown;
    Connections _connections;

    float _height = 96;
    Weak<RectTransform> _moved;  // what lies below it, where no layout makes room
    Text _archive;  // in a mode's lobby: that popup's, by which the setting names it

    Observable<bool> _isBannerLoaded;
    Observable<Ref<AssetConfig>> _picture;
    Observable<LocalizableString> _title;
    Observable<Color> _background;
    Observable<Action<>> _onFollow{{this, &AdsBanner::Follow}},
        _onBannerUpsellClick{{this, &AdsBanner::OfferNoAds}};
};

}
