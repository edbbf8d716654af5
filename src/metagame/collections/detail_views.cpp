// The popups with the details of a card, a pack or a tile, and with what the player can do there.
#include "app/popups/api/interruptions.h"
#include "base/awaited.h"
#include "base/culture.h"
#include "base/unicode.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/hud/screenshot_utils.h"
#include "metagame/api/source_information.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "metagame/collections/collections_popups.h"
#include "metagame/collections/collections_service.h"
#include "metagame/collections/register.h"
#include "metagame/collections/requests.h"
#include "rules/play/api/store_front_contexts.h"
#include "social/api/share_service.h"

namespace Lexaro {

namespace {

// Fills the popups for one collection item, for the exchange of a wildcard, for a pack's odds and
// for sharing a finished album. Each popup reads its subject or album and copies what the page
// needs into observables, which Fields hands to the binder. The detail popup chooses its layout by
// the type of the subject, and draws a card again after the player has created it. The exchange
// can outlast its popup, so its last part runs in the background with only a weak reference to the
// popup.
enum class DetailType : int32_t { Card = 0, CardPack = 1, Tile = 3 };
ENUM_NAMES(DetailType, Card, CardPack, Tile)

class CollectionsCommodityDetailPopup final : public CollectionsPopupContent {
public:
    static void Describe(PartFields& f) {
        CollectionsPopupContent::Describe(f);
        PART_FIELDS(f, CollectionsCommodityDetailPopup, _cardView);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _detailType, _card, _cardPack, _tile, _caption, _hint, _sources,
            _showWildcardAvailableToClaim, _showWildcardUnavailableToClaim, _isBookComplete, _isInStore,
            _canEquip, _isEquipped, _hasPack, _showTimer, _endDate, _showMasterCoin, _masterCoin,
            _onInfoClicked, _onMasterInfoClick, _onOpenCreateCardFromWildcard, _onCardPackInfoClick, _onStore,
            _onEquip, _onViewAlbum);
        CollectionsPopupContent::Fields(binder);
    }
    // The subject's type decides the page. Whatever is neither a card nor a pack is taken to be a
    // tile and dereferenced, so a new kind of subject needs its own branch before the last one.
    void ProcessConfig() override {
        CollectionsPopupContent::ProcessConfig();
        if (auto card = SubjectAs<CardModel>()) {
            ShowCard(card);
        } else if (auto pack = SubjectAs<CardPackModel>()) {
            ShowPack(pack);
        } else {
            ShowTile(*SubjectAs<BaseVanityModel>());
        }
    }
    // The detail popup needs an album, since the reference comes straight from _album. The gacha
    // popup differs: there a null album has a meaning.
    AlbumModel& Album() const { return *_album.Value(); }

    // Shows where the player can get a missing card or tile. Shows nothing after the album has ended.
    void ShowSources(bool isMissing, const std::vector<int>& featureIds) {
        const bool isAvailable = isMissing && !Album().IsPastAlbum();
        _isInStore.Set(isAvailable);
        // Cleared on each call, because CreateCard shows the same card a second time. Once the
        // card is owned, the old sources must go and no new ones are added.
        _sources.Clear(false);
        if (isAvailable) _sources.AddRange(Service<IVanityService>()->GetWhereToFindModelsByIds(featureIds));
    }
    // After DestroyAllPopups only services and constants are used, and none of this popup's
    // members, because this popup is among those destroyed.
    void GoToStore() {
        Service<IPopupsService>()->DestroyAllPopups();
        Service<INavigationService>()->Navigate(
            NavigationViews::LOBBY_STORE, StoreFrontContexts::CardPacksStore);
    }

