// The views of the leagues: the card in the lobby, the table, the list of all tiers, and the popups at the
// end of a week.
#include "app/popups/info_popups.h"
#include "base/culture.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/auto_scroll.h"
#include "framework/binders/gradient_image.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/leagues.h"
#include "modes/api/streamline_service.h"
#include "modes/leagues/leagues_service.h"
#include "modes/leagues/register.h"
#include "social/api/inbox_service.h"

namespace Lexaro {
namespace {

using Row = LeagueLeaderboardRowModel;

// A view model that can also take its model from an observable of another view model.
template <class M>
class ObservingVM : public ViewModel<M> {
public:
    // Exposes the observer as a field of the part, so that the source of the model can be set from
    // outside the class.
    static void Describe(PartFields& f) { PART_FIELDS(f, ObservingVM, _observer); }

protected:
    // Each model that the observed value delivers goes through Bind, the same way as a model that
    // is bound directly, so subclasses only need OnModelUpdate.
    void OnStarted() override {
        _observer.BindModel([this](const Ref<Object>& model) { this->Bind(model); });
    }

private:
    ObserverOf<ObservableValue> _observer;
};

// ---- A tier ----

class LeagueTierVM final : public ObservingVM<LeaguesTierModel> {
    enum class TierState : int32_t { PASSED, CURRENT, LOCKED };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _tierName, _gemAsset, _gradient, _xp, _vanityFrame, _hasFrame, _hasCard, _wearer, _state);
        ViewModel::Fields(binder);
    }
    // All values are taken anew from the tier. The state depends on the player's own tier as well,
    // but is worked out only here, when the model updates.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& tier = *Model();
        _tierName.Set(tier.LocalizedName());
        _gemAsset.Set(Make<AssetConfig>(tier.Theme.GemImageAsset));
        auto gradient = Make<GradientAsset>();
        // Four colour stops, the top colour twice and then the bottom colour twice.
        gradient->colors = {tier.Theme.TopGradientColor, tier.Theme.TopGradientColor,
            tier.Theme.BottomGradientColor, tier.Theme.BottomGradientColor};
        _gradient.Set(gradient);
        _xp.Set(tier.GetBonusXpPercent());
        _vanityFrame.Set(tier.VanityFrameAsset());
        // Reads back the value set one line earlier, so the flag and the frame can't disagree.
        _hasFrame.Set(_vanityFrame.Value() != nullptr);
        _hasCard.Set(!tier.Dto->LeagueCardChest.Empty());
        _wearer.Set(Service<ILexaroProfileService>()->Self());
        _state.Set(StateOf(tier.TierId));
    }

    // With the player in tier 3, tier 2 is PASSED, tier 3 is CURRENT and tier 4 is LOCKED. This
    // relies on higher ids meaning higher tiers.
    static TierState StateOf(int tierId) {
        const int ownTierId = Service<ILeaguesService>()->CurrentLeague()->Status.TierId();
        if (tierId == ownTierId) return TierState::CURRENT;
        return tierId < ownTierId ? TierState::PASSED : TierState::LOCKED;
    }

    Observable<Text> _tierName;
    Observable<Ref<AssetConfig>> _gemAsset, _vanityFrame;
    Observable<Ref<GradientAsset>> _gradient;
    Observable<int> _xp;
    Observable<bool> _hasFrame, _hasCard;
    Observable<Ref<LexaroPlayerModel>> _wearer;  // the player, whose picture is shown in the frame
    Observable<TierState> _state;
};

void OpenLeagueInfo() {
    Service<IPopupsService>()->OpenPopup(
        Make<InfoPopupContent::Config>("InfoLeaguesPopupContent", LEAGUE_VIEWS));
}

class LeagueTiersPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _tiers, _onInfoTouch);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // The service keeps the tiers in ascending order, so going through them in reverse puts
        // the highest tier on top. The list must not sort them again, hence disableSorting.
        for (auto& tier : Service<LeaguesService>()->AvailableTiers | std::views::reverse) _tiers.Add(tier);
    }

    ObservableList<Ref<LeaguesTierModel>> _tiers{/*disableSorting=*/true};
    Observable<Action<>> _onInfoTouch{OpenLeagueInfo};
};

