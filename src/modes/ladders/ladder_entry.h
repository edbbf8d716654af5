// The ways past the wait that follows a loss: its price in gems, a video in its last minute, and a charm.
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
    struct Names {
        GameMode Mode;
        const char* Upsell;  // from where, and for what
        const char* VideoPlacement;
        const Setting<int>& VideoThreshold;  // seconds that are left
        const char* CharmGroup;
    };
    explicit LadderEntry(Names names);

    void Follow(Ref<TreeClimbModel> ladder, SegmentedCooldownBypassCalculator prices);
    void OfferCharm(Action<> enter);
    void Update();  // every frame
    Ref<LineItemAdjustmentDto> ExpectedCost() const;  // as of now; of nothing when entry is free
    bool CanAffordOrUpsell() const;

    // The callback gets what pays the wait ahead; it is not called for a video that was not watched to its end.
    void WatchVideo(Function<void(Ref<PayAheadRequest>)> watched);
    const Ref<PurchaseItemModel>& VideoListing() const { return _video; }
    Signal<> VideoFound;

    // For screens.
    Observable<bool> IsFree{true}, IsVideoOffered, CanWatchVideo, IsVideoLoaded, HasCharm;
    Observable<Ref<ModelControllerPair<ActiveCharmUpdaterModel, CharmEntryBypassController>>> CharmBypass;
    Observable<int> Price;
    Observable<DateTime> FreeAt;
    Observable<Text> VideoText;  // how many are left, or when there will be more

private:
    int PriceNow() const;
    void FindVideo();
    void UpdateVideo();

    const Names _names;
    Ref<TreeClimbModel> _ladder;
    SegmentedCooldownBypassCalculator _prices;
    Ref<PurchaseItemModel> _video;
    DateTime _nextVideoCheck;
    Connection _videoLoaded;
};

// The first listing of the storefront that credits the commodity. The callback is not called without one.
void FindListingOf(
    const Text& storefront, const Text& commodityKey, Function<void(Ref<PurchaseItemModel>)> found);

// "No connection", with one of two messages; whichever way it is closed, `then` follows.
void ShowLadderConnectionLost(bool whileMatching, Action<> then);

// What was asked has not been done: there is no connection, or the server has said no.
void ShowLadderFailure(Action<> then);

// The server has not begun a game.
void ShowLadderRefusal(const Ref<Error>& why);

}