    // ---- A card ----
    void ShowCard(const Ref<CardModel>& card) {
        // An owned card needs no wildcard, so none is looked up and both wildcard flags below
        // become false.
        const auto wildcard = card->Owned() ? nullptr : Album().FindAvailableWildcard(*card);
        // The card itself has no list of sources here. It borrows the features of its album's
        // pack, and without a pack the list of ids is empty.
        const auto pack = Collections().Packs->FindCardPackByAlbum(_album);
        titleString = LocalizedName(card->Dto->Name);
        _detailType.Set(DetailType::Card);
        _card.Set(card);
        _caption.Set(Concat(
            GetRarityName(card->Rarity()), " · ", LocalizedName(Album().GetBookByCard(*card)->Dto->Name)));
        if (card->Owned()) {
            _hint.Set("COLLECTIONS_CARD_OWNED"_text);
        } else {
            _hint.Set(Album().IsPastAlbum() ? "COLLECTIONS_CARD_PAST"_text : "COLLECTIONS_CARD_MISSING"_text);
        }
        // At most one of these two flags is true. With no wildcard both are false; otherwise the
        // wildcard's own ownership picks the flag.
        _showWildcardAvailableToClaim.Set(wildcard && wildcard->Owned());
        _showWildcardUnavailableToClaim.Set(wildcard && !wildcard->Owned());
        ShowSources(!card->Owned(), pack ? pack->Dto->RelatedFeaturesIds : std::vector<int>());
    }
    // Waits for the yes or no of the popup that creates the card. On no, the page stays as it was.
    Routine CreateCard() {
        const Awaited<bool> created;
        CollectionsPopups::OpenCreateCard(_album, SubjectAs<CardModel>(), created.Callback());
        if (!co_await created) co_return;
        // Claims whatever books the new card has completed. An empty result means that no book was
        // finished, which also picks the quieter sound below.
        _isBookComplete.Set(!Collections().Albums->ClaimBooks(_album).empty());
        // Runs the whole of ShowCard again, so that the hint, the wildcard flags and the sources
        // are worked out from the card's present ownership.
        ShowCard(SubjectAs<CardModel>());
        // The normal scale is saved before the next line sets the width to zero, because the
        // animation has to end at it.
        const Vec3 size = *_cardView->Place().scale;
        // Hides the card by its width alone. The height stays, so the card later opens sideways.
        _cardView->Place().scale = Vec3(0, size.y, 1);
        co_await _animation.Pause(0.12f);  // until the question that covers the card has faded out
        PlayCollectionsSound(_isBookComplete ? "match_won" : "puzzle_piece");
        // The width is a share of the saved one: where the easing gives 0.5, a card with a width
        // scale of 0.8 is drawn at 0.4. The lambda can hold size by reference because the
        // coroutine waits here until the animation ends.
        co_await _animation.Animate(0.45f,
            [&](float t) { _cardView->Place().scale = Vec3(size.x * EaseWithOvershoot(t), size.y, 1); });
    }

    // ---- A pack ----
    void ShowPack(const Ref<CardPackModel>& pack) {
        titleString = LocalizedName("COLLECTIONS_PACKS");
        _detailType.Set(DetailType::CardPack);
        _cardPack.Set(pack);
        _caption.Set(Album().Name());
        _hint.Set("COLLECTIONS_HOW_PACKS"_text);
        // A pack is never treated as owned, so true is passed and only the end of the album hides
        // the sources.
        ShowSources(true, pack->Dto->RelatedFeaturesIds);
    }

    // ---- A tile ----
    void ShowTile(BaseVanityModel& tile) {
        // Only VanityTileModel has source features. For another kind of tile the cast gives null,
        // and ShowSources gets an empty list.
        const auto* vanityTile = dynamic_cast<VanityTileModel*>(&tile);
        titleString = tile.Name;
        _detailType.Set(DetailType::Tile);
        // The model is built as collected even if the player lacks the tile. The hint and the
        // flags tell whether it is owned.
        _tile.Set(Make<ThemeCoinRewardModel>(tile.CommodityKey, true));
        _caption.Set(Album().Name());
        if (tile.IsComplete()) {
            _hint.Set("COLLECTIONS_TILE_OWNED"_text);
        } else {
            _hint.Set(Album().IsPastAlbum() ? "COLLECTIONS_TILE_PAST"_text : "COLLECTIONS_TILE_MISSING"_text);
        }
        _canEquip.Set(tile.IsComplete() && !tile.IsEquipped);
        _isEquipped.Set(tile.IsEquipped);
        const bool isMissing = !tile.IsComplete();
        const bool isPast = Album().IsPastAlbum();
        _hasPack.Set(isMissing && !isPast && Collections().Packs->FindCardPackByAlbum(_album));
        // The timer needs a missing tile, a running album and an expiry time. The next line relies
        // on this flag before it dereferences the time, so the two must stay together.
        _showTimer.Set(isMissing && !isPast && Album().TimerModel->ExpireTime());
        if (_showTimer) _endDate.Set(*Album().TimerModel->ExpireTime());
        // Tiles of past albums can be won with master coins.
        _showMasterCoin.Set(isMissing && isPast);
        _masterCoin.Set(Collections().Albums->Model->MasterCoins);
        ShowSources(isMissing, vanityTile ? vanityTile->SourceFeatureIds : std::vector<int>());
    }
    void Equip() {
        auto& tile = *SubjectAs<BaseVanityModel>();
        // Compares with the name of a popup class as text. If that class is renamed, this string
        // has to change too, or the place falls back to the collection.
        const bool isFromInventory =
            Service<IPopupsService>()->PreviousPopupName() == "CollectionsInventoryContent";
        // Set before Equip, so that the place is already on the tile when equipping starts. For an
        // album named X it is "collection_X", unless the player came from the inventory.
        tile.VanityContextPlace =
            isFromInventory ? Text("inventory") : Text("collection_" + Album().Dto->Name);
        tile.Equip();
        // The flags are switched directly, without another run of ShowTile, so the button changes
        // with the click.
        _canEquip.Set(false);
        _isEquipped.Set(true);
    }
    void ViewAlbum() {
        // Keeps its own reference to the album, because DestroyPopup comes before the album is
        // opened and _album belongs to this popup.
        const auto album = _album.Value();
        DestroyPopup();
        CollectionsPopups::OpenAlbum(album, /*isFromCosmetic=*/true);
    }
    // From a tile, the button leads to the album's pack. From a pack, it leads to the pack's odds.
    void ShowPackOrOdds() {
        const auto pack = Collections().Packs->FindCardPackByAlbum(_album);
        const auto tile = SubjectAs<BaseVanityModel>();
        // Tracked before the test for a pack, so a click from a tile counts even when the album
        // has no pack.
        if (tile) Collections().Analytics.TrackCardPackInfo(*tile);
        if (!pack) return;
        if (tile) {
            CollectionsPopups::OpenDetails(_album, pack);
        } else {
            CollectionsPopups::OpenOdds(pack);
        }
    }

