// The popups in which the player exchanges coins for tiles.
#include "app/popups/api/error_popups.h"
#include "app/popups/api/interruptions.h"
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

// Lets the player exchange coins for tiles, in one popup that draws and another that offers a
// choice. The drawing popup goes from Idle through Drawing to a result and back; album coins draw
// a tile directly, while master coins lead to the choice. The choosing popup receives an empty
// tile model, writes the kept key into it and accepts, after which the first popup reveals that
// tile. Answers may come after the wait has ended or the popup has closed, so some routines go on
// waiting for them separately.
MasterCoinsCollectionGachaController& MasterGacha() {
    return *Collections().MasterGacha;
}

// Idle is the only state in which a draw can start. The two result states differ in sound, sparks
// and tutorials, and Cancel leads from both back to Idle.
enum class GachaState : int32_t { Idle = 0, Drawing = 1, NewTile = 2, DuplicateTile = 3 };
ENUM_NAMES(GachaState, Idle, Drawing, NewTile, DuplicateTile)

// Draws a tile for coins. These are the coins of the popup's album, or master coins if it has no album.
class ThemedCoinGachaPopupContent final : public CollectionsPopupContent {
public:
    static void Describe(PartFields& f) {
        CollectionsPopupContent::Describe(f);
        PART_FIELDS(f, ThemedCoinGachaPopupContent, _urn, _prize, _sparks);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _state, _isMasterCoin, _coins, _canDraw, _hasDrawModel, _hint, _hasTiles,
            _tilesClone, _rewardModel, _isEquipped, _masterCoinsAmount, _masterCoinsProgress,
            _masterCoinsProgressCompleted, _onGetTile, _onEquip, _onLaterClicked,
            _onSwitchToMasterCoinClicked, _onInfoClicked, _onViewCollection, _onTouchClick);
        CollectionsPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        CollectionsPopupContent::ProcessConfig();
        _masterCoinsProgress.Set(Collections().Albums->Model->MasterCoins);
        // Has to run before the tests below, because it sets _canDraw and _isMasterCoin.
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
        // The two tutorials exclude each other. The one for album coins needs a possible draw,
        // while the one for master coins explains a page where no draw is possible yet.
        if (!_isMasterCoin && _canDraw) TryStartCollectionsTutorial(FtueSequences::COLLECTIONS_GET_TILE);
        if (_isMasterCoin && !_canDraw) {
            TryStartCollectionsTutorial(FtueSequences::COLLECTIONS_LEXARO_COIN_ENTER);
        }
    }
    // After a draw, the popup first shows the coins again. During a draw, it closes only if the server is
    // slow.
    void Cancel() override {
        // In a result state _isServerSlow is already false again, so Cancel goes to the second
        // branch. During a normal draw neither branch applies and the click is ignored.
        if (_state == GachaState::Idle || _isServerSlow) {
            CollectionsPopupContent::Cancel();
        } else if (_state != GachaState::Drawing) {
            ShowIdle();
        }
    }

    // Shows the coins, and the tiles that the player can win.
    void ShowIdle() {
        const auto album = _album.Value();
        // Forgets a touch made during the last draw or reveal, which would otherwise skip the next
        // one.
        _animation.IsSkipped = false;
        _state.Set(GachaState::Idle);
        _isMasterCoin.Set(!album);
        // Tells whether a choice drawn with master coins is still open. Set before
        // ShowMasterCoinTiles, which reads it to decide whether a draw is possible.
        _hasDrawModel.Set(!album && MasterGacha().DrawModel->HasData());
        _coins.Set(album ? album->ThemedCoinsProgress : Collections().Albums->Model->MasterCoins);
        // This method runs after each draw as well as at the start, so the old copies must go
        // before new ones are added.
        _tilesClone.Clear();
        // Only the page for master coins can set this to false afterwards.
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
            // Copied by hand, because the constructor takes only the key and the collected flag.
            copy->IsNew = tile->IsNew;
            _tilesClone.Add(copy);
        }
        // Only the coins count here. An album with all its tiles collected can still be drawn
        // from; just the hint differs.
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
        // Uses the full list, not the few tiles shown. With ten tiles to win, four are previewed.
        _hasTiles.Set(!tiles.empty());
        for (auto& tile : tiles | std::views::take(MaxShownTiles)) {
            _tilesClone.Add(Make<ThemeCoinRewardModel>(tile->CommodityKey));
        }
        // An open choice can be resumed without enough coins and even with no tiles listed. A new
        // draw needs both.
        _canDraw.Set(_hasDrawModel || (albums.Model->HasEnoughMasterCoins() && !tiles.empty()));
        if (_canDraw) {
            _hint.Set("COLLECTIONS_MASTER_TEXT"_text);
        } else if (tiles.empty()) {
            // Tested before the shortage of coins: if both apply, the player reads that no tiles
            // are left, since more coins would not help.
            _hint.Set("COLLECTIONS_MASTER_NONE"_text);
        } else {
            _hint.Set("COLLECTIONS_MASTER_SHORT"_text);
        }
    }
    void OnGetTile() {
        // The state changes to Drawing before the routine starts, so a second click ends here.
        if (_state != GachaState::Idle || !_canDraw) return;
        Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
        _state.Set(GachaState::Drawing);
        // Going back to an open choice is not counted as taking a tile.
        if (!_hasDrawModel) Collections().Analytics.TrackTapButtonToTakeTile(_isMasterCoin);
        _routines.Start(_isMasterCoin ? ChooseTile() : DrawTile());
    }
    Routine DrawTile() {
        const auto pendingPrize = Collections().Gacha->ClaimThemedCoinGatcha(*_album.Value());
        const Text gachaKey = _album.Value()->Dto->GachaKey;
        // Numbers the draws for each gacha key. If a second draw raises the count from 1 to 2
        // before the first prize arrives, the routine that holds number 1 gives up and leaves the
        // display to the newer one.
        const int requestNumber = ++Collections().Gacha->RequestCounts[gachaKey];
        // Started before the urn shakes and outside _routines, so it still gets the prize if this
        // popup goes away.
        Collections().RunInBackground(ShowLatePrize(Weak(this), pendingPrize, gachaKey, requestNumber));
        co_await ShakeUrn([pendingPrize] { return pendingPrize.Ready(); });
        if (pendingPrize.Ready()) co_return co_await ShowPrize(pendingPrize.Result());
        // From here on ShowLatePrize is responsible for the prize, and Cancel may close the popup.
        // The state stays Drawing, so no second draw can start from this popup.
        _isServerSlow = true;
        auto message = Make<MessagePopupContent::Config>();
        message->localizedMessage = "COLLECTIONS_TILE_DELAYED"_text;
        Service<IPopupsService>()->OpenPopup(message);
    }
    // The player has paid when the server draws. So the new tile is shown even if this popup has closed.
    static Routine ShowLatePrize(Weak<ThemedCoinGachaPopupContent> popup, Awaited<GachaPrize> pendingPrize,
        Text gachaKey, int requestNumber) {
        const GachaPrize prize = co_await pendingPrize;
        // The player has opened the popup again and asked for the same draw. The new popup shows the tile.
        if (Collections().Gacha->RequestCounts[gachaKey] != requestNumber) co_return;
        // Waits until the popup has shown the tile, has stopped waiting for it, or has closed.
        co_await Until([popup] {
            // The test for a missing popup must come first, as the others dereference it.
            return !popup || popup->IsBeingClosed() || popup->_isServerSlow ||
                popup->_state != GachaState::Drawing;
        });
        if (popup && !popup->IsBeingClosed()) {
            // The flag is read and cleared in one step. If it was set, DrawTile has given up and
            // the prize is shown now; if not, DrawTile has dealt with it. Clearing it also stops
            // Cancel from closing the popup during the reveal.
            if (std::exchange(popup->_isServerSlow, false)) popup->_routines.Start(popup->ShowPrize(prize));
            co_return;
        }
        // With the popup closed, failures and duplicates pass silently. Only a new tile is worth
        // an interruption.
        if (prize.Tile.Empty() || !prize.IsNew) co_return;
        const auto tile = Service<IVanityService>()->GetBaseVanityModelByKey(prize.Tile);
        if (!tile) co_return;
        co_await Until(&MayInterruptPlayer);
        Service<IPopupsService>()->OpenPopup(VanityPopups::AcquiredItem(tile, "collection_late"));
    }
    Routine ShowPrize(GachaPrize prize) {
        // An empty key means that the draw gave nothing. This is a plain function that returns one
        // of two routines, so the caller awaits the chosen one directly.
        return prize.Tile.Empty() ? ShowError() : RevealTile(std::move(prize));
    }
    // If the player closes the choice, the server keeps it. Coming back to it costs nothing.
    Routine ChooseTile() {
        // There may be a choice already: one that the player has closed, or one that came after a long delay.
        if (!MasterGacha().DrawModel->HasData()) {
            const auto draw = MasterGacha().DrawTiles();
            co_await ShakeUrn([draw] { return draw.Ready(); });
            // No answer in time and a refusal look the same to the player. ShowError ends with
            // ShowIdle, which checks again whether a choice has arrived.
            if (!draw.Ready() || !draw.Result()) co_return co_await ShowError();
        }
        const Awaited<bool> tileKept;
        // Starts without a key. The choosing popup has this model as its subject and fills in the
        // key before it accepts, so the key is read only after a yes.
        const auto chosen = Make<ThemeCoinRewardModel>(nullptr);
        CollectionsPopups::OpenSelectTile(chosen, tileKept.Callback());
        if (co_await tileKept) {
            // Only the key is given, so the other fields of the prize keep their defaults.
            co_await RevealTile({chosen->CommodityKey});
        } else {
            ShowIdle();
        }
    }
    // Shakes the urn at least once, and goes on until the server has answered or takes too long.
    Routine ShakeUrn(Function<bool()> isDone) {
        // One deadline for all the shakes together, in real time. It is tested between shakes, so
        // the last shake may run a little past it.
        const double end = Frame::RealNow() + RequestWaitSeconds;
        do {
            PlayCollectionsSound("chest_rattle");
            co_await _animation.Animate(0.9f, [this](float t) {
                // The first sine is zero at both ends, so the urn starts and ends upright and
                // leans at most 10 to either side. The second makes the swings: 38 divided by two
                // pi is about six in each shake.
                _urn->Place().rotation = Vec3(0, 0, 10 * std::sin(t * 3.14159f) * std::sin(t * 38));
            });
            // After a touch the rest of the time passes in one quiet wait. Either the answer
            // arrives or the deadline is reached, so the loop then ends without another rattle.
            if (_animation.IsSkipped) co_await Until([&] { return isDone(); }, end - Frame::RealNow());
        } while (!isDone() && Frame::RealNow() < end);
    }
    Routine ShowError() {
        const Awaited<bool> messageClosed;
        CollectionsPopups::OpenServerError(messageClosed.Callback());
        // The coins return only when the message is closed. Until then the state is still Drawing,
        // which blocks another draw.
        co_await messageClosed;
        ShowIdle();
    }
    Routine RevealTile(GachaPrize prize) {
        // A touch that cut the shaking short must not skip the reveal as well.
        _animation.IsSkipped = false;
        MarkTileNew(prize);
        _rewardModel.Set(Make<ThemeCoinRewardModel>(prize.Tile, true));
        // Clears what OnEquip left behind from the tile before.
        _isEquipped.Set(false);
        _masterCoinsAmount.Set(prize.MasterCoins);
        _masterCoinsProgressCompleted.Set(Collections().Albums->CanDrawWithMasterCoins());
        // Set after the values that the result page shows, so that the page does not appear with
        // those of the last draw. Leaving Drawing also lets ShowLatePrize end its wait.
        _state.Set(prize.IsNew ? GachaState::NewTile : GachaState::DuplicateTile);
        PlayCollectionsSound(prize.IsNew ? "match_won" : "coin_bag_ring_gemstone_item_12");
        _sparks->Emit(prize.IsNew ? 90 : 20);
        co_await _animation.Animate(0.5f, [this](float t) {
            // The prize grows while it turns upright: where the easing gives 0.5, the scale is 0.5
            // and the rotation 20.
            _prize->Place().scale = Vec3(EaseWithOvershoot(t), EaseWithOvershoot(t), 1);
            _prize->Place().rotation = Vec3(0, 0, 40 * (1 - EaseWithOvershoot(t)));
        });
        // What follows is only for duplicates, which lead the player on to master coins.
        if (prize.IsNew) co_return;
        if (_masterCoinsProgressCompleted) {
            SetScreen("master_coin_popup", UIScreenType::Popup, "");
            Collections().Analytics.TrackShowGetTileFromMasterCoinFlow();
        }
        // The first tutorial has to end before the second is tried. If the first does not start,
        // the second is tried at once.
        if (TryStartCollectionsTutorial(FtueSequences::COLLECTIONS_DUPLICATE_TILE)) co_await TutorialEnd();
        TryStartCollectionsTutorial(FtueSequences::COLLECTIONS_LEXARO_COIN);
    }
    static void MarkTileNew(const GachaPrize& prize) {
        // For a duplicate the lookup is skipped. A tile without an album gives null as well, and
        // then nothing is marked.
        const auto album = prize.IsNew ? Collections().Albums->Model->FindAlbumByReward(prize.Tile) : nullptr;
        if (album) album->SetTileNew(prize.Tile, true);
    }
    void OnEquip() {
        if (auto tile = Service<IVanityService>()->GetTileModel(_rewardModel.Value()->CommodityKey)) {
            // Gives "collection_master_coin" for master coins. The flag must be tested first,
            // because there is no album to take a name from in that case.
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
        SetScreen("tile_obtained_" + _rewardModel.Value()->CommodityKey, UIScreenType::Screen, "collection");
        // Opened first, so that the album's events name this screen as the previous one.
        CollectionsPopups::OpenAlbum(album);
        DestroyPopup();
    }
    void OnSwitchToMasterCoinClicked() {
        Collections().Analytics.TrackClickGetTile();
        // Nothing after this line uses the popup's members, since the popup is being destroyed.
        DestroyPopup();
        CollectionsPopups::OpenGacha(/*album=*/nullptr, /*isFromThemedCoin=*/true);
    }
    void OnInfoClicked() {
        // The page for a duplicate shows an amount of master coins, so its info button explains
        // those even if the draw was paid with album coins.
        const bool isAboutMasterCoins = _isMasterCoin || _state == GachaState::DuplicateTile;
        if (isAboutMasterCoins) {
            CollectionsPopups::OpenHowToPlayMasterCoin();
        } else {
            CollectionsPopups::OpenHowToPlayThemedCoin();
        }
    }

    Weak<Node> _urn, _prize;
    Weak<Particles> _sparks;
    SkippableAnimation _animation;
    bool _isServerSlow = false;  // the server is slow, so the player may close the popup during the draw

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
    // In Idle a touch writes false, so tapping on the coins does not skip the next draw.
    Observable<Action<>> _onTouchClick{[this] { _animation.IsSkipped = _state != GachaState::Idle; }};
};

