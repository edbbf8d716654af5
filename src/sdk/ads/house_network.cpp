/*
 * Imitates an advert network: a load takes a second, then succeeds or fails, and a failure is
 * tried again after a pause. Load starts a routine for one type, which ends by storing an offer
 * and raising OnAvailable. PopAdvert takes the offer out, and the next advert needs another Load.
 * One index runs through the adverts for all types together.
 */
#include "sdk/ads/house_network.h"

#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "metagame/api/level_up_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/random.h"
#include "sdk/ads/remote_ads.h"

namespace Harbix {

static constexpr double LoadSeconds = 1, FirstPauseSeconds = 2, MaxPauseSeconds = 64;
static constexpr double FixedRevenue = 0.002, MinBid = 0.001, MaxBid = 0.004;

void HouseAdvert::Describe(PartFields& f) {
    PART_FIELDS(f, HouseAdvert, Picture, Title, Line, Background, Link, Lock, OnlyInVideos);
    f.Check(&HouseAdvert::CheckTexts);
}
void HouseAdvert::CheckTexts() const {
    CheckTextKey(Title);
    CheckTextKey(Line);
}

void HouseAdverts::Describe(PartFields& f) {
    PART_FIELDS(f, HouseAdverts, Adverts);
}

void HouseNetwork::Load(AdType type) {
    if (IsAvailable(type) || _requestedTypes.contains(type)) return;
    // A routine that is waiting out a pause passes the check above. It is stopped here, so that
    // this call tries at once and two routines don't load the same type.
    _loadRoutines[type].Stop();
    _loadRoutines[type] = _routines.Start(LoadUntilAvailable(type));
}

bool HouseNetwork::CancelLoad(AdType type) {
    _loadRoutines[type].Stop();
    return _requestedTypes.erase(type) > 0;
}

// A bid is ignored if it takes longer than the remote configuration allows.
static bool IsTooLate(AdMediator mediator, AdType type) {
    // A timeout under one second makes a NIMBUS load fail; the other mediators have no such limit.
    return mediator == AdMediator::NIMBUS && RemoteAds::BidTimeout({RemoteAds::TagOf(type)}) < LoadSeconds;
}

Routine HouseNetwork::LoadUntilAvailable(AdType type) {
    // Pauses last 2, 4, 8, 16, 32 and then 64 seconds. With a second for each load, the first
    // requests come at 0, 3, 8 and 17 seconds.
    for (double pause = FirstPauseSeconds;; pause = std::min(2 * pause, MaxPauseSeconds)) {
        _requestedTypes.insert(type);
        OnRequested.Raise(type);
        co_await RealSeconds(LoadSeconds);
        _requestedTypes.erase(type);
        if (simulatedTrouble != Trouble::NOTHING_TO_SHOW && !IsTooLate(Mediator, type)) break;
        OnLoadFailed.Raise(type);
        co_await RealSeconds(pause);
    }
    const bool isBid = Mediator == AdMediator::NIMBUS;
    const HouseAdvert* advert = PickNextAdvert(type);
    const double revenue =
        isBid ? std::lerp(MinBid, MaxBid, ThreadSafeRandom::Random().NextDouble()) : FixedRevenue;
    // The offer is stored before the signal, so that a handler finds IsAvailable true and can take
    // the advert.
    _loadedOffers[type] = {advert, revenue};
    OnAvailable.Raise(type);
}

HouseNetwork::Offer HouseNetwork::LoadedOffer(AdType type) const {
    const auto found = _loadedOffers.find(type);
    return found == _loadedOffers.end() ? Offer() : found->second;
}

const HouseAdvert* HouseNetwork::PopAdvert(AdType type) {
    const auto* advert = LoadedOffer(type).Advert;
    _loadedOffers.erase(type);
    return simulatedTrouble == Trouble::FAILS_TO_SHOW ? nullptr : advert;
}

const HouseAdvert* HouseNetwork::PickNextAdvert(AdType type) {
    if (!_adverts) _adverts = Assets::Load<HouseAdverts>("ads/HouseAdverts");
    const HouseAdvert* locked = nullptr;
    for (size_t i = 0; _adverts && i < _adverts->Adverts.size(); ++i) {
        auto& advert = _adverts->Adverts[_nextIndex % _adverts->Adverts.size()];
        ++_nextIndex;
        if (type == AdType::INTERSTITIAL && advert.OnlyInVideos) continue;
        if (!Service<Lexaro::ILevelUpService>()->CheckFeatureLocked(advert.Lock)) return &advert;
        // The last locked advert is the fallback if a whole round finds no unlocked one.
        locked = &advert;
    }
    return locked;
}

}
