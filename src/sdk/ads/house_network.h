// Takes the place of an advert network. Its adverts are pictures that invite the player to other parts of
// the game.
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

// The network that an advert comes from. MAX is the usual one, NIMBUS bids against it, and TAPJOY has the
// offer wall.
enum class AdMediator : uint8_t { NONE, MAX, NIMBUS, TAPJOY };
ENUM_NAMES(AdMediator, NONE, MAX, NIMBUS, TAPJOY)

struct HouseAdvert {
    AssetConfig Picture;
    Text Title, Line;  // keys of texts
    Color Background;
    Text Link;  // the deep link that the player can follow
    // While this feature is locked for the player, other adverts come first.
    Lexaro::FeatureLocks Lock{};
    // For adverts that invite to the daily puzzle or the gauntlet. Interstitials may appear right after
    // these, and must not invite the player to go back.
    bool OnlyInVideos = false;

    static void Describe(PartFields& f);

private:
    void CheckTexts() const;
};

struct HouseAdverts : Asset {
    std::vector<HouseAdvert> Adverts;
    static void Describe(PartFields& f);
};

class HouseNetwork {
public:
    explicit HouseNetwork(AdMediator mediator = AdMediator::MAX) : Mediator(mediator) {}

    const AdMediator Mediator;

    // The faults that tests can simulate.
    enum class Trouble : uint8_t { NONE, NOTHING_TO_SHOW, FAILS_TO_SHOW, NEVER_ENDS };
    static inline Trouble simulatedTrouble = Trouble::NONE;

    // Raises OnRequested, and a second later OnAvailable or OnLoadFailed. After a failure, this tries again,
    // with longer and longer pauses.
    void Load(AdType type);
    // Stops loading. Returns true if an answer was still awaited; there will be none.
    bool CancelLoad(AdType type);
    bool IsAvailable(AdType type) const { return _loadedOffers.contains(type); }
    Signal<AdType> OnRequested, OnAvailable, OnLoadFailed;

    // A loaded advert, and what it earns when it is shown, in dollars. For a bidder, this amount varies.
    struct Offer {
        const HouseAdvert* Advert = nullptr;
        double Revenue = 0;
    };
    Offer LoadedOffer(AdType type) const;

    // Returns the loaded advert and forgets it. Null if there is none, or if it can't be shown.
    const HouseAdvert* PopAdvert(AdType type);

private:
    Routine LoadUntilAvailable(AdType type);
    const HouseAdvert* PickNextAdvert(AdType type);  // the adverts take turns

    std::map<AdType, RoutineHandle> _loadRoutines;
    std::set<AdType> _requestedTypes;  // types for which an answer will come within a second
    std::map<AdType, Offer> _loadedOffers;
    Ref<HouseAdverts> _adverts;
    size_t _nextIndex = 0;
    Routines _routines;
};

}
