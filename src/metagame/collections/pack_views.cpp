// The views of card packs: opening them, the free first pack, and packs in the store.
#include "base/awaited.h"
#include "engine/particles.h"
#include "engine/template.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/collections/collections_popups.h"
#include "metagame/collections/collections_service.h"
#include "metagame/collections/register.h"
#include "metagame/store/purchase_popups.h"
#include "metagame/store/store_views.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

namespace {

using enum CardPackVmState;

class CardPackVM final : public ViewModel<CardPackModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rarity, _icon);
        ViewModel::Fields(binder);
    }
    // Both values are copied once when the model is bound, so a later change of the pack's Dto or
    // of the album's logo doesn't reach the view until the next bind. The model must have an
    // Album, because it is dereferenced without a check.
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _rarity.Set(Model()->Dto->Type);
        _icon.Set(Model()->Album->Dto->LogoImage);
    }

    Observable<CardItemPackType> _rarity;
    Observable<Ref<CompressedImageDto>> _icon;
};

// ---- Opening ----

// Lays out the cards from the opened packs so that all of them fit.
class CardTable {
public:
    // `position` is the place in the grid where the card comes to rest, measured from the middle
    // of the table and already multiplied by the table's scale. It isn't where the view is during
    // an animation. `isFaceUp` also tells TurnNewCards which cards the player has already seen.
    struct Slot {
        Ref<CardModel> card;
        Weak<Node> view;
        Vec2 position;
        bool isFaceUp = false;
    };
    std::vector<Slot> slots;
    // One scale for all cards, chosen by ArrangeInGrid. MoveCard multiplies by it, so a `size` of
    // 1 means the full size in the current grid.
    float scale = 1;

    void Clear() {
        for (auto& slot : std::exchange(slots, {})) slot.view->Destroy();
    }
    // Adds the cards that aren't on the table yet, face down.
    void AddCards(
        const std::vector<CardPackResultModel>& results, Node& tableNode, const Template& cardTemplate) {
        // This can be called again with the same results: a card that already has a slot is
        // skipped. New slots go to the end of the list, and TurnNewCards relies on that when it
        // splits the list into shown and new cards.
        for (auto& result : results) {
            for (auto& card : result.Cards) {
                if (std::ranges::count(slots, card, &Slot::card)) continue;
                auto& view = cardTemplate.Instantiate(&tableNode);
                view.Get<ViewModel<>>()->Bind(card);
                // A scale of zero keeps the card invisible until the first MoveCard deals it.
                view.Place().scale = Vec3();
                slots.push_back({card, &view, {}});
            }
        }
        // Runs even if no card was added, so that a changed table size also gives new positions.
        // It changes only the scale and the slots, old ones included; the views stay where they
        // are until MoveCard is called.
        ArrangeInGrid(tableNode.Rect()->Size());
    }
    // With a `width` of less than 1, the card looks as if it were turning.
    void MoveCard(const Slot& slot, Vec2 position, float size, float width = 1) const {
        slot.view->Rect()->anchoredPosition = position;
        slot.view->Place().scale = Vec3(scale * size * width, scale * size, 1);
    }

private:
    // Tries each number of columns and keeps the one with the largest scale that fits both ways.
    // For 5 cards on a table of 1000 x 600, 2 columns need 3 rows and give 0.69, 3 columns need 2
    // rows and give 1.03, and 5 columns in one row give 1.0, so 3 columns win. Without cards the
    // loops don't run and the scale stays 0.
    void ArrangeInGrid(Vec2 tableSize) {
        constexpr Vec2 Cell{200, 290};  // a card with the tag above it
        constexpr float MaxScale = 1.6f;
        const int count = int(slots.size());
        // Finds the number of columns with which the cards can be largest.
        int columns = 1;
        scale = 0;
        for (int candidate = 1; candidate <= count; ++candidate) {
            const int rowsNeeded = (count + candidate - 1) / candidate;
            const float columnScale = tableSize.x / (Cell.x * float(candidate));
            const float rowScale = tableSize.y / (Cell.y * float(rowsNeeded));
            const float bestScale = std::min({MaxScale, columnScale, rowScale});
            // On a tie the smaller number of columns stays. In the example above, 4 columns also
            // need 2 rows and also give 1.03, but 3 are kept.
            if (bestScale > scale) {
                scale = bestScale;
                columns = candidate;
            }
        }
        const int rows = (count + columns - 1) / columns;
        for (int i = 0; i < count; ++i) {
            const int row = i / columns;
            // The last row may be shorter, and it is centred by its own number of cards. With 5
            // cards in 3 columns, the first row has x at -1, 0 and 1, and the second at -0.5 and
            // 0.5. The first row gets the largest y, here 0.5 against -0.5.
            const int cardsInRow = std::min(columns, count - row * columns);
            // In cells, measured from the middle of the table.
            const float x = float(i % columns) - float(cardsInRow - 1) / 2;
            const float y = float(rows - 1) / 2 - float(row);
            slots[size_t(i)].position = Vec2(x * Cell.x, y * Cell.y) * scale;
        }
    }
};

