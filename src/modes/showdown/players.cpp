/*
 * Keeps the player display of a tournament in step with server events and player lists. Joins,
 * eliminations and advances change slots in a square of avatars; eliminations only set a mark,
 * which a later animated transition and cleanup act on. Players without a slot wait in a second
 * list and move in at cleanup. Emotes are written into the same slots, looked up by user ID. The
 * round's top rows are kept apart: they accept scores for the current round until their display
 * starts, and need the player list to put names to user IDs.
 */
#include "modes/showdown/players.h"

#include "engine/random.h"
#include "framework/assets/api/asset_service.h"
#include "modes/api/records/live_tournaments.h"
#include "modes/showdown/network.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// Works for the join event as well as for the server's player entry, because it reads only the
// fields that both have.
template <class Description>
static Ref<LexaroPlayerModel> PlayerOf(int userId, const Description& described) {
    BasePlayer player;
    player.UserId = userId;
    player.DisplayName = described.DisplayName;
    player.Name = player.DisplayName;
    player.PictureUrl = described.PictureUrl;
    player.ProfilePictureApproved = true;  // the server sends no other pictures
    player.VanityItems = described.VanityItems;
    return Make<LexaroPlayerModel>(player);
}

// ---- The matrix ----

int ShowdownAvatarMatrixController::NumPlayers() const {
    // With 100 slots, of which 40 are EMPTY and 3 EXITING, and no extra players, this gives 57.
    return int(AvatarModels.size() + _extraPlayers.size()) - CountAvatars(Status::EMPTY) -
        CountAvatars(Status::EXITING);
}

// The pointer leads into AvatarModels, so don't keep it across SwitchToProfileView, which erases
// and inserts slots.
ShowdownAvatarModel* ShowdownAvatarMatrixController::FindAvatar(int userId) {
    auto found = std::ranges::find_if(
        AvatarModels, [&](auto& avatar) { return avatar.Player && avatar.Player->UserId == userId; });
    return found == AvatarModels.end() ? nullptr : &*found;
}

void ShowdownAvatarMatrixController::Init(const Text& tournamentId, Ref<LexaroPlayerModel> self) {
    AvatarModels.back() = {std::move(self), Status::DEFAULT};
    auto subscribe = [&]<class Event>(std::type_identity<Event>, auto handler) {
        _connections +=
            DomainEvents::RegisterDomainEventHandler<Event>([tournamentId, handler](const Event& event) {
                if (event.TournamentId == tournamentId) handler(event);
            });
    };
    subscribe(std::type_identity<ShowdownPlayerJoinedEvent>(), [this](auto& joined) {
        // A player known as eliminated comes back only through a re-entry. The ID stays in the set
        // even then.
        if (joined.IsReEntry || !_eliminatedUserIds.contains(joined.UserId)) {
            AddPlayer(PlayerOf(joined.UserId, joined));
        }
    });
    subscribe(std::type_identity<ShowdownPlayerEliminatedEvent>(),
        [this](auto& out) { MarkPlayerForRemoval(out.UserId); });
    subscribe(std::type_identity<LiveTournamentPlayerAdvancedEvent>(), [this](auto& advanced) {
        if (auto* avatar = FindAvatar(advanced.UserId); avatar && avatar->CurrentStatus == Status::THINKING) {
            avatar->CurrentStatus = Status::WINNER;
        }
    });
}

// Players missing from the list keep their avatars; only the status Out marks one for removal.
void ShowdownAvatarMatrixController::PlayerMatrixUpdate(const std::vector<Ref<ShowdownPlayerDto>>& players) {
    for (auto& player : players) {
        if (player->Status == ShowdownPlayerStatus::Out) {
            MarkPlayerForRemoval(player->PlayerId);
        } else if (auto* avatar = FindAvatar(player->PlayerId)) {
            avatar->MarkedForRemoval = false;
        } else {
            AddPlayer(PlayerOf(player->PlayerId, *player));
        }
    }
}

void ShowdownAvatarMatrixController::AddPlayer(Ref<LexaroPlayerModel> player) {
    if (FindAvatar(player->UserId)) return;
    const bool isExtra =
        std::ranges::count(_extraPlayers, player->UserId, [](auto& extra) { return extra->UserId; });
    if (isExtra) return;
    // The new avatar gets a random one of the free slots, so the square doesn't fill in order.
    std::vector<ShowdownAvatarModel*> free;
    for (auto& avatar : AvatarModels) {
        if (!avatar.Player) free.push_back(&avatar);
    }
    if (free.empty()) return _extraPlayers.push_back(std::move(player));
    *free[size_t(Random::Range(0, int(free.size())))] = {std::move(player), Status::DEFAULT};
}

// An avatar is only marked here, so that it can still be animated out. A waiting player has no
// avatar and is dropped at once.
void ShowdownAvatarMatrixController::MarkPlayerForRemoval(int userId) {
    _eliminatedUserIds.insert(userId);
    if (auto* avatar = FindAvatar(userId)) avatar->MarkedForRemoval = true;
    std::erase_if(_extraPlayers, [&](auto& extra) { return extra->UserId == userId; });
}