    Weak<Node> _cardView;
    SkippableAnimation _animation;
    Observable<DetailType> _detailType;
    // Only the reference that matches _detailType is filled; the other two stay empty.
    Observable<Ref<Object>> _card, _cardPack, _tile;
    Observable<Text> _caption;
    Observable<LocalizableString> _hint;
    ObservableList<Ref<DynamicSourceInformationModel>> _sources{true};
    Observable<bool> _showWildcardAvailableToClaim, _showWildcardUnavailableToClaim, _isBookComplete,
        _isInStore, _canEquip, _isEquipped;
    Observable<bool> _hasPack, _showTimer, _showMasterCoin;
    Observable<DateTime> _endDate;
    Observable<Ref<Object>> _masterCoin;
    Observable<Action<>> _onInfoClicked{[] { CollectionsPopups::OpenHowToPlayThemedCoin(); }};
    Observable<Action<>> _onMasterInfoClick{[] { CollectionsPopups::OpenHowToPlayMasterCoin(); }};
    Observable<Action<>> _onOpenCreateCardFromWildcard{[this] { _routines.Start(CreateCard()); }};
    Observable<Action<>> _onCardPackInfoClick{[this] { ShowPackOrOdds(); }};
    Observable<Action<>> _onStore{[this] { GoToStore(); }};
    Observable<Action<>> _onEquip{[this] { Equip(); }};
    Observable<Action<>> _onViewAlbum{[this] { ViewAlbum(); }};
};

// Asks the player whether to exchange a wildcard for a card. Accepted when the server has made the card.
class WildcardCreatePopupContent final : public CollectionsPopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _card, _wildcardModel, _textParameters);
        CollectionsPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        CollectionsPopupContent::ProcessConfig();
        auto& card = *SubjectAs<CardModel>();
        // The preview shows the card as already owned. It is a copy, so the album's own card does
        // not change if the player declines.
        _card.Set(card.MakeOwnedCopy());
        // There must be an available wildcard when this popup opens, because the text below and
        // the exchange both dereference it.
        _wildcardModel.Set(_album.Value()->FindAvailableWildcard(card));
        // The order matters to the text that uses these: first the card's name, then the
        // wildcard's rarity in lower case.
        _textParameters.Set(
            {LocalizedName(card.Dto->Name), ToLower(GetRarityName(_wildcardModel.Value()->Rarity()))});
    }
    // Starts the exchange instead of accepting at once; the base Accept follows in FinishExchange.
    // The handle makes further clicks do nothing while Exchange runs.
    void Accept() override {
        if (!_exchange.IsRunning()) _exchange = _routines.Start(Exchange());
    }
    // Ignored while Exchange runs. Once that routine has stopped waiting, the player can close the
    // popup although the request is still open.
    void Cancel() override {
        if (!_exchange.IsRunning()) CollectionsPopupContent::Cancel();
    }
    Routine Exchange() {
        const auto exchange =
            Collections().Albums->CreateCardFromWildcard(*_wildcardModel.Value(), *_card.Value());
        // Running out of time ends only the wait. The request goes on, and FinishExchange receives
        // the same pending answer.
        co_await Until([exchange] { return exchange.Ready(); }, RequestWaitSeconds);
        if (!exchange.Ready()) CollectionsPopups::OpenDelayMessage(nullptr);
        // Started outside _routines, so that the answer is still handled after the popup has gone.
        Collections().RunInBackground(FinishExchange(Weak(this), exchange));
        co_await NextFrame();  // the popup may be about to close, so another click has no effect yet
    }
    static Routine FinishExchange(Weak<WildcardCreatePopupContent> popup, Awaited<bool> exchange) {
        const bool isMade = co_await exchange;
        // Tested after the await, since the popup may have closed or vanished while the server was
        // working.
        const bool isOpen = popup && !popup->IsBeingClosed();
        if (isMade && isOpen) {
            // Reported first, so that the page below shows the card as soon as this popup fades away.
            popup->ConfigAs<CollectionsPopupConfig>().OnClosed(true);
            co_await NextFrame();
            // The popup is tested again because a frame has passed. The base Accept is named
            // explicitly: the override would start a second exchange.
            if (popup) popup->CollectionsPopupContent::Accept();
        }
        // The popup has closed, but the player still expects the card. So the error waits for a quiet moment.
        if (!isMade && !isOpen) co_await Until(&MayInterruptPlayer);
        if (!isMade) CollectionsPopups::OpenServerError();
    }

    Observable<Ref<CardModel>> _card, _wildcardModel;
    Observable<std::vector<Text>> _textParameters;
    RoutineHandle _exchange;
};

