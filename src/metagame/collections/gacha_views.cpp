// The popups in which the player exchanges coins for tiles.
#include "app/popups/api/error_popups.h"
#include "app/popups/api/moment.h"
#include "base/awaited.h"
#include "engine/particles.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "metagame/collections/collections_popups.h"
#include "metagame/collections/collections_service.h"
#include "metagame/collections/register.h"

namespace Lexaro {

namespace {

MasterCoinsCollectionGachaController& MasterGacha() {
    return *Collections().MasterGacha;
}

enum class GachaState : int32_t { Idle = 0, Drawing = 1, NewTile = 2, DuplicateTile = 3 };

// Draws a tile for coins. These are the coins of the popup's album, or master coins if it has no album.
class ThemedCoinGachaPopupContent final : public CollectionsPopupContent {
public:
    static void Describe(PartFields& f) {
        CollectionsPopupContent::Describe(f);
        PART_FIELDS(f, ThemedCoinGachaPopupContent, _urn, _prize, _sparks);
    }

private:
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _state, _isMasterCoin, _coins, _canDraw, _hasDrawModel, _hint, _hasTiles, _tilesClone,
            _rewardModel, _isEquipped, _masterCoinsAmount, _masterCoinsProgress,
            _masterCoinsProgressCompleted, _onGetTile, _onEquip, _onLaterClicked,
            _onSwitchToMasterCoinClicked, _onInfoClicked, _onViewCollection, _onTouchClick);
        CollectionsPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        CollectionsPopupContent::ProcessConfig();
        _masterCoinsProgress.Set(Collections().Albums->Model->MasterCoins);
        ShowIdle();
        if (_canDraw) {
            if (_isMasterCoin) {
                Collections().Analytics.TrackLoadMasterCoinGetTile();
            } else {
                Collections().Analytics.TrackLoadGetTile();
            }
        }
    }
    void OnIntroComplete() override {
        if (!_isMasterCoin && _canDraw) CheckCollectionsFtue(FtueSequences::COLLECTIONS_GET_TILE);
        if (_isMasterCoin && !_canDraw) CheckCollectionsFtue(FtueSequences::COLLECTIONS_LEXARO_COIN_ENTER);
    }
    // After a draw, the popup first shows the coins again. During a draw, it closes only if the server is
    // slow.
    void Cancel() override {
        if (_state == GachaState::Idle || _isLate) {
            CollectionsPopupContent::Cancel();
        } else if (_state != GachaState::Drawing) {
            ShowIdle();
        }
    }

