// A banner: a strip that shows one advert after the other. While it shows none, it has no height. Either
// the layout of the screen makes room for the banner, or the banner moves or shrinks the node `_moved`.
//
// The lobby has a banner in every upright window. If the window is tall, the setting
// "ads-banner-placement-eligibility" decides instead. It can also allow banners in matches and in the
// lobbies of modes.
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
    bool IsAllowedHere() const;  // whether this page may have a banner at all
    Text WhyNoBanner() const;  // why it has none nevertheless, or "" if it may have one
    bool ShouldShow() const { return IsAllowedHere() && WhyNoBanner().Empty(); }
    void ReportAbsence();
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTick() override;
    void Refresh();
    Text PlacementName() const;
    bool IsCovered() const;
    Routine ShowAdverts();  // ends when the player may see no more banners, or by Hide()
    void Hide(const char* reason = "NONE");
    void Dismiss(const char* reason);
    Routine SlideTo(float to);
    void MakeRoom(float height);
    void Collapse();
    void FollowLink();
    void OfferNoAds();
    HouseNetwork* NetworkWithAdvert();  // the network that has an advert ready, or null

    HouseNetwork _network;
    HouseNetwork _bidder{AdMediator::NIMBUS};  // used while _network is disabled or has no advert
    const HouseAdvert* _advert = nullptr;  // the advert on the screen
    float _reservedHeight = 0;  // the height for which _moved has made room
    bool _isBelowAdvert = false;  // whether another advert fills the screen
    Corvane::FrameRates _frameRates;  // measured while _advert is shown
    Corvane::SdkService<AdReports> _reports;
    Text _reportedAbsence;  // the last reason that was reported since this page was opened
    RoutineHandle _showRoutine;
    Connections _connections;

    float _height = 96;
    Weak<RectTransform> _moved;  // the node that makes room, if no layout does
    // The archive that contains the mode's lobby. The setting names the lobby by it. Empty outside such
    // lobbies.
    Text _archive;

    Observable<bool> _isBannerLoaded;
    Observable<Ref<AssetConfig>> _picture;
    Observable<LocalizableString> _title;
    Observable<Color> _background;
    Observable<Action<>> _onFollow{{this, &AdsBanner::FollowLink}},
        _onBannerUpsellClick{{this, &AdsBanner::OfferNoAds}};
};

}