class OpenCardPacksPopupContent final : public CollectionsPopupContent, public ICollectionsPicker {
public:
    static void Describe(PartFields& f) {
        CollectionsPopupContent::Describe(f);
        PART_FIELDS(f, OpenCardPacksPopupContent, _cardTemplate, _packRow, _tableNode, _albumTransform,
            _scrapMeterTransform, _trophy, _sparks);
    }

private:
    static constexpr size_t MaxIntroCardPacks = 4;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _state, _introCardPacks, _cardPacksCount, _showClaimButtons, _isAdBonusVisible,
            _adReward, _cardsProgress, _scrapProgress, _hasDuplicates, _books, _totalCoinsCollected,
            _missingAdRewardsToClaimCount, _onClaimOne, _onClaimAll, _onWatchAdClicked, _onDismissCardList,
            _onEarnNowClicked, _onEarnLaterClicked, _onTouchClick);
        CollectionsPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        CollectionsPopupContent::ProcessConfig();
        _controller = SubjectAs<OpenCardPackController>();
        _connections += _controller->Model->OnChange([this] { ShowState(); });
        // ShowState restarts the routine of the current state. While the cards lie on the table
        // this only lays them out again, but in other states it would play their animation from
        // the start, so a resize is ignored there.
        _connections += _display->Resized.Connect([this] {
            if (_state == ShowCardsState) ShowState();
        });
        _connections += _controller->Finished.Connect([this] { CollectionsPopupContent::Accept(); });
        // The controller already has a state when the popup opens, and OnChange reports only later
        // changes, so the first state is shown by hand.
        ShowState();
    }
    void OnDestroyed() override {
        // The connections go first, so that a change of the model during OnClosed can't start a
        // new routine on a popup that is being destroyed. The controller is null if ProcessConfig
        // has not run.
        _connections.Clear();
        _routines.StopAll();
        if (_controller && Collections().FeatureEnabled()) _controller->OnClosed();
        CollectionsPopupContent::OnDestroyed();
    }
    // The back key takes the next step. It closes the popup only while the player chooses packs to open.
    void Cancel() override {
        if (_state == PendingToClaimState) {
            CollectionsPopupContent::Accept();
        } else if (_state == ShowCardsState) {
            _controller->OnDismissCardList();
        } else if (_state == CompletedAlbumState) {
            _controller->OnAlbumEarnLaterClicked();
        } else {
            SkipAnimation();
        }
    }
    // Skips the running animation, except in the tutorial.
    void SkipAnimation() {
        // ShowCardsState is left out because the cards lie still there and a tap on one opens it
        // instead. A skip lasts until ShowState clears the flag for the next state.
        const bool isAnimated = ArePacksOpen(_state) && _state != ShowCardsState;
        _animation.IsSkipped = isAnimated && !OpeningModel().IsFtue;
    }
    // While anything else than the finished cards is shown, a tap on an item counts as a tap to
    // skip. Otherwise the drawn card is matched by its Id with the album's own model of the card,
    // and both are passed on.
    void OnItemClicked(const Ref<Object>& model) override {
        if (_state != ShowCardsState) return SkipAnimation();
        const auto card = model.As<CardModel>();
        CollectionsPopups::OpenDrawnCard(
            Collections().Albums->Model->FindCard(&CollectionsItemDto::Id, card->Dto->Id).first, card);
    }
    void EarnNow() {
        Collections().Analytics.TrackClickEarnNowFromCardpackView();
        CollectionsPopups::OpenGacha(_album);
    }
    const OpenCardPackModel& OpeningModel() const { return *_controller->Model; }

    // Runs on each change of the model, not only when the state differs, so a change within a
    // state also starts its routine again. The routines have to cope with that, as TurnNewCards
    // does by leaving out cards that are already face up.
    void ShowState() {
        auto& model = OpeningModel();
        _state.Set(model.State);
        _showClaimButtons.Set(model.State == PendingToClaimState && !model.AutoStartClaimOne);
        _isAdBonusVisible.Set(model.IsAdBonusVisible);
        _adReward.Set(model.AdReward);
        _missingAdRewardsToClaimCount.Set(int(model.AdRewards.size()));
        _animation.IsSkipped = false;
        // Only one routine may move the packs and cards at a time. A routine that calls the
        // controller can be stopped here by the change it has caused, so that call has to be its
        // last step.
        _routines.StopAll();
        _routines.Start(PlayState(model.State));
    }
    // Each of these routines ends with a call to the controller, which then changes to the next state.
    Routine PlayState(CardPackVmState state) {
        switch (state) {
            case PendingToClaimState: return ShowPacks();
            case OpenSingleState:
            case OpenAllState: return RattlePacks(state == OpenSingleState ? 1 : MaxIntroCardPacks);
            case ShowCardsAnimationState: return RevealCards();
            case ShowCardsState: return ShowCards();
            case CardsToBookAnimationState: return FlyToAlbum();
            case CompleteAlbumAnimationState: return CelebrateBooks();
            // States without an animation here, such as CompletedAlbumState, end up in this short
            // pause. It doesn't call the controller, so they last until something else, such as a
            // button, changes the state.
            default: return _animation.Pause(0.1f);
        }
    }

    // Rebuilds the row with new models for the first `maxCount` packs, in the order of the opening
    // model. With 7 packs and a limit of 4, the row shows 4 while _cardPacksCount still says 7.
    void ListIntroPacks(size_t maxCount) {
        _introCardPacks.Clear(false);
        for (auto& [id, pack] : OpeningModel().Packs) {
            if (size_t(_introCardPacks.Count()) < maxCount) {
                _introCardPacks.Add(Make<CardPackModel>(pack->Dto, pack->Album));
            }
        }
    }
    Routine ShowPacks() {
        // Removes the cards of an earlier opening, since the same table is used as long as the
        // popup is open.
        _table.Clear();
        _cardPacksCount.Set(int(OpeningModel().Packs.Count()));
        ListIntroPacks(MaxIntroCardPacks);
        co_await _animation.Animate(
            0.35f, [this](float t) { PosePacks(EaseWithOvershoot(t), /*degrees=*/0); });
        // Without the automatic start the routine ends here, and the claim buttons that ShowState
        // has made visible take over.
        if (!OpeningModel().AutoStartClaimOne) co_return;
        // Together with the first pack, the server opens all packs that the player has collected so far.
        const bool isOne = OpeningModel().Packs.Count() == 1 && !OpeningModel().IsFtue;
        // In the tutorial ClaimAll is called even if there is just one pack in the list.
        if (isOne) {
            _controller->ClaimOne();
        } else {
            _controller->ClaimAll();
        }
    }
    void PosePacks(float size, float degrees) {
        _packRow->Place().scale = Vec3(size, size, 1);
        _packRow->Place().rotation = Vec3(0, 0, degrees);
    }
    Routine RattlePacks(size_t packCount) {
        // Opening a single pack takes the others out of the row. If the row is already short
        // enough it isn't rebuilt, so its views stay.
        if (size_t(_introCardPacks.Count()) > packCount) ListIntroPacks(packCount);
        // This loop has no end of its own. The packs rattle until the controller changes the model
        // and ShowState stops the routine. Each round swings the row about twice by up to 2
        // degrees and ends almost upright, so the rounds join without a jump.
        for (;;) {
            co_await _animation.Animate(0.5f, [this](float t) { PosePacks(1, 2 * std::sin(t * 12.6f)); });
        }
    }

    Routine RevealCards() {
        PlayCollectionsSound("chest_rattle");
        co_await _animation.Animate(
            0.55f, [this](float t) { PosePacks(1 + 0.2f * t, 7 * t * std::sin(t * 28)); });
        PlayCollectionsSound("chest_open");
        // The row isn't needed any more and is scaled to nothing before the cards are dealt. Its
        // position stays valid, so the sparks still appear where it was.
        PosePacks(/*size=*/0, /*degrees=*/0);
        Sparkle(*_packRow, 40);
        co_await TurnNewCards();
        _controller->OnShowCardsAnimationFinished();
    }
    // Adds the cards that aren't on the table yet, and turns them face up one by one.
    Routine TurnNewCards() {
        // Face-up cards are always at the front, because new ones are appended and then turned in
        // order. If the routine was stopped after 3 of 5 cards had been turned, the next run
        // counts 3 as shown and deals the other 2 again.
        const auto shownCount = size_t(std::ranges::count(_table.slots, true, &CardTable::Slot::isFaceUp));
        _table.AddCards(OpeningModel().Results, *_tableNode, *_cardTemplate);
        // The span points into the table's list, so it may be made only after AddCards, which can
        // move the list in memory. No slots may be added or removed while this routine waits.
        const auto newSlots = std::span(_table.slots).subspan(shownCount);
        auto moveShownCards = [&](float t) {
            for (auto& slot : std::span(_table.slots).first(shownCount)) {
                const Vec2 position = *slot.view->Rect()->anchoredPosition;
                // Expresses the present size in units of the new scale, so that a card doesn't
                // jump when the grid gets tighter. If the scale went from 1.6 to 1, the size
                // starts at 1.6, looks unchanged, and shrinks to 1. The y scale is read because
                // turning changes only x.
                const float size = slot.view->Place().scale->y / _table.scale;
                _table.MoveCard(slot, Lerp(position, slot.position, t), Lerp(size, 1, t));
            }
        };
        // Nothing to deal, as after a resize or when no video was watched. The shown cards go
        // straight to their places, and the division below never sees a zero.
        if (newSlots.empty()) co_return moveShownCards(1);
        if (shownCount > 0) co_await _animation.Animate(0.2f, moveShownCards);  // makes room
        const float share = 1 / float(newSlots.size());
        // The gap shrinks for many cards, so that the last one starts within about 0.6 seconds.
        // With 5 cards it is 0.05, with 20 it is 0.03. The gap between turns below works the same
        // way with a limit of 3 seconds: 0.28 for 5 cards, 0.15 for 20.
        const float gapBetweenDeals = std::min(0.05f, 0.6f * share);
        co_await _animation.AnimateOneByOne(newSlots.size(), gapBetweenDeals, 0.3f, [&](size_t i, float t) {
            // Positions are measured from the middle of the table, so multiplying by a factor that
            // grows from 0 lets each card fly out from there.
            _table.MoveCard(
                newSlots[i], newSlots[i].position * EaseWithOvershoot(t), std::lerp(0.3f, 1.f, t));
        });
        const float gapBetweenTurns = std::min(0.28f, 3 * share);
        co_await _animation.AnimateOneByOne(newSlots.size(), gapBetweenTurns, 0.36f, [&](size_t i, float t) {
            // The width goes from 1 to 0 at half time and back to 1. At that moment the card is
            // seen edge-on, and the change from back to front isn't noticed.
            _table.MoveCard(
                newSlots[i], newSlots[i].position, 1 + 0.16f * std::sin(t * 3.14159f), std::abs(1 - 2 * t));
            if (t < 0.5f) return;
            // The callback runs many times after half time, but the exchange lets TurnUp run only
            // once for each card.
            if (!std::exchange(newSlots[i].isFaceUp, true)) TurnUp(newSlots[i]);
        });
    }
    void TurnUp(const CardTable::Slot& slot) {
        slot.view->Find("Back")->SetActive(false);
        slot.view->Find("Tags")->SetActive(true);
        // The card itself must be turned even when the animation is skipped. Only the sound and
        // the sparks are left out, as they would all come at once.
        if (_animation.IsSkipped) return;
        const bool isSpecial = slot.card->Rarity() >= CardRarity::EPIC || slot.card->IsWildCard;
        const char* commonSound = slot.card->IsNew ? "tile_new" : "tilepickup";
        PlayCollectionsSound(isSpecial ? "puzzle_piece" : commonSound);
        if (isSpecial) Sparkle(*slot.view, 30);
    }
    void Sparkle(Node& at, int count) {
        _sparks->Place()->SetWorldPosition(at.Place().WorldPosition());
        _sparks->Emit(count);
    }

    // Unlike the animated states, this one doesn't move on by itself. It lasts until the player
    // dismisses the cards with the button or the back key.
    Routine ShowCards() {
        // Watching a video may have added cards.
        co_await TurnNewCards();
        ShowMeters();
    }
    // Shows what the cards bring for the album. This stays visible as long as the cards do, so that there is
    // enough time to read it.
    void ShowMeters() {
        auto& result = OpeningModel().CurrentResult();
        auto& album = *result.Album;
        const int scrap = album.ScrapProgress->Progress;
        const int perCoin = album.ScrapProgress->ProgressGoal;
        const int coins = album.CoinsForScrap();
        _album.Set(result.Album);
        _cardsProgress.Set(
            Make<ProgressModel>(album.CardsProgress->Progress, album.CardsProgress->ProgressGoal));
        // Shows only the scrap that is left after the exchange. With 130 scrap, 50 for a coin and
        // 2 coins, the meter shows 30 of 50. The meters are new models with copied numbers, so the
        // exchange in the album doesn't change what is on the screen.
        _scrapProgress.Set(Make<ProgressModel>(scrap - coins * perCoin, perCoin));
        _hasDuplicates.Set(result.HasDuplicatedCards());
        _totalCoinsCollected.Set(coins);
    }

    // New cards fly to the album. Duplicates fly to the scrap meter, which may turn into coins.
    Routine FlyToAlbum() {
        // Called now because the scrap is about to be exchanged for coins.
        ShowMeters();
        auto& result = OpeningModel().CurrentResult();
        co_await _animation.Pause(0.25f);

        for (const bool areDuplicates : {false, true}) {
            // A copy, so that removing entries leaves the table alone. The copied slots still
            // refer to the same views. Cards from other results than the current one are removed
            // too and stay on the table.
            auto flying = _table.slots;
            std::erase_if(flying, [&](auto& it) {
                return it.card->IsDuplicate != areDuplicates || !std::ranges::count(result.Cards, it.card);
            });
            // Avoids a division by zero below when there are no new cards or no duplicates.
            if (flying.empty()) continue;
            auto& target = areDuplicates ? *_scrapMeterTransform : *_albumTransform;
            // The target lies elsewhere in the popup, so its position is converted to the table's
            // coordinates, in which the cards are moved.
            const Vec3 end = _tableNode->Place().ToLocal(target.Place().WorldPosition());
            const float gap = std::min(0.12f, 1.2f / float(flying.size()));
            co_await _animation.AnimateOneByOne(flying.size(), gap, 0.4f, [&](size_t i, float t) {
                const Vec2 path = Vec2(end.x, end.y) - flying[i].position;
                // The card shrinks slowly at first, to about 0.81 at half time and close to 0.25
                // near the end, and vanishes when it arrives.
                const float size = t < 1 ? 1 - 0.75f * t * t : 0;
                _table.MoveCard(flying[i], flying[i].position + path * EaseSmoothly(t), size);
                if (t == 1 && !_animation.IsSkipped) {
                    PlayCollectionsSound(areDuplicates ? "tiledrop" : "scatterpickup");
                }
            });
        }
        if (_totalCoinsCollected > 0) co_await TurnScrapIntoCoins();
        co_await _animation.Pause(0.25f);
        _controller->OnCardsToBookAnimationFinished();
    }

    // The meter fills once for each coin, but at most three times. Then it shows the scrap that is left.
    Routine TurnScrapIntoCoins() {
        // The model with the remaining scrap must be read before the observable gets the meter
        // that is animated. With 2 coins and 30 of 50 left, the meter runs from 0 to 50 twice and
        // then from 0 to 30.
        const auto rest = _scrapProgress.Value().As<ProgressModel>();
        const auto meter = Make<ProgressModel>(0, rest->ProgressGoal);
        _scrapProgress.Set(meter);
        auto fillTo = [&](int end) {
            // The inner function copies `end` and the meter, because the animation goes on after
            // fillTo has returned.
            return _animation.Animate(
                0.3f, [=](float t) { meter->ForceUpdateProgress(int(t * float(end))); });
        };
        for (int coin = std::min<int>(_totalCoinsCollected, 3); coin > 0; --coin) {
            co_await fillTo(meter->ProgressGoal);
            // When the animation is skipped, only the last coin makes a sound and sparks.
            if (_animation.IsSkipped && coin > 1) continue;
            PlayCollectionsSound("coin_bag_ring_gemstone_item_12");
            Sparkle(*_scrapMeterTransform, 16);
        }
        co_await fillTo(rest->Progress);
    }

    Routine CelebrateBooks() {
        auto& result = OpeningModel().CurrentResult();
        _album.Set(result.Album);
        _books.Clear(false);
        _books.AddRange(result.Books);
        PlayCollectionsSound("match_won");
        Sparkle(*_trophy, 80);
        co_await _animation.Animate(0.5f, [this](float t) {
            _trophy->Place().scale = Vec3(EaseWithOvershoot(t), EaseWithOvershoot(t), 1);
        });
        SetScreen(Concat("collection_", result.Album->Dto->Name, "_albums_completed"), UIScreenType::Screen,
            "collection");
        _controller->OnCompletedAlbumAnimationFinished();
    }

    Ref<Template> _cardTemplate;
    Weak<Node> _packRow, _tableNode, _albumTransform, _scrapMeterTransform, _trophy;
    Weak<Particles> _sparks;

    Observable<CardPackVmState> _state;
    ObservableList<Ref<CardPackModel>> _introCardPacks;
    ObservableList<Ref<BookModel>> _books;
    Observable<int> _cardPacksCount, _totalCoinsCollected;
    Observable<bool> _showClaimButtons, _isAdBonusVisible, _hasDuplicates;
    Observable<Text> _adReward;
    Observable<Ref<Object>> _cardsProgress, _scrapProgress;
    // These actions look up _controller when they are clicked. It is null until ProcessConfig has
    // set it.
    Observable<Action<>> _onClaimOne{[this] { _controller->ClaimOne(); }};
    Observable<Action<>> _onClaimAll{[this] { _controller->ClaimAll(); }};
    Observable<int> _missingAdRewardsToClaimCount;  // how many videos the player can still watch
    Observable<Action<>> _onWatchAdClicked{[this] { _controller->OnWatchAdClicked(); }};
    Observable<Action<>> _onDismissCardList{[this] { _controller->OnDismissCardList(); }};
    Observable<Action<>> _onEarnLaterClicked{[this] { _controller->OnAlbumEarnLaterClicked(); }};
    Observable<Action<>> _onEarnNowClicked{[this] { EarnNow(); }};
    Observable<Action<>> _onTouchClick{[this] { SkipAnimation(); }};

    Ref<OpenCardPackController> _controller;
    Service<IDisplayService> _display;
    CardTable _table;
    SkippableAnimation _animation;
    Connections _connections;
};