// Lets the player choose one of the tiles that master coins have drawn. The popup is accepted when the player
// has got a tile. Its subject then contains the tile's key.
class LexaroCoinGachaSelectATileContent final : public CollectionsPopupContent, public ICollectionsPicker {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _tiles, _canReRoll, _rerollCostModel, _gemAmount, _onRerollPressed,
            _onDisplayUpsellPressed);
        CollectionsPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        CollectionsPopupContent::ProcessConfig();
        // New choices reach the page through this handler. That is why Reroll never touches _tiles
        // itself.
        _choiceChanges = MasterGacha().DrawModel->OnChange([this] { ShowChoices(); });
        _gemChanges =
            DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { ShowGems(); });
        // Called directly, so that the page is filled at once and does not depend on an event.
        ShowChoices();
        ShowGems();
    }
    void Cancel() override {
        // Ignored while a question or a request is running, so the popup does not close under it.
        if (!_runningAction.IsRunning()) CollectionsPopupContent::Cancel();
    }
    void ShowChoices() {
        auto& draw = *MasterGacha().DrawModel;
        // When the choice has been emptied, the last tiles stay on the page instead of leaving it
        // blank.
        if (!draw.HasData()) return;
        _tiles.Clear();
        for (auto& key : draw.LootResultOptions) _tiles.Add(Make<ThemeCoinRewardModel>(key, true));
        _canReRoll.Set(draw.CanReRoll);
        _rerollCostModel.Set(MasterGacha().GetRerollCost());
    }
    void ShowGems() { _gemAmount.Set(Service<ILexaroProfileService>()->GetInventory("Gems")); }
    void StartAction(Routine action) {
        // Tile clicks and rerolls share this gate. A tile cannot be picked during a reroll, nor
        // can a second action start, and the extra click is dropped, not queued.
        if (!_runningAction.IsRunning() && !IsBeingClosed()) {
            _runningAction = _routines.Start(std::move(action));
        }
    }
    void OnItemClicked(const Ref<Object>& tile) override {
        StartAction(KeepAfterQuestion(tile.As<ThemeCoinRewardModel>()));
    }

    Routine KeepAfterQuestion(Ref<ThemeCoinRewardModel> tile) {
        const Awaited<bool> agreed;
        CollectionsPopups::OpenKeepTileQuestion(tile, agreed.Callback());
        if (!co_await agreed) co_return;
        const auto keptKey = MasterGacha().SelectTile(tile->CommodityKey);
        co_await Until([keptKey] { return keptKey.Ready(); }, RequestWaitSeconds);
        // If the answer comes later, the popup closes then, because there is nothing left to choose.
        if (!keptKey.Ready()) _routines.Start(AcceptOnceKept(keptKey));
        // A late answer also goes to the error branch: the player sees the message while the
        // routine started above keeps waiting. An empty key means that no tile was kept.
        if (keptKey.Ready() && !keptKey.Result().Empty()) {
            co_await AcceptOnceKept(keptKey);
        } else {
            CollectionsPopups::OpenServerError();
        }
    }
    Routine AcceptOnceKept(Awaited<Text> keptKey) {
        const Text tile = co_await keptKey;
        // Tested after the await, because the popup may have begun to close in the meantime.
        if (tile.Empty() || IsBeingClosed()) co_return;
        // Must come before Accept. ChooseTile holds the same model and reads the key as soon as it
        // learns that the popup was accepted.
        SubjectAs<ThemeCoinRewardModel>()->CommodityKey = tile;
        Accept();
    }
    int MissingForReroll() const {
        const auto cost = _rerollCostModel.Value();
        // Positive when the player is short: a cost of 50 with 30 in stock gives 20. With 80 in
        // stock it gives -30, which means there is enough.
        return cost->Quantity - Service<ILexaroProfileService>()->GetInventory(cost->CommodityKey);
    }
    void DisplayUpsell() {
        Service<ILexaroPurchaseService>()->DisplayUpsell(
            _rerollCostModel.Value()->CommodityKey, MissingForReroll(), "collections_reroll");
    }
    Routine Reroll() {
        // The stock is read at each press. When it is too low, the purchase offer replaces the
        // reroll, and the player has to press again afterwards.
        if (MissingForReroll() > 0) co_return DisplayUpsell();
        const Awaited<bool> agreed;
        CollectionsPopups::OpenRerollQuestion(_rerollCostModel.Value(), agreed.Callback());
        if (!co_await agreed) co_return;
        // Counted only after the player has agreed, so a declined question leaves no event.
        Collections().Analytics.TrackClickNewTiles();
        const auto draw = MasterGacha().DrawTiles();
        co_await Until([draw] { return draw.Ready(); }, RequestWaitSeconds);
        if (draw.Ready() && draw.Result()) {
            PlayCollectionsSound("shuffletiles");
        } else {
            CollectionsPopups::OpenServerError();
        }
    }

    ObservableList<Ref<ThemeCoinRewardModel>> _tiles;
    Observable<bool> _canReRoll;
    Observable<int> _gemAmount;
    Observable<Ref<HarbixCostModel>> _rerollCostModel;
    Observable<Action<>> _onRerollPressed{[this] { StartAction(Reroll()); }};
    Observable<Action<>> _onDisplayUpsellPressed{[this] {
        // The offer is a plain call and does not go through StartAction, so it tests the handle
        // itself.
        if (!_runningAction.IsRunning()) DisplayUpsell();
    }};
    RoutineHandle _runningAction;
    // Both handlers capture this popup, so the connections are members and belong to it.
    Connection _choiceChanges, _gemChanges;
};

}

// As the classes have no name outside this file, a new popup here has to be added to the list.
void RegisterGachaViews() {
    REGISTER_PARTS(LexaroCoinGachaSelectATileContent, ThemedCoinGachaPopupContent);
}

}
