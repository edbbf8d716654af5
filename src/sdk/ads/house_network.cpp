#include "sdk/ads/house_network.h"

#include "engine/parts.h"
#include "metagame/api/level_up_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/random.h"
#include "sdk/ads/remote_ads.h"

namespace Harbix {

static constexpr double LoadSeconds = 1, FirstPause = 2, LongestPause = 64;
static constexpr double FixedRevenue = 0.002, LeastBid = 0.001, MostBid = 0.004;

void HouseAdvert::Describe(PartFields& f) {
    PART_FIELDS(f, HouseAdvert, Picture, Title, Line, Background, Link, Lock, OnlyInVideos);
}
void HouseAdverts::Describe(PartFields& f) {
    PART_FIELDS(f, HouseAdverts, Adverts);
}

void HouseNetwork::Load(AdType type) {
    if (IsAvailable(type) || _asking.contains(type)) return;
    _loading[type].Stop();
    _loading[type] = _routines.Start(Loading(type));
}

// A bid is ignored if it takes longer than the remote configuration allows.
static bool IsTooLate(AdMediator mediator, AdType type) {
    return mediator == AdMediator::NIMBUS && RemoteAds::BidTimeout({RemoteAds::TagOf(type)}) < LoadSeconds;
}

Routine HouseNetwork::Loading(AdType type) {
    for (double pause = FirstPause;; pause = std::min(2 * pause, LongestPause)) {
        _asking.insert(type);
        OnRequested.Raise(type);
        co_await RealSeconds(LoadSeconds);
        _asking.erase(type);
        if (trouble != Trouble::NOTHING_TO_SHOW && !IsTooLate(Mediator, type)) break;
        OnLoadFailed.Raise(type);
        co_await RealSeconds(pause);
    }
    const bool isBid = Mediator == AdMediator::NIMBUS;
    const HouseAdvert* advert = Next(type);
    const double revenue =
        isBid ? std::lerp(LeastBid, MostBid, ThreadSafeRandom::Random().NextDouble()) : FixedRevenue;
    _available[type] = {advert, revenue};
    OnAvailable.Raise(type);
}

HouseNetwork::Offer HouseNetwork::AtHand(AdType type) const {
    const auto found = _available.find(type);
    return found == _available.end() ? Offer() : found->second;
}

const HouseAdvert* HouseNetwork::Take(AdType type) {
    const auto* advert = AtHand(type).Advert;
    _available.erase(type);
    return trouble == Trouble::FAILS_TO_SHOW ? nullptr : advert;
}

const HouseAdvert* HouseNetwork::Next(AdType type) {
    if (!_adverts) _adverts = Assets::Load<HouseAdverts>("ads/HouseAdverts");
    const HouseAdvert* locked = nullptr;
    for (size_t i = 0; _adverts && i < _adverts->Adverts.size(); ++i) {
        auto& advert = _adverts->Adverts[_next % _adverts->Adverts.size()];
        ++_next;
        if (type == AdType::INTERSTITIAL && advert.OnlyInVideos) continue;
        if (!Service<Lexaro::ILevelUpService>()->CheckFeatureLocked(advert.Lock)) return &advert;
        locked = &advert;
    }
    return locked;
}

}