// ---- The player's league ----

// The key of the text that tells how the player stands in the league.
Text StandingKeyOf(const LeagueModel& league) {
    const LeagueZone zone = league.GetCurrentZone();
    // A ranked player gets a key for the zone, such as "LEAGUE_STANDING:SAFETY". Every zone
    // therefore needs a text under its enum name.
    if (league.Status.LeaderboardPosition()) return "LEAGUE_STANDING:" + EnumName(zone);
    // Without a position only demotion has a text of its own; the other zones share one.
    return zone == LeagueZone::DEMOTION ? "LEAGUE_UNRANKED_DOWN" : "LEAGUE_UNRANKED";
}

// Shows the player's league on the lobby's cards and in the popup with the table.
class LeagueVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isShown, _leagueState, _unlockLevel, _league, _tier, _rank, _trophies,
            _standing, _endDate, _onTimeOut, _onOpen, _onLeagueTiersTouch, _onInfoTouch);
    }
    void OnEnabled() override {
        // Subscribes first and then updates once by hand, because the event may have been raised
        // while this view was disabled.
        _statusConnection =
            DomainEvents::RegisterDomainEventHandler<LeagueStatusUpdatedEvent>([this](auto&) { Update(); });
        Update();
    }
    void OnDisabled() override { _statusConnection.End(); }

    void Update() {
        const auto league = _service->CurrentLeague();
        const auto position = league->Status.LeaderboardPosition();
        // Set before the early return below, so that the view is hidden as long as the tier isn't
        // known. Streamline mode hides it too.
        _isShown.Set(league->Tier && !Service<IStreamlineGameModeService>()->IsGameStreamlineMode());
        if (!league->Tier) return;
        _leagueState.Set(_service->State());
        _unlockLevel.Set(Service<ILevelUpService>()->GetLevelToUnlock(FeatureLocks::LEAGUES));
        _league.Set(league);
        _tier.Set(league->Tier);
        _rank.Set(position ? Concat(*position) : "?");
        _trophies.Set(league->Status.Trophies());
        _standing.Set({StandingKeyOf(*league)});
        // Once the week has ended the previous end date stays, so the countdown isn't given a new
        // value while the rollover is under way.
        if (!league->Status.IsLeagueEnded()) _endDate.Set(league->Status.EndDate());
    }
    // Runs when the countdown on the view ends. What follows depends on where this view sits:
    // inside a popup it closes that popup, on a lobby card it starts the rollover directly.
    void OnTimeOut() {
        // Refreshed by hand, since the mere passing of the end date raises no
        // LeagueStatusUpdatedEvent.
        _leagueState.Set(_service->State());
        if (auto* popup = node->GetInParents<PopupContent>()) {
            // Doesn't start the rollover here. When the last popup has closed, the service hears
            // PopupServiceChangedEvent and tries the rollover itself.
            popup->Cancel();
        } else if (_service->CurrentLeague()->Status.IsLeagueEnded()) {
            _service->StartLeagueRollover();
        }
    }

    Observable<bool> _isShown;
    Observable<LeagueState> _leagueState;
    Observable<int> _unlockLevel, _trophies;
    Observable<Ref<LeagueModel>> _league;
    Observable<Ref<LeaguesTierModel>> _tier;
    Observable<Text> _rank;
    Observable<LocalizableString> _standing;
    Observable<std::optional<DateTime>> _endDate;
    Observable<Action<>> _onTimeOut{{this, &LeagueVM::OnTimeOut}},
        _onOpen{[this] { _service->OpenLeague(); }};
    Observable<Action<>> _onInfoTouch{OpenLeagueInfo};
    Observable<Action<>> _onLeagueTiersTouch{[] {
        Service<IPopupsService>()->OpenPopup(Make<PopupConfig>("LeagueTiersPopupContent", LEAGUE_VIEWS));
    }};
    Service<LeaguesService> _service;
    Connection _statusConnection;
};