// Don't resize AvatarModels while this runs, since the index and the column count are used across
// frames. The condition is checked when a row's turn comes, not at the start.
Routine ShowdownAvatarMatrixController::ChangeStatusByRow(
    Status to, Function<bool(const ShowdownAvatarModel&)> isAffected) {
    static constexpr double DurationSeconds = 0.8;
    const double start = Frame::Now();
    for (size_t i = AvatarModels.size(); i-- > 0;) {
        // In a square of 10 columns, slot 99 has 0 rows below it and changes at once; slot 0 has 9
        // and waits 0.72 seconds. The wait is measured from the common start, so a slow frame
        // doesn't delay later rows.
        const size_t rowsBelow = Columns() - 1 - i / Columns();
        while (Frame::Now() < start + DurationSeconds * double(rowsBelow) / double(Columns())) {
            co_await NextFrame();
        }
        if (AvatarModels[i].Player && isAffected(AvatarModels[i])) AvatarModels[i].CurrentStatus = to;
    }
}

Routine ShowdownAvatarMatrixController::StartRound() {
    return ChangeStatusByRow(
        Status::THINKING, [](auto& avatar) { return avatar.CurrentStatus == Status::DEFAULT; });
}

void ShowdownAvatarMatrixController::FinishRound() {
    for (auto& avatar : AvatarModels) {
        if (avatar.Player) avatar.CurrentStatus = Status::DEFAULT;
    }
}

Routine ShowdownAvatarMatrixController::ProcessEliminationTransition(
    Function<void()> onLastAvatarEliminated) {
    static constexpr double PauseSeconds = 0.6;
    // If nobody is marked, the routine ends without a pause and without calling
    // onLastAvatarEliminated.
    if (!std::ranges::count(AvatarModels, true, &ShowdownAvatarModel::MarkedForRemoval)) co_return;
    co_await Seconds(PauseSeconds);
    co_await ChangeStatusByRow(Status::ELIMINATED, [](auto& avatar) { return avatar.MarkedForRemoval; });
    onLastAvatarEliminated();
    co_await Seconds(PauseSeconds);
    // Selects by status instead of by mark: an avatar marked after its row was passed in the first
    // sweep must not exit without having been shown as eliminated.
    co_await ChangeStatusByRow(
        Status::EXITING, [](auto& avatar) { return avatar.CurrentStatus == Status::ELIMINATED; });
    co_await Seconds(PauseSeconds);
}

void ShowdownAvatarMatrixController::CleanupPlayers() {
    for (auto& avatar : AvatarModels) {
        if (avatar.MarkedForRemoval) avatar = {};
    }
    // The list has to be emptied first, because AddPlayer ignores anyone still in it. Those who
    // find no slot again are put back by AddPlayer.
    for (auto& player : std::exchange(_extraPlayers, {})) AddPlayer(player);
}

bool ShowdownAvatarMatrixController::CanSwitchToProfileView() const {
    const size_t staying =
        size_t(std::ranges::count_if(AvatarModels, &ShowdownAvatarModel::IsStaying)) + _extraPlayers.size();
    return !IsInProfileView() && staying <= MAX_PLAYERS_FOR_PROFILE_VIEW;
}

// The players who are left fill the last slots of the smaller square, so the player's own avatar stays last.
void ShowdownAvatarMatrixController::SwitchToProfileView() {
    // Must come first: it drops the marked avatars and lets waiting players in before the empty
    // slots are erased.
    CleanupPlayers();
    std::erase_if(AvatarModels, [](auto& avatar) { return !avatar.Player; });
    while (AvatarModels.size() > MAX_PLAYERS_FOR_PROFILE_VIEW) {
        _extraPlayers.push_back(AvatarModels[0].Player);
        AvatarModels.erase(AvatarModels.begin());
    }
    // With 11 players left, 5 empty slots go in front and the players take slots 5 to 15.
    AvatarModels.insert(AvatarModels.begin(), MAX_PLAYERS_FOR_PROFILE_VIEW - AvatarModels.size(), {});
}

// ---- Emotes ----

void ShowdownEmotes::Entry::Describe(PartFields& f) {
    PART_FIELDS(f, Entry, Type, Picture);
}

void ShowdownEmotes::Describe(PartFields& f) {
    PART_FIELDS(f, ShowdownEmotes, Emotes);
}

ShowdownEmoteController::ShowdownEmoteController(
    int eventId, ShowdownAvatarMatrixController& matrix, Function<Text()> screenId)
    : _eventId(eventId), _matrix(&matrix), _screenId(std::move(screenId)) {
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ShowdownQuickReactionEvent>([this](auto& reaction) {
            // The player's own emote was already shown by SubmitEmote, without waiting for the
            // server.
            if (reaction.UserId != OwnUserId()) {
                ShowEmote(reaction.UserId, ShowdownEmoteModel::EmoteType(reaction.ReactionId));
            }
        });
    _connections += Service<IAssetService>()->LoadAsset<ShowdownEmotes>(
        {"ShowdownEmotes", "gamemodes/showdown/emotes.ab"},
        [this](auto& loaded) {
            if (!loaded) return Log::Error("Couldn't load ShowdownEmotes");
            for (auto& [type, picture] : loaded->Emotes) {
                auto& emote = *Emotes.emplace_back(Make<ShowdownEmoteModel>());
                emote.CurrentEmote = type;
                emote.AssetConfig = picture;
            }
        },
        ShowdownAssets);
}

