// Our own adverts, in the place of an advert network: pictures that invite to the game's own modes.
//
//   _network.OnAvailable.Connect([](AdType type) { … });
//   _network.Load(AdType::REWARDED);
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "engine/asset.h"
#include "engine/math.h"
#include "framework/assets/api/asset_config.h"
#include "metagame/api/enums/feature_locks.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

enum class AdType : int32_t { NONE = 0, BANNER = 1, INTERSTITIAL = 2, REWARDED = 3, OFFERWALL = 4 };
ENUM_NAMES(AdType, NONE, BANNER, INTERSTITIAL, REWARDED, OFFERWALL)

// Who has brought one: the network at hand, who bids against it, or whose offers are a page of their own.
enum class AdMediator : uint8_t { NONE, MAX, NIMBUS, TAPJOY };
ENUM_NAMES(AdMediator, NONE, MAX, NIMBUS, TAPJOY)

struct HouseAdvert {
    AssetConfig Picture;
    Text Title, Line;  // keys of texts
    Color Background;
    Text Link;  // the deep link of what it invites to
    Lexaro::FeatureLocks Lock{};  // as long as that is closed to the player, he is invited elsewhere
    // what comes unasked follows a solved puzzle or a won gauntlet, and must not invite to it
    bool OnlyInVideos = false;

    static void Describe(PartFields& f);
};

struct HouseAdverts : Asset {
    std::vector<HouseAdvert> Adverts;
    static void Describe(PartFields& f);
};

class HouseNetwork {
public:
    explicit HouseNetwork(AdMediator mediator = AdMediator::MAX) : Mediator(mediator) {}

    const AdMediator Mediator;

    // What a network may do to us; tests choose.
    enum class Trouble : uint8_t { NONE, NOTHING_TO_SHOW, FAILS_TO_SHOW, NEVER_ENDS };
    static inline Trouble trouble = Trouble::NONE;

    void Load(AdType type);  // answers after a second, and tries again after ever longer pauses
    bool IsAvailable(AdType type) const { return _available.contains(type); }
    Signal<AdType> OnRequested, OnAvailable, OnLoadFailed;

    // One that has loaded, and what it brings when it is seen; in dollars. A bidder bids more or less.
    struct Offer {
        const HouseAdvert* Advert = nullptr;
        double Revenue = 0;
    };
    Offer AtHand(AdType type) const;

    // The next one, which is then used up; null when it can't be shown.
    const HouseAdvert* Take(AdType type);

private:
    Routine Loading(AdType type);
    const HouseAdvert* Next(AdType type);  // in turn

    std::map<AdType, RoutineHandle> _loading;
    std::set<AdType> _asking;  // for an answer that is due any moment
    std::map<AdType, Offer> _available;
    Ref<HouseAdverts> _adverts;
    size_t _next = 0;
    Routines _routines;
};

}