    // Shows the coins, and the tiles that the player can win.
    void ShowIdle() {
        const auto album = _album.Value();
        _pace.IsHurried = false;
        _state.Set(GachaState::Idle);
        _isMasterCoin.Set(!album);
        _hasDrawModel.Set(!album && MasterGacha().DrawModel->HasData());
        _coins.Set(album ? album->ThemedCoinsProgress : Collections().Albums->Model->MasterCoins);
        _tilesClone.Clear();
        _hasTiles.Set(true);
        if (album) {
            ShowTilesOf(*album);
        } else {
            ShowMasterCoinTiles();
        }
    }
    // Shows copies of the album's tiles. The album's own models change as soon as the server has drawn a
    // tile, which would give the result away before its animation.
    void ShowTilesOf(const AlbumModel& album) {
        for (auto& tile : album.ThemeCoinRewards) {
            auto copy = Make<ThemeCoinRewardModel>(tile->CommodityKey, tile->Collected);
            copy->IsNew = tile->IsNew;
            _tilesClone.Add(copy);
        }
        _canDraw.Set(album.HasCompletedThemedCoins());
        if (!_canDraw) {
            _hint.Set("COLLECTIONS_GACHA_SHORT"_text);
        } else if (album.GetAllCollected()) {
            _hint.Set("COLLECTIONS_GACHA_ALL"_text);
        } else {
            _hint.Set("COLLECTIONS_GACHA_TEXT"_text);
        }
    }
    void ShowMasterCoinTiles() {
        static constexpr int MaxShownTiles = 4;
        auto& albums = *Collections().Albums;
        const auto tiles = albums.GetUnownedAndNotActivetiles();
        _hasTiles.Set(!tiles.empty());
        for (auto& tile : tiles | std::views::take(MaxShownTiles)) {
            _tilesClone.Add(Make<ThemeCoinRewardModel>(tile->CommodityKey));
        }
        _canDraw.Set(_hasDrawModel || (albums.Model->HasEnoughMasterCoins() && !tiles.empty()));
        if (_canDraw) {
            _hint.Set("COLLECTIONS_MASTER_TEXT"_text);
        } else if (tiles.empty()) {
            _hint.Set("COLLECTIONS_MASTER_NONE"_text);
        } else {
            _hint.Set("COLLECTIONS_MASTER_SHORT"_text);
        }
    }
    void OnGetTile() {
        if (_state != GachaState::Idle || !_canDraw) return;
        Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
        _state.Set(GachaState::Drawing);
        if (!_hasDrawModel) Collections().Analytics.TrackTapButtonToTakeTile(_isMasterCoin);
        _routines.Start(_isMasterCoin ? ChooseTile() : DrawTile());
    }
    Routine DrawTile() {
        const auto drawn = Collections().Gacha->ClaimThemedCoinGatcha(*_album.Value());
        const Text gacha = _album.Value()->Dto->GachaKey;
        const int request = ++Collections().Gacha->Asked[gacha];
        Collections().GoOnWith(ShowLate(Weak(this), drawn, gacha, request));
        co_await Shake([drawn] { return drawn.Ready(); });
        if (drawn.Ready()) co_return co_await Show(drawn.Result());
        _isLate = true;
        auto message = Make<MessagePopupContent::Config>();
        message->localizedMessage = "COLLECTIONS_TILE_DELAYED"_text;
        Service<IPopupsService>()->OpenPopup(message);
    }
    // The player has paid when the server draws. So the new tile is shown even if this popup has closed.
    static Routine ShowLate(
        Weak<ThemedCoinGachaPopupContent> page, Awaited<GachaPrize> drawn, Text gacha, int request) {
        const GachaPrize prize = co_await drawn;
        // The player has opened the popup again and asked for the same draw. The new popup shows the tile.
        if (Collections().Gacha->Asked[gacha] != request) co_return;
        // Waits until the popup has shown the tile, has stopped waiting for it, or has closed.
        co_await Until([page] {
            return !page || page->IsBeingClosed() || page->_isLate || page->_state != GachaState::Drawing;
        });
        if (page && !page->IsBeingClosed()) {
            if (std::exchange(page->_isLate, false)) page->_routines.Start(page->Show(prize));
            co_return;
        }
        if (prize.Tile.Empty() || !prize.IsNew) co_return;
        const auto tile = Service<IVanityService>()->GetBaseVanityModelByKey(prize.Tile);
        if (!tile) co_return;
        co_await Until(&MayComeUp);
        Service<IPopupsService>()->OpenPopup(VanityPopups::Acquired(tile, "collection_late"));
    }
    Routine Show(GachaPrize prize) { return prize.Tile.Empty() ? Fail() : Reveal(std::move(prize)); }
    // If the player closes the choice, the server keeps it. Coming back to it costs nothing.
    Routine ChooseTile() {
        // There may be a choice already: one that the player has closed, or one that came after a long delay.
        if (!MasterGacha().DrawModel->HasData()) {
            const auto drawn = MasterGacha().Claim();
            co_await Shake([drawn] { return drawn.Ready(); });
            if (!drawn.Ready() || !drawn.Result()) co_return co_await Fail();
        }
        const Awaited<bool> kept;
        const auto chosen = Make<ThemeCoinRewardModel>(nullptr);
        CollectionsPopups::OpenSelectTile(chosen, kept.Taker());
        if (co_await kept) {
            co_await Reveal({chosen->CommodityKey});
        } else {
            ShowIdle();
        }
    }
    // Shakes the urn at least once, and goes on until the server has answered or takes too long.
    Routine Shake(Function<bool()> isDone) {
        const double end = Frame::RealNow() + Patience;
        do {
            PlayCollectionsSound("chest_rattle");
            co_await _pace.Over(0.9f, [this](float t) {
                _urn->Place().rotation = Vec3(0, 0, 10 * std::sin(t * 3.14159f) * std::sin(t * 38));
            });
            if (_pace.IsHurried) co_await Until([&] { return isDone(); }, end - Frame::RealNow());
        } while (!isDone() && Frame::RealNow() < end);
    }
    Routine Fail() {
        const Awaited<bool> told;
        CollectionsPopups::OpenServerError(told.Taker());
        co_await told;
        ShowIdle();
    }
    Routine Reveal(GachaPrize prize) {
        _pace.IsHurried = false;
        MarkNew(prize);
        _rewardModel.Set(Make<ThemeCoinRewardModel>(prize.Tile, true));
        _isEquipped.Set(false);
        _masterCoinsAmount.Set(prize.MasterCoins);
        _masterCoinsProgressCompleted.Set(Collections().Albums->CanDrawByMasterCoins());
        _state.Set(prize.IsNew ? GachaState::NewTile : GachaState::DuplicateTile);
        PlayCollectionsSound(prize.IsNew ? "match_won" : "coin_bag_ring_gemstone_item_12");
        _sparks->Emit(prize.IsNew ? 90 : 20);
        co_await _pace.Over(0.5f, [this](float t) {
            _prize->Place().scale = Vec3(EaseWithOvershoot(t), EaseWithOvershoot(t), 1);
            _prize->Place().rotation = Vec3(0, 0, 40 * (1 - EaseWithOvershoot(t)));
        });
        if (prize.IsNew) co_return;
        if (_masterCoinsProgressCompleted) Collections().Analytics.TrackShowGetTileFromMasterCoinFlow();
        if (CheckCollectionsFtue(FtueSequences::COLLECTIONS_DUPLICATE_TILE)) co_await TutorialOver();
        CheckCollectionsFtue(FtueSequences::COLLECTIONS_LEXARO_COIN);
    }
    static void MarkNew(const GachaPrize& prize) {
        const auto album = prize.IsNew ? Collections().Albums->Model->FindAlbumByReward(prize.Tile) : nullptr;
        if (album) album->MarkTile(prize.Tile, true);
    }
    void OnEquip() {
        if (auto tile = Service<IVanityService>()->GetTileModel(_rewardModel.Value()->CommodityKey)) {
            tile->VanityContextPlace =
                "collection_" + (_isMasterCoin ? Text("master_coin") : _album.Value()->Dto->Name);
            tile->Equip();
        }
        _isEquipped.Set(true);
    }
    // Opens the album to which the tile belongs. Some of the tiles that master coins win have no album.
    void ViewCollection() {
        const auto album = Collections().Albums->Model->FindAlbumByReward(_rewardModel.Value()->CommodityKey);
        if (!album) return ShowIdle();
        DestroyPopup();
        CollectionsPopups::OpenAlbum(album);
    }
    void OnSwitchToMasterCoinClicked() {
        Collections().Analytics.TrackClickGetTile();
        DestroyPopup();
        CollectionsPopups::OpenGacha(/*album=*/nullptr, /*isFromThemedCoin=*/true);
    }
    void OnInfoClicked() {
        const bool isAboutMasterCoins = _isMasterCoin || _state == GachaState::DuplicateTile;
        if (isAboutMasterCoins) {
            CollectionsPopups::OpenHowToPlayMasterCoin();
        } else {
            CollectionsPopups::OpenHowToPlayThemedCoin();
        }
    }

