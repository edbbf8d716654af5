/*
 * Fills the showdown's popups from the configs they are opened with, and reports the player's
 * choice through the callbacks in those configs. ProcessConfig runs the base class first and then
 * copies the config into observables, which Fields exposes to the layout. The lobby works
 * differently: its popup handles opening, closing and music, while a view model bound to the
 * controller's model keeps the screen current. Where a popup destroys itself and then calls back,
 * it takes the callback out of the config beforehand.
 */
#include "modes/showdown/popups.h"

#include "engine/template.h"
#include "framework/assets/api/asset_service.h"
#include "modes/api/arena_service.h"
#include "modes/shared/motion.h"
#include "modes/showdown/event_lobby.h"
#include "modes/showdown/players.h"
#include "modes/showdown/network.h"
#include "modes/showdown/register.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

// ---- The event's lobby ----

namespace {

// Model updates drive most of the fields. OnTick covers what can change without an update: the
// connection and the moment at which the video ad stops being offered.
class ShowdownEventLobbyVM final : public ViewModel<ShowdownEventLobbyModel, ShowdownEventLobbyController> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ShowdownEventLobbyVM, _stage, _controls); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _numberOfRounds, _totalPlayers, _eventEnd, _freeEntries, _ticketsAmount,
            _ticketsEntryCost, _gemsAmount, _gemsEntryCost, _entryMethodStatus, _language, _lobbyLogo,
            _jackpot, _playPressed, _watchVideoPressed, _howToPlayPressed, _rewardsPressed, _languagePressed,
            _gemsPressed, _isOffline);
        ViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        // The last round's rewards are the jackpot. They are added on binding and not in
        // OnModelUpdate, because AddRange appends and would repeat the prizes with each update. An
        // event without rounds leaves the list empty.
        if (auto& rounds = Model()->Event->Rounds; !rounds.empty()) {
            _jackpot.AddRange(ParseShowdownRewards(rounds.back()->Rewards));
        }
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& lobby = *Model();
        // A fee may be null, and then counts as a cost of 0.
        auto amount = [](const Ref<CommodityCost>& fee) { return fee ? fee->Amount : 0; };
        _numberOfRounds.Set(int(lobby.Event->Rounds.size()));
        _totalPlayers.Set(lobby.Event->TotalPlayers);
        _eventEnd.Set(lobby.Event->EndTime);
        _freeEntries.Set(lobby.FreeEntries);
        // With 3 tickets and a maximum of 10 this reads 3/10. A maximum of 0 stands for no
        // maximum, and only the amount is shown.
        _ticketsAmount.Set(lobby.TicketsMax ? Concat(lobby.TicketsAmount, '/', lobby.TicketsMax)
                                            : Format("{0:N0}", lobby.TicketsAmount));
        _ticketsEntryCost.Set(amount(lobby.Event->TicketsEntryFee));
        _gemsAmount.Set(Format("{0:N0}", lobby.PlayerGems));
        _gemsEntryCost.Set(amount(lobby.Event->GemsEntryFee));
        // This can bring back a video status that OnTick has already replaced. The next tick
        // applies the cut-off time again.
        _entryMethodStatus.Set(lobby.EntryMethodStatus);
        _language.Set(lobby.ShowdownSelectedLanguage);
        if (lobby.LobbyLogo.IsValid()) _lobbyLogo.Set(Make<AssetConfig>(lobby.LobbyLogo));
        // Updates come repeatedly, but the graphics must be created only once. The flag is set
        // before the load starts, so an update during loading doesn't start a second one.
        if (lobby.LobbyGraphics.IsValid() && !_hasGraphics) {
            _hasGraphics = true;
            _graphicsLoad = Service<IAssetService>()->CreateGameObjectAsync(
                lobby.LobbyGraphics, [](Node*) {}, _stage.Get(), AssetContextName());
        }
        // Later updates still see IsJoining, so _isLeaving keeps the animation and its sound from
        // starting again.
        if (lobby.IsJoining && !_isLeaving) {
            _isLeaving = true;
            AnimateExit();
        }
    }

    void OnTick() override {
        _isOffline.Set(!NetworkHealthHelper::IsInternetReachable());
        // Once the cut-off time has been reached, only the entry with gems remains on offer. Just
        // the displayed status changes, not the model.
        const bool isCut = _entryMethodStatus == EntryMethodStatus::VIDEO_AD_IS_AVAILABLE &&
            ShowdownNow() >= Model()->VideoAdCutTime;
        if (isCut) _entryMethodStatus.Set(EntryMethodStatus::ONLY_GEM_PURCHASE_AVAILABLE);
    }

    // The controls vanish four times as fast as the stage. At t = 0.25 their opacity has reached
    // 0, while the stage still has 0.75 and has grown to 1.25 times its size.
    void AnimateExit() {
        PlayNamedSound("showdown_go");
        Start(Animate(
            ShowdownEventLobbyController::SECONDS_TO_STAGE, EquationEnum::CubicEaseIn, [this](float t) {
                SetOpacity(*_controls, 1 - 4 * t);
                SetOpacity(*_stage, 1 - t);
                SetScale(*_stage, 1 + t);
            }));
    }

    template <class Method>
    Action<> UnlessBusy(Method method) {
        // The model and the controller are looked up when the button is pressed, because these
        // actions are created with the view model, before anything is bound. A press while the
        // model is busy is dropped, not queued. The action captures `this`, so it must not outlive
        // the view model.
        return [this, method] {
            if (!Model()->IsBusy) ((*Controller()).*method)();
        };
    }

    Weak<Node> _stage, _controls;
    Observable<int> _numberOfRounds, _totalPlayers, _freeEntries, _ticketsEntryCost, _gemsEntryCost;
    Observable<Text> _ticketsAmount, _gemsAmount;
    Observable<DateTime> _eventEnd;
    Observable<EntryMethodStatus> _entryMethodStatus;
    Observable<GameLocale> _language;
    Observable<bool> _isOffline;
    Observable<Ref<AssetConfig>> _lobbyLogo;
    ObservableList<Ref<HarbixRewardModel>> _jackpot{/*disableSorting=*/true, /*disableEquals=*/true};
    using Lobby = ShowdownEventLobbyController;
    Observable<Action<>> _playPressed{UnlessBusy(&Lobby::OnPlayPressed)};
    Observable<Action<>> _watchVideoPressed{UnlessBusy(&Lobby::OnShowVideoAdPressed)};
    Observable<Action<>> _howToPlayPressed{UnlessBusy(&Lobby::OnHowToPlayPressed)};
    Observable<Action<>> _rewardsPressed{UnlessBusy(&Lobby::OnRewardsPressed)};
    Observable<Action<>> _languagePressed{UnlessBusy(&Lobby::OnLanguageConfigPressed)};
    Observable<Action<>> _gemsPressed{UnlessBusy(&Lobby::OnGemsPressed)};
    bool _hasGraphics = false, _isLeaving = false;
    Connection _graphicsLoad;
};

}

void ShowdownEventLobbyPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& controller = ConfigAs<Config>().EventLobbyController;
    // The controller hears of the opening before its model is bound, so the first values shown
    // already include what this call changes. OnDestroyed makes the matching OnLobbyClosed call.
    controller->OnLobbyOpened();
    node->Get<ShowdownEventLobbyVM>()->Bind(PairOf(controller->Model, controller.Get()));
    // An event that names no music of its own gets the default track.
    Service<IMinigameMusic>()->PlayIntro(controller->Model->LobbyMusic.OrIfEmpty("rush_music"));
    ShowdownAnalytics::EnterLobby();
}

void ShowdownEventLobbyPopup::Cancel() {
    // IsJoining also starts the exit animation in the view model, so the popup can't be cancelled
    // while that runs.
    if (!ConfigAs<Config>().EventLobbyController->Model->IsJoining) PopupContent::Cancel();
}

void ShowdownEventLobbyPopup::OnDestroyed() {
    // Without a config there is no controller to notify and no intro was started, so only the base
    // class has work to do.
    if (popupConfig) {
        ConfigAs<Config>().EventLobbyController->OnLobbyClosed();
        Service<IMinigameMusic>()->PlayOutro();
    }
    PopupContent::OnDestroyed();
}

// ---- After a round ----

void ShowdownBuybackPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _currentGems, _gemsCost, _missingPoints, _remainingTimeToBuy);
    PopupContent::Fields(binder);
}

void ShowdownBuybackPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    _currentGems.Set(config.CurrentCommodityAmount);
    _gemsCost.Set(config.Cost);
    _missingPoints.Set(config.MissingPoints);
    // Sets the remaining time at once, so that the popup doesn't show 0 until its first tick.
    OnTick();
    PlayNamedSound("showdown_out");
}

