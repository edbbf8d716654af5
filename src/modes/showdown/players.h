// The players of a tournament as the screen shows them: avatars, emotes, and the best players of a round.
#pragma once
#include "engine/asset.h"
#include "metagame/api/player_model.h"
#include "modes/showdown/event_model.h"

namespace Lexaro {

// ---- The matrix ----

struct ShowdownAvatarModel {
    enum class Status : int32_t { EMPTY, DEFAULT, THINKING, WINNER, ELIMINATED, EXITING };

    Ref<LexaroPlayerModel> Player{};  // null if the slot is empty
    Status CurrentStatus = Status::EMPTY;
    // The player is eliminated, but the avatar stays until the round is over.
    bool MarkedForRemoval = false;
    AssetConfig Emote{};  // the view takes it and shows it once

    bool IsStaying() const { return Player && !MarkedForRemoval; }
};

// The avatars of all players, in a square of slots. The last slot belongs to the player on this device.
class ShowdownAvatarMatrixController {
public:
    using Status = ShowdownAvatarModel::Status;
    static constexpr size_t MAX_PLAYERS = 100, MAX_PLAYERS_FOR_PROFILE_VIEW = 16;

    std::vector<ShowdownAvatarModel> AvatarModels{MAX_PLAYERS};

    // When few players are left, a smaller square shows a portrait of each of them.
    bool IsInProfileView() const { return AvatarModels.size() < MAX_PLAYERS; }
    size_t Columns() const { return IsInProfileView() ? 4 : 10; }
    int NumPlayers() const;  // counts eliminated players until their avatars leave
    int CountAvatars(Status status) const {
        return int(std::ranges::count(AvatarModels, status, &ShowdownAvatarModel::CurrentStatus));
    }
    ShowdownAvatarModel* FindAvatar(int userId);

    // Adds the player's own avatar, and follows the server's events about the tournament from now on.
    void Init(const Text& tournamentId, Ref<LexaroPlayerModel> self);
    void Dispose() { _connections.Clear(); }
    // Updates the avatars from the server's list of players.
    void PlayerMatrixUpdate(const std::vector<Ref<ShowdownPlayerDto>>& players);

    // ---- During a round. The routines change the avatars row by row, from the bottom up. ----
    Routine StartRound();
    void SetOwnStatus(Status status) { AvatarModels.back().CurrentStatus = status; }
    void FinishRound();
    Routine ProcessEliminationTransition(Function<void()> onLastAvatarEliminated);
    void CleanupPlayers();  // removes the eliminated players, and gives their slots to others
    bool CanSwitchToProfileView() const;
    void SwitchToProfileView();

private:
    void AddPlayer(Ref<LexaroPlayerModel> player);
    void MarkPlayerForRemoval(int userId);
    Routine ChangeStatusByRow(Status to, Function<bool(const ShowdownAvatarModel&)> isAffected);

    std::vector<Ref<LexaroPlayerModel>> _extraPlayers;  // players for whom there is no free slot
    // The user IDs of eliminated players. A late event that one of them has joined is ignored.
    std::set<int> _eliminatedUserIds;
    Connections _connections;
};

// ---- Emotes ----

struct ShowdownEmoteModel : ModelBase {
    enum class EmoteType : int32_t { NONE = 0, COOL = 1, SHRUG = 2, SHOCK = 3, LAUGHING = 4 };

    EmoteType CurrentEmote{};
    ::Harbix::AssetConfig AssetConfig;
};
ENUM_NAMES(ShowdownEmoteModel::EmoteType, NONE, COOL, SHRUG, SHOCK, LAUGHING)

// The asset that lists the emotes with their pictures.
struct ShowdownEmotes final : Asset {
    struct Entry {
        ShowdownEmoteModel::EmoteType Type{};
        AssetConfig Picture;
        static void Describe(PartFields& f);
    };
    std::vector<Entry> Emotes;
    static void Describe(PartFields& f);
};

class ShowdownEmoteController final : public IController {
public:
    // How long an emote is shown. The player can't send another one before that.
    static constexpr float SECONDS_SHOWN = 1.8f;

    ShowdownEmoteController(int eventId, ShowdownAvatarMatrixController& matrix, Function<Text()> screenId);
    std::vector<Ref<ShowdownEmoteModel>> Emotes;  // empty until the asset is loaded

    void SubmitEmote(ShowdownEmoteModel::EmoteType emote);
    void Dispose() {
        _connections.Clear();
        _matrix = nullptr;
    }

private:
    void ShowEmote(int userId, ShowdownEmoteModel::EmoteType emote);

    const int _eventId;
    ShowdownAvatarMatrixController* _matrix;
    Function<Text()> _screenId;  // for analytics
    TickerTimeout _ownEmoteTimer;
    Connections _connections;
};

// ---- The best of a round ----

struct ShowdownTopPlayersRowModel : ModelBase {
    const Ref<LexaroPlayerModel> PlayerModel;
    int Index;  // the player's place, from 1
    int Score;

    ShowdownTopPlayersRowModel(Ref<LexaroPlayerModel> player, int index, int score)
        : PlayerModel(std::move(player)), Index(index), Score(score) {}
};

// The best players of a round, by the score of their best word. In the last round, the jackpot round, the
// total scores count instead. The rows can change until they are displayed.
class ShowdownTopPlayersModel : public ModelBase {
public:
    static constexpr size_t MAX_NUM_ROWS = 5;

    ShowdownTopPlayersModel();
    std::vector<Ref<ShowdownTopPlayersRowModel>> Rows;
    bool IsLoaded = false;  // the rows are being displayed
    bool TopPlayersAnimationFinished = false;

    Ref<LexaroPlayerModel> Winner() const { return Rows.empty() ? nullptr : Rows[0]->PlayerModel; }
    void InitRound(int round, bool isJackpot);
    void Hydrate(const ShowdownEventStatusResponse& status);
    // Displays the rows. Before that, it adds the player's own row if the score is good enough.
    void StartTopPlayersDisplay(const Ref<LexaroPlayerModel>& self, int selfScore);
    void StartJackpotTopPlayersDisplay() {
        IsLoaded = true;
        RaiseChange();
    }

private:
    void SetRows(int round, bool ofTotals, const std::vector<Ref<LiveTournamentPlayerScoreData>>& highScores);

    std::vector<Ref<ShowdownPlayerDto>> _currentPlayers;
    int _round = -1;
    bool _isJackpot = false;
    Connections _connections;
};

}