    Weak<Node> _urn, _prize;
    Weak<Particles> _sparks;
    Pace _pace;
    bool _isLate = false;  // the server is slow, so the player may close the popup during the draw

    Observable<GachaState> _state;
    Observable<bool> _isMasterCoin, _canDraw, _hasDrawModel, _hasTiles, _isEquipped,
        _masterCoinsProgressCompleted;
    Observable<Ref<Object>> _coins, _masterCoinsProgress;
    Observable<LocalizableString> _hint;
    ObservableList<Ref<ThemeCoinRewardModel>> _tilesClone;
    Observable<Ref<ThemeCoinRewardModel>> _rewardModel;
    Observable<int> _masterCoinsAmount;
    Observable<Action<>> _onGetTile{[this] { OnGetTile(); }};
    Observable<Action<>> _onEquip{[this] { OnEquip(); }};
    Observable<Action<>> _onLaterClicked{[this] { ShowIdle(); }};
    Observable<Action<>> _onSwitchToMasterCoinClicked{[this] { OnSwitchToMasterCoinClicked(); }};
    Observable<Action<>> _onInfoClicked{[this] { OnInfoClicked(); }};
    Observable<Action<>> _onViewCollection{[this] { ViewCollection(); }};
    Observable<Action<>> _onTouchClick{[this] { _pace.IsHurried = _state != GachaState::Idle; }};
};