// ---- The table ----

class LeagueLeaderboardRowVM final : public ViewModel<Row> {
public:
    // FIRST, SECOND and THIRD must keep the values 0, 1 and 2, because PositionOf casts a row's
    // index to this type.
    enum class PositionType : int32_t { FIRST, SECOND, THIRD, PROMOTION, SAFE, DEMOTION, EMPTY_SLOT };

private:
    static constexpr size_t RewardsShown = 3;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _type, _zone, _position, _positionType, _player, _hasPlayer, _playerName,
            _trophiesCount, _rewards, _isSticky, _isLeagueEnded);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const Row& row = *Model();
        const auto& [player, score] = row.Entry;
        node->name = NodeName(row.Type);
        _type.Set(row.Type);
        _zone.Set(row.Zone);
        // Index counts from 0, so index 4 shows "5". A player who hasn't scored gets "?" instead,
        // while a seat without a player still shows its number.
        _position.Set(player && score == 0 ? "?" : Concat(row.Index + 1));
        _positionType.Set(PositionOf(row));
        _player.Set(player);
        _hasPlayer.Set(player != nullptr);
        _playerName.Set(player ? player->DisplayName() : "LEAGUE_EMPTY_SEAT"_text.Localize());
        _trophiesCount.Set(score);
        _isSticky.Set(row.Type == Row::RowType::YOU);
        // Read from the service and not from the row, so it is only as fresh as the last update of
        // this row's model.
        _isLeagueEnded.Set(Service<LeaguesService>()->State() == LeagueState::OVER);
        _rewards.Clear();
        // Takes at most three rewards; a row with fewer shows what it has.
        for (auto& reward : row.Rewards | std::views::take(RewardsShown)) _rewards.Add(reward);
    }
    static const char* NodeName(Row::RowType type) {
        if (type == Row::RowType::YOU) return "You";
        return type == Row::RowType::MARK ? "Mark" : "Rival";
    }
    // The tests run from strongest to weakest: no score, then a place among the first three, then
    // the zone. Index 1 with 40 trophies is SECOND whatever its zone, and index 1 with 0 trophies
    // is EMPTY_SLOT.
    static PositionType PositionOf(const Row& row) {
        if (row.Entry.Score == 0) return PositionType::EMPTY_SLOT;
        // The types of the first three places are their indexes.
        if (row.Index <= int(PositionType::THIRD)) return PositionType(row.Index);
        if (row.Zone == LeagueZone::SAFETY) return PositionType::SAFE;
        // Safety has been handled above, so a zone other than demotion counts as promotion here.
        return row.Zone == LeagueZone::DEMOTION ? PositionType::DEMOTION : PositionType::PROMOTION;
    }

    Observable<Row::RowType> _type;
    Observable<LeagueZone> _zone;
    Observable<PositionType> _positionType;
    Observable<Text> _position, _playerName;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<bool> _hasPlayer, _isSticky, _isLeagueEnded;
    Observable<int> _trophiesCount;
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true};
};
ENUM_NAMES(LeagueLeaderboardRowVM::PositionType, FIRST, SECOND, THIRD, PROMOTION, SAFE, DEMOTION, EMPTY_SLOT)