void ShowdownBuybackPopup::OnTick() {
    // A tick can come before the config is there. With 2.1 seconds left this shows 3, because
    // SecondsUntil rounds up. It only updates the display: reaching 0 neither closes the popup nor
    // decides the offer.
    if (popupConfig) _remainingTimeToBuy.Set(SecondsUntil(ConfigAs<Config>().OfferEnd));
}

void ShowdownDisconnectionPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _message, _mayReturn);
    PopupContent::Fields(binder);
}

void ShowdownDisconnectionPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    // A player who was kicked can only accept, so the accept button is shown and returning is
    // ruled out. Without a connection it is the other way round.
    const bool isKicked = ConfigAs<Config>().Type == ConnectionIssueType::ConnectionLost;
    _message.Set(isKicked ? "SHOWDOWN_KICKED_TEXT"_text : "SHOWDOWN_OFFLINE_TEXT"_text);
    isAcceptButtonVisible = isKicked;
    _mayReturn.Set(!isKicked);
}

void ShowdownDisconnectionPopup::Accept() {
    PopupContent::Accept();
    // KickedFromTournament passes no callback, so it has to be tested before the call.
    if (auto onClose = ConfigAs<Config>().OnClose) onClose();
}

void ShowdownPlayerEliminatedPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _round);
    PopupContent::Fields(binder);
}

void ShowdownPlayerEliminatedPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    _round.Set(ConfigAs<Config>().Round);
}

// ---- After the last round ----

void ShowdownJackpotFinalSequencePopup::Describe(PartFields& f) {
    PopupContent::Describe(f);
    PART_FIELDS(f, ShowdownJackpotFinalSequencePopup, _topPlayersVM);
}

void ShowdownJackpotFinalSequencePopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _playerWinner, _winnerName, _winnerIsSelf, _isLoaded);
    PopupContent::Fields(binder);
}

void ShowdownJackpotFinalSequencePopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    // If the popup was enabled before it had a config, OnEnabled did nothing then, so it is called
    // again here. A second call does no harm, because it stops the running announcement before
    // starting a new one.
    OnEnabled();
}

// If another popup has covered this one during the announcement, the announcement starts again.
void ShowdownJackpotFinalSequencePopup::OnEnabled() {
    StopAll();
    // Once the winner is shown, _isLoaded stays true and the announcement isn't repeated. A popup
    // that isn't active waits for its next OnEnabled.
    if (popupConfig && !_isLoaded && IsActiveAndEnabled()) Start(AnnounceWinner());
}

Routine ShowdownJackpotFinalSequencePopup::AnnounceWinner() {
    static constexpr double SuspenseSeconds = 1.5;
    // The routine holds its own reference, so the model stays alive across the waits below.
    const auto topPlayers = ConfigAs<Config>().TopPlayers;
    // This is a minimum, not an addition to the loading time. If the players arrive after 0.5
    // seconds, the winner appears after 1.5, and if they arrive after 4, after 4.
    co_await Seconds(SuspenseSeconds);
    co_await Until([topPlayers] { return topPlayers->IsLoaded; });
    const auto winner = topPlayers->Winner();
    // With no winner there is nothing to accept, so the popup closes by itself and the callback
    // still runs.
    if (!winner) co_return CloseAndContinue();
    _playerWinner.Set(winner);
    _winnerIsSelf.Set(winner->IsSelf());
    _winnerName.Set(winner->IsSelf() ? ShowdownText("SHOWDOWN_YOU_WIN")
                                     : ShowdownText("SHOWDOWN_WINNER", winner->DisplayName()));
    // From here on Accept works and OnEnabled no longer restarts the routine. There is no wait
    // after the winner has been read, so StopAll can't leave the announcement half done.
    _isLoaded.Set(true);
    _topPlayersVM->Bind(topPlayers);
    PlayNamedSound(winner->IsSelf() ? "match_won" : "match_over");
}

void ShowdownJackpotFinalSequencePopup::Accept() {
    // Accepting and cancelling are ignored until the winner is shown. The second condition stops a
    // repeated press from running the callback twice.
    if (_isLoaded && !_beingDestroyed) CloseAndContinue();
}

void ShowdownJackpotFinalSequencePopup::CloseAndContinue() {
    // Copied first, so that the config isn't needed once the popup is destroyed. The callback
    // comes last and can therefore open the next screen.
    const auto callback = ConfigAs<Config>().Callback;
    DestroyPopup();
    callback();
}

