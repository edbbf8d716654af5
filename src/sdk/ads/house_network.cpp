#include "sdk/ads/house_network.h"

#include "engine/parts.h"
#include "platform/foundation/random.h"

namespace Harbix {

static constexpr double LoadSeconds = 1, FirstPause = 2, LongestPause = 64;
static constexpr double FixedRevenue = 0.002, LeastBid = 0.001, MostBid = 0.004;

void HouseAdvert::Describe(PartFields& f) { PART_FIELDS(f, HouseAdvert, Picture, Title, Line, Background, Link); }
void HouseAdverts::Describe(PartFields& f) { PART_FIELDS(f, HouseAdverts, Adverts); }

void HouseNetwork::Load(AdType type) {
    if (IsAvailable(type)) return;
    _loading[type].Stop();
    _loading[type] = _routines.Start(Loading(type));
}

Routine HouseNetwork::Loading(AdType type) {
    co_await RealSeconds(LoadSeconds);
    for (double pause = FirstPause; trouble == Trouble::NOTHING_TO_SHOW; pause = std::min(2 * pause, LongestPause)) {
        OnLoadFailed.Raise(type);
        co_await RealSeconds(pause);
    }
    const bool isBid = Mediator == AdMediator::NIMBUS;
    _available[type] = isBid ? std::lerp(LeastBid, MostBid, ThreadSafeRandom::Random().NextDouble()) : FixedRevenue;
    OnAvailable.Raise(type);
}

double HouseNetwork::Revenue(AdType type) const {
    const auto found = _available.find(type);
    return found == _available.end() ? 0 : found->second;
}

const HouseAdvert* HouseNetwork::Take(AdType type) {
    return _available.erase(type) && trouble != Trouble::FAILS_TO_SHOW ? Next() : nullptr;
}

const HouseAdvert* HouseNetwork::Next() {
    if (!_adverts) _adverts = Assets::Load<HouseAdverts>("ads/HouseAdverts");
    return _adverts && !_adverts->Adverts.empty() ? &_adverts->Adverts[_next++ % _adverts->Adverts.size()] : nullptr;
}

}