// The table. Its node must also have the ScrollRect.
class LeagueLeaderboardView final : public ObservingVM<LeagueModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rows);
        ViewModel::Fields(binder);
    }
    // Runs each time the service raises a change on the league, which is often without any effect
    // on the table. The rows are therefore built first and compared with those shown before
    // anything is replaced.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        if (!Model()->Tier) return;
        const auto rows = Model()->Rows(Service<ILexaroProfileService>()->Self());
        // Type, index and score decide whether a row is the same. If all rows match and their
        // number is equal, the list is left alone, which also leaves the player's scroll position
        // as it is.
        auto isSameRow = [](auto& a, const auto& b) {
            return a->Type == b->Type && a->Index == b->Index && a->Entry.Score == b->Entry.Score;
        };
        if (std::ranges::equal(rows, _rows, isSameRow)) return;
        _rows.Clear();
        _rows.AddRange(rows);
        // A scroll that is still waiting or running aims at a row of the old list, so it has to
        // stop before a new one starts.
        _scrollRoutine.Stop();
        // Scrolls only if the view is active and the player has a position. An unranked player
        // stays where the table opens.
        if (IsActiveAndEnabled() && Model()->Status.LeaderboardPosition()) {
            _scrollRoutine = Start(ScrollToPlayer());
        }
    }
    // Waits a moment before it looks for the player's row and its view. It gives up quietly if the
    // row is missing or has no view.
    Routine ScrollToPlayer() {
        co_await Seconds(0.35f);
        auto ownRow = std::ranges::find(_rows, Row::RowType::YOU, [](const auto& row) { return row->Type; });
        auto* view = ownRow == _rows.end() ? nullptr : _rows.GetView<ViewModel<>>(*ownRow);
        if (!view) co_return;
        // Replaces the handle of this routine with that of the scroll itself, so that the next
        // change of the table stops the movement and not just the wait.
        _scrollRoutine = Start(AutoScrollHelper{
            node->Get<ScrollRect>(), view->Rect(), AutoScrollAnchorPoint::MIDDLE, EquationEnum::CubicEaseOut}
                .AutoScroll(0.6f));
    }

    ObservableList<Ref<Row>> _rows{/*disableSorting=*/true};
    RoutineHandle _scrollRoutine;
};

// ---- The end of a week ----

class LeagueOverPopup final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _trophyCount);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // N0 groups the digits and drops decimals: 1234 becomes "1,234" in an English culture.
        _trophyCount.Set(Format("{0:N0}", ConfigAs<LeagueOverConfig>().Trophies));
    }
    void OnDestroyed() override {
        // Called on destruction and not on a tap, so the rollover goes on however the popup was
        // closed. The test covers a popup that is destroyed before it has got its config.
        if (popupConfig) ConfigAs<LeagueOverConfig>().Callback();
        PopupContent::OnDestroyed();
    }

    Observable<Text> _trophyCount;
};

