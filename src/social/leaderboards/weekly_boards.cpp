/*
 * Loads weekly rankings, keeps them in the disk cache, and turns them into rows with places and
 * movements. Refresh decides which weeks to fetch, and StoreAnswer writes a complete answer to the
 * cache before it tells anybody. The view models don't get the answer itself but read the cache
 * again, which holds the current week, the previous week and, as "last", the current ranking
 * before its latest renewal. WeeklyBoardsVM builds rows from these, and WeeklyBoardRowVM shows one
 * of them. SendRequest must be set before the first Refresh.
 */
#include "social/leaderboards/weekly_boards.h"

#include "base/culture.h"
#include "base/enum_names.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/time_texts.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/delayed_callback.h"
#include "metagame/api/player_model.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/deep_link_route.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/game.h"
#include "sdk/analytics/api/framework_events.h"
#include "social/api/records/players.h"

namespace Lexaro {

// ---- Loading ----

static CacheKey KeyOf(const WeeklyBoardsModel& model, std::string_view period) {
    // The period is "current", "previous" or "last", so each model has three entries in the cache.
    return {Concat(model.CacheName, '-', period, "-cache"), 1};
}

WeeklyBoards WeeklyBoardsModel::CachedBoards(std::string_view period) const {
    return Service<DiskBasedCache>()->Get<WeeklyBoards>(KeyOf(*this, period));
}

// Sends no request, one or two, depending on what the cache holds. The server's time is used, so a
// wrong clock on the device doesn't move the end of the week.
void WeeklyBoardsModel::Refresh() {
    const DateTime now = Clock::Instance()->ServerTime();
    const WeeklyBoards current = CachedBoards("current");
    const WeeklyBoards previous = CachedBoards("previous");
    // True also if nothing is cached. The conditions below test it first, and so never read a
    // missing current ranking.
    const bool isOver = !current || now >= current->End;
    if (isOver || !IsFresh(current->LastRefresh, TimeSpan::FromSeconds(StaleSeconds), now)) Fetch("current");
    // The previous rankings must be those of the week right before the current one.
    constexpr double maxGapSeconds = 2;
    // If the current week is over, the cached previous week is one too old as well. Otherwise the
    // gap decides: an end at 23:59:59 and a start at 00:00:00 are 1 second apart and fit, while a
    // skipped week leaves a gap of 604,800 seconds.
    const bool isOutdated =
        isOver || !previous || (current->Start - previous->End).TotalSeconds() > maxGapSeconds;
    if (isOutdated) Fetch("previous");
}

// The end of the previous week whose rankings the player has opened.
static Text SeenWeekKey(const WeeklyBoardsModel& model) {
    return PlayerKey(model.CacheName + "-seen");
}

bool WeeklyBoardsModel::IsPreviousNew() const {
    const WeeklyBoards previous = CachedBoards("previous");
    // The items are sorted by score, so the first has the most points. If it has 0, nobody has
    // played and there is nothing new to show.
    const bool hasPoints =
        previous && !previous->Main->Items.empty() && previous->Main->Items.front()->Score > 0;
    if (!hasPoints) return false;
    // In another time zone, the same week ends some hours earlier or later.
    const TimeSpan sinceSeenWeek = previous->End - PlayerPrefsProxy::GetDateTime(SeenWeekKey(*this), {});
    // Duration() drops the sign. An end that moved by 5 hours is still the seen week, but the next
    // week is 7 days away and counts as new. If no week has been seen, the default date is far
    // enough away, too.
    return sinceSeenWeek.Duration() > TimeSpan::FromDays(1);
}

void WeeklyBoardsModel::MarkPreviousSeen() {
    // The check also makes sure that a previous ranking is cached before its end is read.
    if (IsPreviousNew()) PlayerPrefsProxy::PutDateTime(SeenWeekKey(*this), CachedBoards("previous")->End);
}

void WeeklyBoardsModel::Fetch(const Text& period) {
    // One request per period at a time: if the period is already in the set, a timer or a click
    // adds no second one. It is inserted before the request is sent, because StoreAnswer removes
    // it.
    if (!_pendingPeriods.insert(period).second) return;
    // A new attempt clears the old failure, so the view can show that it is waiting again.
    if (period == "current") _hasFailed = false;
    // The model is held weakly, since it may be gone when the answer arrives.
    SendRequest(period, [self = Weak(this), period](const WeeklyBoards& boards, const Ref<Error>& error) {
        if (self) self->StoreAnswer(period, boards, error);
    });
}

void WeeklyBoardsModel::StoreAnswer(const Text& period, const WeeklyBoards& boards, const Ref<Error>& error) {
    _pendingPeriods.erase(period);
    const bool isCurrent = period == "current";
    // An answer without both rankings is treated like a failure, because the code that reads the
    // cache uses Main and LiveOps without checking them.
    if (boards && boards->Main && boards->LiveOps) {
        if (isCurrent) {
            // Must happen before the new ranking overwrites the current one. The rows compare the
            // two to show who has moved. On the very first answer there is nothing to keep, and
            // "last" stays empty.
            Service<DiskBasedCache>()->Set(KeyOf(*this, "last"), CachedBoards(period));
            _hasFailed = false;
        }
        Service<DiskBasedCache>()->Set(KeyOf(*this, period), boards);
        // Raised only for the current week, and after the cache is written, so that listeners can
        // read the new ranking from it.
        if (isCurrent) OnRenewed.Raise();
    } else if (isCurrent && !CachedBoards(period)) {
        // A failure matters only if there is nothing to show. With an older ranking in the cache,
        // that one stays visible.
        _hasFailed = true;
        // The handler replaces the change notification below; without a handler, the views learn
        // of the failure through RaiseChange.
        if (OnUnavailable) return OnUnavailable(error);
    }
    RaiseChange();
}

namespace {

// How a player's place has changed since the last time.
enum class LeaderboardRelativeMovement : int32_t {
    NO_CHANGES = 0,
    ONE_UP = 1,
    ONE_DOWN = 2,
    MORE_THAN_ONE_UP = 3,
    MORE_THAN_ONE_DOWN = 4,
    NEWLY_ADDED = 5,
};
ENUM_NAMES(LeaderboardRelativeMovement, NO_CHANGES, ONE_UP, ONE_DOWN, MORE_THAN_ONE_UP, MORE_THAN_ONE_DOWN,
    NEWLY_ADDED)

LeaderboardRelativeMovement MovementOf(int placesGained) {
    using enum LeaderboardRelativeMovement;
    // Positive numbers mean up, because a better place is a smaller number. From place 5 to 3 is a
    // gain of 2 and gives MORE_THAN_ONE_UP; from 3 to 4 is -1 and gives ONE_DOWN.
    if (placesGained == 0) return NO_CHANGES;
    if (placesGained > 0) return placesGained == 1 ? ONE_UP : MORE_THAN_ONE_UP;
    return placesGained == -1 ? ONE_DOWN : MORE_THAN_ONE_DOWN;
}

// One line of the ranking, made anew each time the rows are shown. Movement starts as NO_CHANGES,
// which stays if there is nothing to compare with.
struct WeeklyBoardRow : Object {
    Ref<LexaroPlayerModel> Player;
    int Place = 0;
    int64_t Score = 0;
    LeaderboardRelativeMovement Movement{};
    bool IsOfCircle = false;
};

// Why a player is in the ranking. The view shows an icon for it beside the name.
enum class PlayerFeedSource : int32_t {
    NONE = -1,
    SELF = 0,
    FAVORITE = 1,
    ADDRESS_BOOK = 2,
    CURRENT_OPPONENT = 3
};
ENUM_NAMES(PlayerFeedSource, NONE, SELF, FAVORITE, ADDRESS_BOOK, CURRENT_OPPONENT)

PlayerFeedSource SourceOf(const LexaroPlayerModel& player, bool isOfCircle) {
    using enum PlayerFeedSource;
    // The first match wins, so the order matters: a favorite who is also in the address book is
    // shown as a favorite. In the circle's ranking, everybody left over counts as a current
    // opponent.
    if (player.IsSelf()) return SELF;
    if (player.IsFavorite()) return FAVORITE;
    if (player.IsAddressBookFriend()) return ADDRESS_BOOK;
    return isOfCircle ? CURRENT_OPPONENT : NONE;
}

class WeeklyBoardRowVM final : public ViewModel<WeeklyBoardRow> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _player, _name, _place, _medal, _score, _movement, _source, _isSelf, _onShowProfile);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& row = *Model();
        _player.Set(row.Player);
        // The player can share the page, so it doesn't show names from the address book.
        _name.Set(
            row.Player->IsSelf() ? LexaroPlayerModel::DisplayNameYou() : row.Player->DisplayProfileName());
        _place.Set(row.Place);
        // At the beginning of a week, everybody is first with 0 points.
        _medal.Set(row.Score > 0 ? row.Place : 0);
        // Writes the score without decimals and with group separators, so 12345 becomes "12,345"
        // in English.
        _score.Set(Format("{0:N0}", row.Score));
        _movement.Set(row.Movement);
        _source.Set(SourceOf(*row.Player, row.IsOfCircle));
        _isSelf.Set(row.Player->IsSelf());
    }

    // Reports the click, and does so only for the circle's ranking.
    void OnShowProfile() {
        if (Model()->IsOfCircle) {
            ReportWeeklyBoards("CLICK", "to_user_profile", "user_profile", "social_leaderboard",
                Concat(Model()->Player->UserId));
        }
    }

    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _name, _score;
    Observable<int> _place, _medal;
    Observable<LeaderboardRelativeMovement> _movement;
    Observable<bool> _isSelf;
    Observable<PlayerFeedSource> _source;
    Observable<Action<>> _onShowProfile{{this, &WeeklyBoardRowVM::OnShowProfile}};
};