// ---- The free first pack ----

class CollectionsMultipanelPopup final : public CollectionsPopupContent {
    void Accept() override {
        // A second tap during the purchase does nothing. The running purchase is checked first, so
        // such a tap doesn't bring up the network popup either.
        if (!_purchase.IsRunning() && NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) {
            _purchase = _routines.Start(BuyFirstPack());
        }
    }
    void Cancel() override {
        // The popup can't be cancelled while the purchase runs, because BuyFirstPack still has to
        // close it and open the pack.
        if (!_purchase.IsRunning()) CollectionsPopupContent::Cancel();
    }
    Routine BuyFirstPack() {
        const Awaited<Ref<PurchaseTransaction>> bought;
        Collections().Ftue->BuyFtuePack(bought.Callback());
        const auto transaction = co_await bought;
        // The popup stays open after a failure. Since the routine has ended, Accept can start
        // another try.
        if (!transaction->IsSuccesfulPurchase()) co_return Log::Warn("The free card pack was not bought");
        DestroyPopup();
        Collections().OpenCardPack(PrizeBoxesOf(*transaction), CardPackOpening::FIRST_PACK, nullptr);
    }

    RoutineHandle _purchase;
};

// ---- In the store ----

struct StoreCardPacksItemModel : ModelBase {
    // The namespace is written out because the field has the same name as its type.
    Ref<Lexaro::AlbumModel> AlbumModel;
    std::vector<Ref<StoreItemModel>> Items;
};