// Shows how the week has ended, one Step after the other. A player without trophies only sees the first and
// the last step.
class EndLeaguePopupContent final : public PopupContent {
public:
    // The longest path runs through the steps in this order. Without a prize it skips both reward
    // steps, and without a change of tier it skips CHANGE_GEM. No method here sets LEAGUE_OVER,
    // the zero value.
    enum class Step : int32_t { LEAGUE_OVER, LEADERBOARD, REWARDS, REWARDS_SHOWN, CHANGE_GEM, SUMMARY };

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _step, _league, _rank, _tier, _outcome, _isPromoted, _onButtonTap);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        const auto endedLeague = _service->CurrentLeague();
        // This is the service's live league, which the end of the rollover changes. The tier and
        // the rank are copied out now, so that the old tier is still at hand for the comparison in
        // ShowSummary.
        _league.Set(endedLeague);
        _tier.Set(endedLeague->Tier);
        _rank.Set(endedLeague->Status.LeaderboardPosition().value_or(0));
        // A missing position became 0 above, so such a player goes straight from the first step to
        // the summary after 1.6 seconds.
        _stepRoutines.Start(ShowStepAfter(1.6f, _rank > 0 ? Step::LEADERBOARD : Step::SUMMARY));
    }
    // Shows the currencies in the header: coins that the player wins fly there, without a popup of their own.
    void OnEnabled() override { Service<IRewardService>()->UpdateHeaderState(true); }
    void OnDisabled() override {
        Service<IRewardService>()->UpdateHeaderState(false);
        // The prizes cover this popup. When they close, the table must not appear again.
        if (_step == Step::REWARDS) _step.Set(Step::REWARDS_SHOWN);
    }
    Routine ShowStepAfter(float seconds, Step nextStep) {
        co_await Seconds(seconds);
        // The summary needs more than a new step: ShowSummary also works out the outcome and ends
        // the rollover.
        if (nextStep == Step::SUMMARY) {
            ShowSummary();
        } else {
            _step.Set(nextStep);
        }
    }
    // A tap has an effect in two steps only. On the table it claims the prize, and on the summary
    // it closes the popup.
    void OnButtonTap() {
        if (_step == Step::SUMMARY) {
            LeagueRolloverFinishedEvent::Raise();
            Accept();
            return;
        }
        // Claiming moves the step on to REWARDS at once, so a second tap ends here and the prize
        // isn't claimed twice.
        if (_step != Step::LEADERBOARD) return;
        const Text prizeId = ConfigAs<EndLeagueConfig>().RewardInboxId;
        // Without an id there is nothing to claim, so the popup goes on to the gem.
        if (prizeId.Empty()) return ChangeGem();
        _step.Set(Step::REWARDS);
        // Must be set before the claim, which can open the prize box.
        Service<IPrizeBoxService>()->SetLeagueBanner(true);
        // The popup may be gone when the claim is answered, hence the weak reference. The banner
        // is reset before that reference is tested, so it doesn't stay on for later boxes.
        Service<IInboxService>()->Claim(prizeId, [self = Weak(this)] {
            Service<IPrizeBoxService>()->SetLeagueBanner(false);  // still set if there was no box to open
            if (self) self->ChangeGem();
        });
    }
    void ChangeGem() {
        // If the tier stays the same there is no gem to change, so the 0.9 seconds of that step
        // are skipped as well.
        if (NextTier() == _tier.Value()) return ShowSummary();
        _step.Set(Step::CHANGE_GEM);
        _stepRoutines.Start(ShowStepAfter(0.9f, Step::SUMMARY));
    }
    void ShowSummary() {
        // Going from tier 2 to tier 3 gives 1, a promotion; from 3 to 2 gives -1. It has to be
        // worked out before _tier is overwritten below, or the difference would always be 0.
        const int tierChange = NextTier()->TierId - _tier.Value()->TierId;
        if (tierChange > 0) {
            _outcome.Set("LEAGUE_PROMOTED"_text);
        } else if (tierChange < 0) {
            _outcome.Set("LEAGUE_RELEGATED"_text);
        } else {
            _outcome.Set("LEAGUE_STAYED"_text);
        }
        _isPromoted.Set(tierChange > 0);
        _tier.Set(NextTier());
        // Lets go of the league before EndLeagueRollover empties its players and raises its
        // change. Otherwise the views bound to it here would follow it into the new week.
        _league.Set(nullptr);
        _step.Set(Step::SUMMARY);
        // Called when the summary appears and not when it is closed, so the new week is in place
        // even if the player never taps the button.
        _service->EndLeagueRollover();
    }
    // The config's tier is null if the service found no tier for the new id. The old tier then
    // stands in, and the summary says that the player stayed.
    Ref<LeaguesTierModel> NextTier() const {
        return ConfigAs<EndLeagueConfig>().NextTier ? ConfigAs<EndLeagueConfig>().NextTier : _tier.Value();
    }

    Observable<Step> _step;
    Observable<Ref<LeagueModel>> _league;
    Observable<Ref<LeaguesTierModel>> _tier;
    Observable<int> _rank;
    Observable<LocalizableString> _outcome;
    Observable<bool> _isPromoted;
    Observable<Action<>> _onButtonTap{{this, &EndLeaguePopupContent::OnButtonTap}};
    Routines _stepRoutines;  // continue while another popup covers this one
    Service<LeaguesService> _service;
};
ENUM_NAMES(EndLeaguePopupContent::Step, LEAGUE_OVER, LEADERBOARD, REWARDS, REWARDS_SHOWN, CHANGE_GEM, SUMMARY)

}

// The repository type is registered under the name by which LeaguesService::LoadTiers requests the
// asset.
void RegisterLeagues() {
    Assets::RegisterData<LeagueTiersRepositoryR15>("LeagueTiersRepositoryR15");
    REGISTER_PARTS(EndLeaguePopupContent, LeagueLeaderboardRowVM, LeagueLeaderboardView, LeagueOverPopup,
        LeagueTierVM, LeagueTiersPopupContent, LeagueVM);
}

}