// Lets the player choose one of the tiles that master coins have drawn. The popup is accepted when the player
// has got a tile. Its subject then contains the tile's key.
class LexaroCoinGachaSelectATileContent final : public CollectionsPopupContent, public ICollectionsPicker {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _tiles, _canReRoll, _rerollCostModel, _gemAmount, _onRerollPressed);
        CollectionsPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        CollectionsPopupContent::ProcessConfig();
        _changes = MasterGacha().DrawModel->OnChange([this] { ShowChoices(); });
        _purse = DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { ShowGems(); });
        ShowChoices();
        ShowGems();
    }
    void Cancel() override {
        if (!_errand.Running()) CollectionsPopupContent::Cancel();
    }
    void ShowChoices() {
        auto& draw = *MasterGacha().DrawModel;
        if (!draw.HasData()) return;
        _tiles.Clear();
        for (auto& key : draw.LootResultOptions) _tiles.Add(Make<ThemeCoinRewardModel>(key, true));
        _canReRoll.Set(draw.CanReRoll);
        _rerollCostModel.Set(MasterGacha().GetRerollCost());
    }
    void ShowGems() { _gemAmount.Set(Service<ILexaroProfileService>()->GetInventory("Gems")); }
    void Run(Routine errand) {
        if (!_errand.Running() && !IsBeingClosed()) _errand = _routines.Start(std::move(errand));
    }
    void Pick(const Ref<Object>& tile) override { Run(Keep(tile.As<ThemeCoinRewardModel>())); }

    Routine Keep(Ref<ThemeCoinRewardModel> tile) {
        const Awaited<bool> agreed;
        CollectionsPopups::AskToKeep(tile, agreed.Taker());
        if (!co_await agreed) co_return;
        const auto kept = MasterGacha().SelectTile(tile->CommodityKey);
        co_await Until([kept] { return kept.Ready(); }, Patience);
        // If the answer comes later, the popup closes then, because there is nothing left to choose.
        if (!kept.Ready()) _routines.Start(Take(kept));
        if (kept.Ready() && !kept.Result().Empty()) {
            co_await Take(kept);
        } else {
            CollectionsPopups::OpenServerError();
        }
    }
    Routine Take(Awaited<Text> kept) {
        const Text tile = co_await kept;
        if (tile.Empty() || IsBeingClosed()) co_return;
        Subject<ThemeCoinRewardModel>()->CommodityKey = tile;
        Accept();
    }
    Routine Reroll() {
        const auto cost = _rerollCostModel.Value();
        const int missing =
            cost->Quantity - Service<ILexaroProfileService>()->GetInventory(cost->CommodityKey);
        if (missing > 0) {
            co_return Service<ILexaroPurchaseService>()->DisplayUpsell(
                cost->CommodityKey, missing, "collections_reroll");
        }
        const Awaited<bool> agreed;
        CollectionsPopups::AskToReroll(cost, agreed.Taker());
        if (!co_await agreed) co_return;
        Collections().Analytics.TrackClickNewTiles();
        const auto drawn = MasterGacha().Claim();
        co_await Until([drawn] { return drawn.Ready(); }, Patience);
        if (drawn.Ready() && drawn.Result()) {
            PlayCollectionsSound("shuffletiles");
        } else {
            CollectionsPopups::OpenServerError();
        }
    }

    ObservableList<Ref<ThemeCoinRewardModel>> _tiles;
    Observable<bool> _canReRoll;
    Observable<int> _gemAmount;
    Observable<Ref<HarbixCostModel>> _rerollCostModel;
    Observable<Action<>> _onRerollPressed{[this] { Run(Reroll()); }};
    RoutineHandle _errand;
    Connection _changes, _purse;
};

}

void RegisterGachaViews() {
    REGISTER_PARTS(LexaroCoinGachaSelectATileContent, ThemedCoinGachaPopupContent);
}

}