class StoreCardPacksElementVM final : public ViewModel<StoreCardPacksItemModel> {
    static constexpr size_t Columns = 3;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _albumModel, _singleItems, _bundleItems);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _albumModel.Set(Model()->AlbumModel);
        _singleItems.Clear();
        _bundleItems.Clear(false);
        std::vector<Ref<StoreRowModel>> rows;
        for (auto& item : Model()->Items) {
            // An offer with more than one credit is a bundle and gets an entry of its own. The
            // others fill rows of three in their given order, so 7 of them make rows of 3, 3 and
            // 1. A row is created only when there is an item for it, so none is empty.
            if (item->PurchaseModel->Credits.size() > 1) {
                _bundleItems.Add(item);
                continue;
            }
            if (rows.empty() || rows.back()->Items.size() == Columns) rows.push_back(Make<StoreRowModel>());
            rows.back()->Items.push_back(item);
        }
        _singleItems.AddRange(rows);
    }

    Observable<Ref<Object>> _albumModel;
    ObservableList<Ref<StoreRowModel>> _singleItems{true};
    ObservableList<Ref<StoreItemModel>> _bundleItems{true};
};

// The store's section with card packs, grouped by album. Offers with unknown packs are hidden.
class StoreCardPacksSectionVM final : public StoreSectionVM {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _elements);
        StoreSectionVM::Fields(binder);
    }
    void OnCreated() override {
        // The offers are grouped again, because the packs may now belong to other albums.
        _packsLoaded = DomainEvents::RegisterDomainEventHandler<CardPackControllerInitializedEvent>(
            [this](auto&) { RebuildItems(); });
    }
    // The first credit that is a pack that can be opened decides. An offer with packs of two
    // albums therefore appears only under the album of the first. Null means that no credit is
    // such a pack.
    static Ref<AlbumModel> AlbumOf(const StoreItemModel& item) {
        for (auto& line : item.PurchaseModel->Credits) {
            if (Collections().CanOpenCardPack(line.CommodityKey)) {
                return Collections().Packs->GetCardPackByCommodity(line.CommodityKey)->Album;
            }
        }
        return nullptr;
    }
    bool IsShown(const StoreItemModel& item) const override {
        return StoreSectionVM::IsShown(item) && AlbumOf(item);
    }
    // The groups appear in the order in which their albums first occur: offers for albums A, B and
    // A give A with two offers and then B with one. Offers without an album are not filtered here
    // but in IsShown; they would form a group with a null album.
    void GenerateElements(const std::vector<Ref<StoreItemModel>>& items) override {
        std::vector<Ref<StoreCardPacksItemModel>> elements;
        for (auto& item : items) {
            const auto album = AlbumOf(*item);
            auto element = std::ranges::find(elements, album, [](auto& it) { return it->AlbumModel; });
            if (element == elements.end()) {
                // The insertion may move the list in memory, so the iterator has to be replaced by
                // the one it returns.
                element = elements.insert(element, Make<StoreCardPacksItemModel>());
            }
            (*element)->AlbumModel = album;
            (*element)->Items.push_back(item);
        }
        _elements.Clear();
        _elements.AddRange(elements);
    }

    ObservableList<Ref<StoreCardPacksItemModel>> _elements;
    Connection _packsLoaded;
};

}

void RegisterPackViews() {
    REGISTER_PARTS(CardPackVM, CollectionsMultipanelPopup, OpenCardPacksPopupContent, StoreCardPacksElementVM,
        StoreCardPacksSectionVM);
}

}
