// Lets the player enter a duel or the gauntlet before the waiting time is over: for gems, with a charm or, if
// little time is left, with a video ad.
#pragma once
#include "framework/mvvm/observable.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/purchase_item.h"
#include "modes/api/tree_climb_model.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct PayAheadRequest;

class LadderEntry : public Tracked {
public:
    // What differs between duels and the gauntlet.
    struct ModeTraits {
        GameMode Mode;
        const char* Upsell;  // passed to DisplayUpsell as the place and as the trigger
        const char* VideoPlacement;
        const Setting<int>& VideoThreshold;  // the video is offered when so many seconds are left
        const char* CharmGroup;
    };
    explicit LadderEntry(ModeTraits traits);

    void SetLadder(Ref<TreeClimbModel> ladder, SegmentedCooldownBypassCalculator prices);
    void OfferCharm(Action<> onEnter);
    void Update();  // called every frame
    Ref<LineItemAdjustmentDto> ExpectedCost() const;  // the current price; its quantity is 0 for a free entry
    // Returns false if the player can't pay the current price. Then the missing gems are offered.
    bool EnsureAffordable();

    // Calls back with the request that pays for the entry, if the player has watched the whole video.
    void WatchVideo(Function<void(Ref<PayAheadRequest>)> onWatched);
    const Ref<PurchaseItemModel>& VideoListing() const { return _videoListing; }
    Signal<> VideoListingFound;  // the storefront offers a video

    // ---- Values for screens ----
    Observable<bool> IsFree{true}, IsVideoOffered, CanWatchVideo, IsVideoLoaded, HasCharm;
    Observable<Ref<ModelControllerPair<ActiveCharmUpdaterModel, CharmEntryBypassController>>> CharmBypass;
    Observable<int> Price;
    Observable<DateTime> FreeAt;
    Observable<Text> VideoText;  // how many videos are left, or when there will be new ones

private:
    int CurrentPrice() const;
    void LoadVideoListing();
    void UpdateVideo();

    const ModeTraits _traits;
    Ref<TreeClimbModel> _ladder;
    SegmentedCooldownBypassCalculator _prices;
    Ref<PurchaseItemModel> _videoListing;
    DateTime _nextVideoCheck;
    Connection _videoConnection;
};

// Finds the storefront's first listing that gives the player this commodity. Without one, doesn't call back.
void FindListingOf(
    const Text& storefront, const Text& commodityKey, Function<void(Ref<PurchaseItemModel>)> onFound);

// Shows that there is no connection. `isMatching`: the search for an opponent was interrupted. `onClosed` is
// called when the player closes the popup, with any button.
void ShowLadderConnectionLost(bool isMatching, Action<> onClosed);

// Shows that a request has failed: there is no connection, or the server has refused it.
void ShowLadderFailure(Action<> onClosed);

// Shows that the server has refused to start a game.
void ShowLadderRefusal(const Ref<Error>& error);

}