// ---- A pack's odds ----

struct RarityOddsModel : ModelBase {
    CardRarity Rarity;
    // From above 0 up to 100 and not rounded; the row's view model does the rounding.
    double Percent;
    RarityOddsModel(CardRarity rarity, double percent) : Rarity(rarity), Percent(percent) {}
};

class RarityOddsVM final : public ViewModel<RarityOddsModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rarity, _name, _chance);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _rarity.Set(Model()->Rarity);
        _name.Set(GetRarityName(Model()->Rarity));
        // Shows at most two decimals and adds no percent sign: 12.5 stays 12.5, and 33.333 becomes
        // 33.33.
        _chance.Set(Format("{0:0.##}", Model()->Percent));
    }

    Observable<CardRarity> _rarity;
    Observable<Text> _name, _chance;
};

class CardPackInfoPopupContent final : public CollectionsPopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _numberOfCards, _hasGrantedRarity, _grantedRarityTextParams, _chanceTypes);
        CollectionsPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        CollectionsPopupContent::ProcessConfig();
        auto& pack = *SubjectAs<CardPackModel>()->Dto;
        titleString = LocalizedName(pack.Name);
        _numberOfCards.Set(pack.ItemCount);
        // A guarantee of COMMON, or of a value ordered below it, is not announced. The text
        // parameter is set regardless, and this flag tells whether it matters.
        _hasGrantedRarity.Set(pack.GrantedRarity > MetagameRarity::COMMON);
        _grantedRarityTextParams.Set(GetRarityName(CardRarity(pack.GrantedRarity)));
        const auto tier = CardPackController::GetCardPackConfig(pack.Type);
        // A local list, so the filter below leaves the shared configuration alone. An unknown pack
        // type gives no weights and therefore no rows.
        auto weights = tier ? tier->RarityWeights : std::vector<Ref<RarityWeight>>();
        // Filtered before the sum, so that undefined rarities do not shrink the other chances and
        // no row shows zero.
        std::erase_if(
            weights, [](auto& it) { return it->Rarity == MetagameRarity::UNDEFINED || it->Weight <= 0; });
        double total = 0;
        for (auto& it : weights) total += it->Weight;
        for (auto& it : weights) {
            // Weights 6, 3 and 1 add up to 10 and give 60, 30 and 10 percent. The total cannot be
            // zero here, because each remaining weight is positive.
            _chanceTypes.Add(Make<RarityOddsModel>(CardRarity(it->Rarity), 100 * it->Weight / total));
        }
    }

    Observable<int> _numberOfCards;
    Observable<bool> _hasGrantedRarity;
    Observable<Text> _grantedRarityTextParams;
    ObservableList<Ref<RarityOddsModel>> _chanceTypes;
};

// ---- Sharing ----

class ShareCompletedCollectionPopupContent final : public CollectionsPopupContent {
public:
    static void Describe(PartFields& f) {
        CollectionsPopupContent::Describe(f);
        PART_FIELDS(f, ShareCompletedCollectionPopupContent, rtScreenshot);
    }

private:
    void Accept() override {
        // The picture is taken first, while the popup is still on screen. The base Accept comes
        // last.
        const auto picture = ScreenshotUtils::RenderForSharing(*rtScreenshot);
        Collections().Analytics.TrackClickShareCollectionFromPopup();
        Service<IShareService>()->ShareCompletedCollection(picture, _album.Value()->Name());
        CollectionsPopupContent::Accept();
    }

    Weak<RectTransform> rtScreenshot;
};

}

// The classes are in an unnamed namespace, so other files cannot name them. A new popup or row
// class must be added to this list.
void RegisterDetailViews() {
    REGISTER_PARTS(CardPackInfoPopupContent, CollectionsCommodityDetailPopup, RarityOddsVM,
        ShareCompletedCollectionPopupContent, WildcardCreatePopupContent);
}

}
