// The other players of a tournament: who is still in it, how they fare, what they say, and who did best.
#pragma once
#include "engine/asset.h"
#include "metagame/api/player_model.h"
#include "modes/showdown/event_model.h"

namespace Lexaro {

// ---- The matrix ----

struct ShowdownAvatarModel {
    enum class Status : int32_t { EMPTY, DEFAULT, THINKING, WINNER, ELIMINATED, EXITING };

    Ref<LexaroPlayerModel> Player{};  // none in an empty slot
    Status CurrentStatus = Status::EMPTY;
    bool MarkedForRemoval = false;    // he is out, which is shown after the round
    AssetConfig Emote{};              // until a view has taken it

    bool IsStaying() const { return Player && !MarkedForRemoval; }
};

// A slot for each player, in rows; the player's own is the last.
class ShowdownAvatarMatrixController {
public:
    using Status = ShowdownAvatarModel::Status;
    static constexpr size_t MAX_PLAYERS = 100, MAX_PLAYERS_FOR_PROFILE_VIEW = 16;

    std::vector<ShowdownAvatarModel> AvatarModels{MAX_PLAYERS};

    bool IsInProfileView() const { return AvatarModels.size() < MAX_PLAYERS; }
    size_t Columns() const { return IsInProfileView() ? 4 : 10; }
    int NumPlayers() const;  // who are not seen to leave yet
    int Count(Status status) const {
        return int(std::ranges::count(AvatarModels, status, &ShowdownAvatarModel::CurrentStatus));
    }
    ShowdownAvatarModel* Find(int userId);

    // from now on it hears what the server pushes
    void Init(const Text& tournamentId, Ref<LexaroPlayerModel> self);
    void Dispose() { _connections.Clear(); }
    void PlayerMatrixUpdate(const std::vector<Ref<ShowdownPlayerDto>>& players);

    // ---- In the course of a round; routines sweep from the lowest row up ----
    Routine StartRound();
    void SetOwnStatus(Status status) { AvatarModels.back().CurrentStatus = status; }
    void FinishRound();
    Routine ProcessEliminationTransition(Function<void()> onLastAvatarEliminated);
    void CleanupPlayers();
    bool CanSwitchToProfileView() const;
    void SwitchToProfileView();

private:
    void AddPlayer(Ref<LexaroPlayerModel> player);
    void MarkPlayerForRemoval(int userId);
    Routine Sweep(Status to, Function<bool(const ShowdownAvatarModel&)> isMeant);

    std::vector<Ref<LexaroPlayerModel>> _extraPlayers;  // for whom no slot was free
    // news that they have joined may still be on their way
    std::set<int> _out;
    Connections _connections;
};

// ---- Emotes ----

struct ShowdownEmoteModel : ModelBase {
    enum class EmoteType : int32_t { NONE = 0, COOL = 1, SHRUG = 2, SHOCK = 3, LAUGHING = 4 };

    EmoteType CurrentEmote{};
    ::Harbix::AssetConfig AssetConfig;
};
ENUM_NAMES(ShowdownEmoteModel::EmoteType, NONE, COOL, SHRUG, SHOCK, LAUGHING)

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
    static constexpr float SECONDS_SHOWN = 1.8f;  // the player sends the next only after that

    ShowdownEmoteController(int eventId, ShowdownAvatarMatrixController& matrix, Function<Text()> screenId);
    std::vector<Ref<ShowdownEmoteModel>> Emotes;  // none until they are loaded

    void SubmitEmote(ShowdownEmoteModel::EmoteType emote);
    void Dispose() { _connections.Clear(), _matrix = nullptr; }

private:
    void Show(int userId, ShowdownEmoteModel::EmoteType emote);

    const int _eventId;
    ShowdownAvatarMatrixController* _matrix;
    Function<Text()> _screenId;
    TickerTimeout _ownEmote;
    Connections _connections;
};

// ---- The best of a round ----

struct ShowdownTopPlayersRowModel : ModelBase {
    const Ref<LexaroPlayerModel> PlayerModel;
    int Index, Score;  // his place, from 1

    ShowdownTopPlayersRowModel(Ref<LexaroPlayerModel> player, int index, int score)
        : PlayerModel(std::move(player)), Index(index), Score(score) {}
};

// Their best words; of the last round, their totals. It is filled until it is displayed.
class ShowdownTopPlayersModel : public ModelBase {
public:
    static constexpr size_t MAX_NUM_ROWS = 5;

    ShowdownTopPlayersModel();
    std::vector<Ref<ShowdownTopPlayersRowModel>> Rows;
    bool IsLoaded = false, TopPlayersAnimationFinished = false;

    Ref<LexaroPlayerModel> Winner() const { return Rows.empty() ? nullptr : Rows[0]->PlayerModel; }
    void InitRound(int round, bool isJackpot);
    void Hydrate(const ShowdownEventStatusResponse& status);
    // with his own row, if that earns a place
    void StartTopPlayersDisplay(const Ref<LexaroPlayerModel>& self, int selfScore);
    void StartJackpotTopPlayersDisplay() { IsLoaded = true, RaiseChange(); }

private:
    void Fill(int round, bool ofTotals, const std::vector<Ref<LiveTournamentPlayerScoreData>>& highScores);

    std::vector<Ref<ShowdownPlayerDto>> _currentPlayers;
    int _round = -1;
    bool _isJackpot = false;
    Connections _connections;
};

}