void ShowdownEmoteController::SubmitEmote(ShowdownEmoteModel::EmoteType emote) {
    // Ignored while the previous emote's time is running, and after Dispose, which clears _matrix.
    if (_ownEmoteTimer || !_matrix) return;
    _ownEmoteTimer = TickerTimeout(SECONDS_SHOWN, [] {});
    ShowdownNetworkModule(_eventId).SendEmoji(int(emote));
    ShowEmote(OwnUserId(), emote);
    ShowdownAnalytics::SendEmote(EnumName(emote), _screenId());
}

void ShowdownEmoteController::ShowEmote(int userId, ShowdownEmoteModel::EmoteType type) {
    auto emote = std::ranges::find(Emotes, type, [](auto& known) { return known->CurrentEmote; });
    if (emote == Emotes.end()) {
        return Log::Error("Coulnd't parse ReactionId because it is not a valid EmoteType");
    }
    // A player waiting without a slot has no avatar, so the emote is not shown.
    if (auto* avatar = _matrix->FindAvatar(userId)) avatar->Emote = (*emote)->AssetConfig;
}

// ---- The best of a round ----

ShowdownTopPlayersModel::ShowdownTopPlayersModel() {
    _connections += DomainEvents::RegisterDomainEventHandler<ShowdownRoundWordHighScoresEvent>(
        [this](auto& e) { SetRows(e.Round, /*ofTotals=*/false, e.HighScores); });
    _connections += DomainEvents::RegisterDomainEventHandler<LiveTournamentRoundHighScoresEvent>(
        [this](auto& e) { SetRows(e.Round, /*ofTotals=*/true, e.HighScores); });
}

// Call this before Hydrate: scores for a round other than _round are dropped. Clearing IsLoaded
// lets SetRows work again.
void ShowdownTopPlayersModel::InitRound(int round, bool isJackpot) {
    _round = round;
    _isJackpot = isJackpot;
    TopPlayersAnimationFinished = false;
    IsLoaded = false;
    Rows.clear();
    RaiseChange();
}

void ShowdownTopPlayersModel::Hydrate(const ShowdownEventStatusResponse& status) {
    // Stored even when no round is running, since SetRows can't build rows without it.
    _currentPlayers = status.CurrentPlayers;
    if (!status.CurrentRoundIndex) return;
    SetRows(*status.CurrentRoundIndex, _isJackpot,
        _isJackpot ? status.CurrentRoundTotalHighScores : status.CurrentRoundWordHighScores);
}

void ShowdownTopPlayersModel::SetRows(
    int round, bool ofTotals, const std::vector<Ref<LiveTournamentPlayerScoreData>>& highScores) {
    const bool isForThisRound = round == _round && ofTotals == _isJackpot;
    if (!isForThisRound || IsLoaded) return;
    // A list shorter than the rows already there doesn't replace them; one of equal length does.
    if (highScores.empty() || highScores.size() < Rows.size()) return;
    if (_currentPlayers.empty()) {
        return Log::Warn("cant hydrate top players since current players info is not available");
    }
    Rows.clear();
    for (int place = 0; auto& entry : highScores | std::views::take(MAX_NUM_ROWS)) {
        // Unknown players use up a place too: if the second entry is unknown, the rows get places
        // 1 and 3.
        ++place;
        auto player = std::ranges::find(
            _currentPlayers, entry->UserId, [](auto& current) { return current->PlayerId; });
        if (player == _currentPlayers.end()) {
            Log::Warn("Couldnt find player inside top players list");
        } else {
            Rows.push_back(Make<ShowdownTopPlayersRowModel>(
                PlayerOf(entry->UserId, **player), place, int(entry->Score)));
        }
    }
}

void ShowdownTopPlayersModel::StartTopPlayersDisplay(const Ref<LexaroPlayerModel>& self, int selfScore) {
    const bool isListed =
        std::ranges::count(Rows, self->UserId, [](auto& row) { return row->PlayerModel->UserId; });
    // If the fifth row has 20 points, a score of 25 gets in and pushes it out, while 20 doesn't.
    // With fewer than five rows any score is added, and the size check keeps back() from being
    // called on an empty list.
    if (!isListed && (Rows.size() < MAX_NUM_ROWS || Rows.back()->Score < selfScore)) {
        Rows.push_back(Make<ShowdownTopPlayersRowModel>(self, 0, selfScore));
        // The own row was appended last, so the stable sort leaves it behind others with the same
        // score.
        std::ranges::stable_sort(Rows, std::greater(), [](auto& row) { return row->Score; });
        Rows.resize(std::min(Rows.size(), MAX_NUM_ROWS));
        for (int place = 0; auto& row : Rows) row->Index = ++place;
    }
    StartJackpotTopPlayersDisplay();
}

}