// Shows one of four rankings, chosen by two flags: Main or LiveOps, and the current or the
// previous week. Every change, whether a click, an answer or a timer, ends in ShowBoards, which
// works everything out again from the cache.
class WeeklyBoardsVM final : public ViewModel<WeeklyBoardsModel> {
    static constexpr size_t MaxCollapsedRows = 5;
    static constexpr double AnswerTimeoutSeconds = 15;  // after that, the player can try again

public:
    static void Describe(PartFields& f) { PART_FIELDS(f, WeeklyBoardsVM, _isCollapsed); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rows, _areLeaderboardsAvailable, _hasFailed, _isWaiting, _isPlayerAlone,
            _isPrimaryStatistic, _isPrevious, _isPreviousAvailable, _enableLastWeekPip,
            _primaryStatisticLocalized, _secondaryStatisticLocalized, _toolTipDesc, _endDate,
            _lastWeekEndDate, _scrollPercentage, _actionText, _canAct, _onPrimaryClick, _onSecondaryClick,
            _onPreviousClick, _onActionClick, _onOpen, _retry);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // The circle's rankings open with Main, others with LiveOps.
        _isPrimaryStatistic.Set(Model()->IsOfCircle);
        RequestBoards();
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        ShowBoards();
    }
    void RequestBoards() {
        // Started before the request. If the answer came at once, ShowBoards would otherwise find
        // no time remaining and could report a failure too early.
        _answerTimeout.Start(AnswerTimeoutSeconds);
        Model()->Refresh();
    }
    void Refresh() {
        RequestBoards();
        // The model raises no change if its cache is still fresh, so the view must be updated
        // here. After a failure, this also switches it back to waiting.
        ShowBoards();
    }

    const SocialLeaderBoard& BoardOf(const WeeklyBoards& boards) const {
        return *(_isPrimaryStatistic ? boards->Main : boards->LiveOps);
    }

    // Returns the place of each player by user id. Players with the same score share a place. The items are
    // sorted. Those without a user are too far from the player to be shown, and are only counted.
    static std::map<int, int> PlacesByUserId(const SocialLeaderBoard& board) {
        std::map<int, int> places;
        // `first` is the index where the current group of equal scores begins. Scores of 50, 50
        // and 30 give the places 1, 1 and 3. An item without a user gets no entry but still moves
        // those after it down.
        for (size_t i = 0, first = 0; i < board.Items.size(); ++i) {
            if (board.Items[i]->Score != board.Items[first]->Score) first = i;
            if (board.Items[i]->User) places[board.Items[i]->User->UserId] = int(first) + 1;
        }
        return places;
    }

    void ShowBoards() {
        const WeeklyBoards boards = Model()->CachedBoards(_isPrevious ? "previous" : "current");
        _isPreviousAvailable.Set(bool(Model()->CachedBoards("previous")));
        _areLeaderboardsAvailable.Set(bool(boards));
        // A cached ranking always wins over a failure. Without one, either the model's failure or
        // the end of the 15 seconds counts, and only then does waiting stop.
        _hasFailed.Set(!boards && (Model()->HasFailed() || _answerTimeout.GetRemainingSeconds() <= 0));
        _isWaiting.Set(!boards && !_hasFailed);
        if (!boards) return;
        // Comes before the next line, so the mark for a new week disappears as soon as that week
        // is opened.
        if (_isPrevious) Model()->MarkPreviousSeen();
        _enableLastWeekPip.Set(Model()->IsPreviousNew());
        // Only a running week gets a timer. When it fires, Refresh finds the week over and asks
        // for both periods.
        if (!_isPrevious && boards->End > Clock::Instance()->ServerTime()) _periodEndTimer.Start(boards->End);
        _endDate.Set(boards->End);
        // The week ends at midnight, so `End` already has the date of the next day.
        if (_isPrevious) _lastWeekEndDate.Set(FormatShortDate(boards->End.AddSeconds(-1).ToLocalTime()));
        _primaryStatisticLocalized.Set({boards->Main->Title, {}});
        _secondaryStatisticLocalized.Set({boards->LiveOps->Title, {}});
        auto& board = BoardOf(boards);
        _toolTipDesc.Set({board.KpiDescription, board.KpiDescription});
        DeepLinkRoute link(board.DeepLink);
        // The button works only if there is a link and the client can follow it from here.
        _canAct.Set(!board.DeepLink.Empty() && Service<INavigationService>()->CanNavigateToDeepLink(link));
        _actionText.Set({board.ActionText.OrIfEmpty("GENERIC_CTA_PLAYNOW"), "Play now!"});
        // One item means that the player is the only one in the circle's ranking, so the view can
        // say so.
        _isPlayerAlone.Set(Model()->IsOfCircle && board.Items.size() == 1);
        ShowRows(RowsOf(boards));
    }

    // Creates the rows of the chosen ranking. Each shows how the player has moved since the last ranking of
    // the same week.
    std::vector<Ref<WeeklyBoardRow>> RowsOf(const WeeklyBoards& boards) const {
        // A past week no longer changes, so movements are worked out only for the current one.
        const WeeklyBoards last = _isPrevious ? nullptr : Model()->CachedBoards("last");
        // After a new week has begun, "last" still belongs to the old one. Its places say nothing
        // about the new week, so nobody gets a movement then.
        const bool isComparable = last && last->End == boards->End;
        const auto places = PlacesByUserId(BoardOf(boards));
        const auto lastPlaces = isComparable ? PlacesByUserId(BoardOf(last)) : std::map<int, int>();
        const bool hadAllNames = isComparable &&
            std::ranges::all_of(BoardOf(last).Items, [](auto& item) { return bool(item->User); });
        const auto self = Service<ILexaroProfileService>()->Self();
        std::vector<Ref<WeeklyBoardRow>> rows;
        for (auto& item : BoardOf(boards).Items) {
            if (!item->User) continue;
            const int id = item->User->UserId;
            auto& row = *rows.emplace_back(Make<WeeklyBoardRow>());
            // The player's own name and picture may have changed since the server sent the ranking.
            row.Player =
                id == self->UserId ? Ref<LexaroPlayerModel>(self) : Make<LexaroPlayerModel>(*item->User);
            // Safe to look up, because PlacesByUserId has an entry for each item with a user, and
            // the others were skipped above.
            row.Place = places.at(id);
            row.Score = item->Score;
            row.IsOfCircle = Model()->IsOfCircle;
            if (lastPlaces.contains(id)) {
                // The old place minus the new one gives the places gained: from 7 to 4 is 3, which
                // means up.
                row.Movement = MovementOf(lastPlaces.at(id) - row.Place);
            } else if (hadAllNames) {
                // If names had been missing, this player might have been in the last ranking, too.
                row.Movement = LeaderboardRelativeMovement::NEWLY_ADDED;
            }
        }
        return rows;
    }

    void ShowRows(std::vector<Ref<WeeklyBoardRow>> rows) {
        const auto own = std::ranges::find_if(rows, [](auto& row) { return row->Player->IsSelf(); });
        const bool isListed = own != rows.end();
        // If the player isn't listed, this equals the number of rows, so it is used only together
        // with isListed.
        const ptrdiff_t rowsAbove = own - rows.begin();
        // Scrolls just once after opening or changing the view. Later renewals leave the list
        // where the player has moved it.
        const bool wasPlaced = std::exchange(_isScrolledToPlayer, true);
        if (!wasPlaced && isListed) {
            constexpr ptrdiff_t visibleAbove = 4;  // rows that remain visible above the player's own
            // With 20 rows and 9 above the player's, this is (9 - 4) / 20 = 0.25. With 4 or fewer
            // above, the list stays at the top.
            _scrollPercentage.Set(
                float(std::max<ptrdiff_t>(rowsAbove - visibleAbove, 0)) / float(rows.size()), true);
        }
        // The collapsed view shows only the first rows. If the player isn't among them, the player's own row
        // takes the place of the last one.
        if (_isCollapsed && rows.size() > MaxCollapsedRows) {
            // With the player in the eighth of 10 rows, the first four and the eighth remain. The
            // copy must be made before resize, which removes the row that `own` points to.
            if (isListed && rowsAbove >= ptrdiff_t(MaxCollapsedRows)) rows[MaxCollapsedRows - 1] = *own;
            rows.resize(MaxCollapsedRows);
        }
        _rows.Clear();
        _rows.AddRange(rows);
    }
    void ChangeView(Observable<bool>& choice, bool value) {
        choice.Set(value);
        // Another ranking has the player in another row, so the list must scroll there again. This
        // has to be reset before ShowBoards.
        _isScrolledToPlayer = false;
        ShowBoards();
    }
    void ChooseBoard(bool isMain) {
        // Compared before ChangeView changes the flag. Clicking the tab that is already chosen is
        // not reported.
        if (Model()->IsOfCircle && isMain != _isPrimaryStatistic) {
            ReportWeeklyBoards("CLICK", "switch_tab", isMain ? "main" : "liveops");
        }
        ChangeView(_isPrimaryStatistic, isMain);
    }
    // Relies on ShowBoards having set _canAct, which it does only with a cached ranking and a link
    // that can be followed. The event leaves the navigation to its handlers.
    void FollowLink() {
        const WeeklyBoards boards = Model()->CachedBoards(_isPrevious ? "previous" : "current");
        const SocialLeaderBoard& board = BoardOf(boards);
        if (Model()->IsOfCircle) {
            ReportWeeklyBoards("CLICK", "switch_lobby", "go_to_lobby_" + board.Title);
        }
        DynamicLinkEvent link;
        link.Path = board.DeepLink;
        DomainEvents::Raise(link);
    }

    bool _isCollapsed = false;
    bool _isScrolledToPlayer = false;
    DelayedCallback _periodEndTimer{[this] { Refresh(); }};
    // When the time is up, nothing is fetched; the view is only worked out again, and changes from
    // waiting to failed if there is still no ranking.
    DelayedCallback _answerTimeout{[this] { ShowBoards(); }};
    ObservableList<Ref<WeeklyBoardRow>> _rows{true};
    Observable<bool> _areLeaderboardsAvailable, _hasFailed, _isWaiting, _isPlayerAlone, _isPrimaryStatistic,
        _isPrevious, _isPreviousAvailable, _enableLastWeekPip, _canAct;
    Observable<LocalizableString> _primaryStatisticLocalized, _secondaryStatisticLocalized, _toolTipDesc,
        _actionText;
    Observable<std::optional<DateTime>> _endDate;
    Observable<Text> _lastWeekEndDate;
    Observable<float> _scrollPercentage;
    Observable<Action<>> _onPrimaryClick{[this] { ChooseBoard(true); }};
    Observable<Action<>> _onSecondaryClick{[this] { ChooseBoard(false); }};
    Observable<Action<>> _onPreviousClick{[this] { ChangeView(_isPrevious, !_isPrevious); }};
    Observable<Action<>> _onActionClick{{this, &WeeklyBoardsVM::FollowLink}};
    Observable<Action<>> _onOpen{[] { ReportWeeklyBoards("CLICK", "open"); }};  // of the collapsed view
    Observable<Action<>> _retry{{this, &WeeklyBoardsVM::Refresh}};
};

}

// All events about the rankings go through here, so they share one category and screen name, and
// callers add only what differs.
void ReportWeeklyBoards(
    const char* interaction, Text button, Text entity, Text previousScreen, Text entityId) {
    ScreenInteractionEvent event;
    event.InteractionType = interaction;
    event.InteractionCategory = "social";
    event.ScreenName = "social_leaderboard";
    event.ButtonName = std::move(button);
    event.EntityName = std::move(entity);
    event.EntityID = std::move(entityId);
    event.PreviousScreenName = std::move(previousScreen);
    Service<IDataEventService>()->Publish(event);
}

void RegisterWeeklyBoards() {
    REGISTER_PARTS(WeeklyBoardRowVM, WeeklyBoardsVM);
}

}