// ---- Rewards ----

void ShowdownRewardsPlayerEliminatedPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(
        binder, _basicRewards, _bonusRewards, _message, _isJackpot, _hasBonusEnabled, _clickGetBonus);
    PopupContent::Fields(binder);
}

void ShowdownRewardsPlayerEliminatedPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    if (config.IsJackpotWinner) titleLocalizationKey = "SHOWDOWN_JACKPOT";
    _isJackpot.Set(config.IsJackpotWinner);
    // The first matching case wins: a jackpot winner, then a finalist, then a player with at least
    // one completed round. With RoundNumber = 2 and neither flag set, the round message is
    // formatted with 2. With 0 the message for no prize remains.
    const char* message = "SHOWDOWN_PRIZE_NONE";
    if (config.IsJackpotWinner) {
        message = "SHOWDOWN_PRIZE_WINNER";
    } else if (config.IsJackpotRewards) {
        message = "SHOWDOWN_PRIZE_FINALIST";
    } else if (config.RoundNumber > 0) {
        message = "SHOWDOWN_PRIZE_ROUND";
    }
    _message.Set(ShowdownText(message, config.RoundNumber));
    _basicRewards.AddRange(config.BasicRewards);
    _bonusRewards.AddRange(config.BonusRewards);
    _hasBonusEnabled.Set(!config.BonusRewards.empty());
    PlayNamedSound("coin_bag_ring_gemstone_item_12");
}

void ShowdownRewardsPlayerEliminatedPopup::OnVideoEnded(bool watched) {
    // A video that was broken off changes nothing, and the bonus stays on offer.
    if (!watched) return;
    // Merges into a copy of the list, so the config keeps the basic rewards as they were. Only the
    // display is updated here; claiming goes through OnGetRewards.
    auto allRewards = ConfigAs<Config>().BasicRewards;
    for (auto& bonus : ConfigAs<Config>().BonusRewards) {
        auto existing =
            std::ranges::find_if(allRewards, [&](auto& reward) { return reward->Equals(*bonus); });
        if (existing == allRewards.end()) {
            allRewards.push_back(bonus);
        } else {
            *existing = Make<HarbixRewardModel>(bonus->CommodityKey, (*existing)->Quantity + bonus->Quantity);
        }
    }
    _basicRewards.Clear();
    _basicRewards.AddRange(allRewards);
    // Withdraws the offer, so the bonus isn't merged a second time.
    _hasBonusEnabled.Set(false);
    PlayNamedSound("coin_bag_ring_gemstone_item_12");
}

void ShowdownRewardsPlayerEliminatedPopup::Accept() {
    // Taking the callback out of the config makes the claim happen at most once. A second press,
    // or a cancel after an accept, finds null and returns.
    const auto claim = std::exchange(ConfigAs<Config>().OnGetRewards, nullptr);
    if (!claim) return;
    DestroyPopup();
    claim();
}

void ShowdownRewardsPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _rewards);
    PopupContent::Fields(binder);
}

void ShowdownRewardsPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    _rewards.AddRange(ConfigAs<Config>().Rewards);
}

namespace {

// One entry in the list of ShowdownRewardsPopup, with the rewards of a single round.
class ShowdownRewardsItemVM final : public ViewModel<ShowdownRewardsItemModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _round, _isLastOne, _rewards);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _round.Set(ShowdownText(Model()->IsLastOne ? "SHOWDOWN_JACKPOT" : "SHOWDOWN_ROUND", Model()->Round));
        _isLastOne.Set(Model()->IsLastOne);
        // An entry can be bound again to another round, whose rewards would otherwise be added to
        // the former ones.
        _rewards.Clear();
        _rewards.AddRange(Model()->Rewards);
    }

    Observable<Text> _round;
    Observable<bool> _isLastOne;
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true, /*disableEquals=*/true};
};

}

void RegisterShowdownPopups() {
    // The two view models are in unnamed namespaces, so they can't be registered from another
    // source file.
    REGISTER_PARTS(ShowdownEventLobbyPopup, ShowdownEventLobbyVM, ShowdownBuybackPopup,
        ShowdownDisconnectionPopup, ShowdownPlayerEliminatedPopup, ShowdownJackpotFinalSequencePopup,
        ShowdownRewardsPlayerEliminatedPopup, ShowdownRewardsPopup, ShowdownRewardsItemVM);
}

}
