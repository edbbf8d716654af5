#include "server/games/opponents.h"

#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/log.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/words/bots/minds.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/core/site.h"
#include "social/api/records/profile.h"

namespace Lexaro::Server {

RECORD(Skill, Choice = 1, Mind = 2);
RECORD(
    Opponent, UserId = 1, Name = 2, Picture = 3, Level = 4, Identity = 5, Skill = 6, Wears = 7, Strength = 8);
RECORD(Cast, Opponents = 1, Difficulties = 2, Crowd = 3, Residents = 4);

void TrySkills(Cast& cast) {
    auto attempt = [](const Text& whose, const Ref<Skill>& skill) {
        if (!skill) throw FormatError(Concat(whose, " has no Skill"));
        if (!skill->Mind.Empty()) MakeMind(skill->Mind);
    };
    for (auto* some : {&cast.Opponents, &cast.Residents}) {
        for (auto& opponent : *some) attempt(opponent->Name, opponent->Skill);
    }
    for (auto& [difficulty, skill] : cast.Difficulties) attempt(difficulty, skill);
}

static const Content<Cast> cast{"opponents.json", TrySkills};

const std::vector<Ref<Opponent>>& Opponents() {
    return cast->Opponents;
}
const std::vector<Ref<Opponent>>& Residents() {
    return cast->Residents;
}

static constexpr int FirstOfCrowd = 101;

int LevelInCrowd(double strength) {
    return 2 + int(30 * strength * strength);
}

const std::vector<Ref<Opponent>>& Crowd() {
    static const auto crowd = [] {
        std::vector<Ref<Opponent>> all;
        for (auto& name : cast->Crowd) {
            const double strength = double(all.size()) / double(cast->Crowd.size());
            auto one = Make<Opponent>();
            one->UserId = FirstOfCrowd + int(all.size());
            one->Name = name;
            one->Level = LevelInCrowd(strength);
            one->Identity = BotIdentity::ONLINE_NOW;
            one->Skill = Make<Skill>();
            one->Skill->Choice = 0.3 + 0.65 * strength;
            all.push_back(one);
        }
        return all;
    }();
    return crowd;
}

static const Opponent* FindIn(const std::vector<Ref<Opponent>>& some, int userId) {
    auto found = std::ranges::find(some, userId, [](auto& opponent) { return opponent->UserId; });
    return found == some.end() ? nullptr : found->Get();
}

const Opponent* FindOpponent(int userId) {
    if (userId >= FirstOfCrowd && size_t(userId - FirstOfCrowd) < Crowd().size()) {
        return Crowd()[size_t(userId - FirstOfCrowd)].Get();
    }
    auto* opponent = FindIn(Opponents(), userId);
    return opponent ? opponent : FindIn(Residents(), userId);
}

const Skill& SkillOf(int userId) {
    static const auto middling = Crowd().at(Crowd().size() / 2)->Skill;
    auto* opponent = FindOpponent(userId);
    return opponent ? *opponent->Skill : *middling;
}

bool IsResident(int userId) {
    return FindIn(Residents(), userId);
}

int PracticePartner(int userId, const Text& difficulty) {
    auto* asked = FindOpponent(userId);
    if (!asked || asked->Identity != BotIdentity::PRACTICE || difficulty.Empty()) return userId;
    auto partner =
        std::ranges::find(Opponents(), difficulty, [](auto& opponent) { return opponent->Strength; });
    return partner == Opponents().end() ? userId : (*partner)->UserId;
}

Ref<ProfileDTO> Opponent::Profile() const {
    auto profile = Make<ProfileDTO>();
    profile->UserId = UserId;
    profile->Name = profile->DisplayName = Name;
    if (!Picture.Empty()) {
        profile->PictureUrl = profile->PictureSmallUrl =
            Concat(Service<Site>()->url, "/pictures/", Picture, ".png");
    }
    profile->ProfilePictureApproved = true;
    profile->Level = Level;
    // whom clients may ask whatever they ask people
    profile->PlayerType = IsResident(UserId) ? PlayerType::Human : PlayerType::Bot;
    profile->DefaultGameMode = GameMode::MODERN;
    profile->HighestClientVersion = "last";
    profile->OnlineStatus = PresenceStatus::Green;
    profile->VanityItems = Make<EquippedVanityItems>();
    profile->VanityItems->Items = Wears;
    profile->Stats = Make<ProfileStatsDTO>();
    return profile;
}

static const Skill& SkillOf(const GameDetailDto& game) {
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game.Data);
    if (auto chosen = cast->Difficulties.Get(classic->BotDifficultyKey)) return *chosen;
    return SkillOf(game.CurrentPlayerId);
}

// Minds live through their games, as long as the server does: a new one takes over after a restart.
static std::map<std::pair<Text, int>, std::shared_ptr<Mind>> minds;  // by game and player

static Mind& MindOf(const GameDetailDto& game) {
    static constexpr size_t Most = 500;
    if (minds.size() >= Most) minds.clear();
    const std::pair key{game.GameId, game.CurrentPlayerId};
    if (auto known = minds.find(key); known != minds.end()) return *known->second;
    auto& skill = SkillOf(game);
    const bool isPerson = skill.Mind.Empty() || game.Players.size() != 2 ||
        GetParcelOrFail<GameHeaderDataParcel>(game.Data)->IsFtueGame;
    static const auto memory = Make<MDP>();
    return *minds.emplace(key, MakeMind(isPerson ? skill.AsPerson() : skill.Mind, memory)).first->second;
}

Ref<ActionBase> ChooseAction(const GameDetailDto& game) {
    auto& actions = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions;
    const bool hasToDoubt = !actions.empty() && actions.back().Is<GameOverWaitingAction>();
    try {
        if (!hasToDoubt) return ChooseTurn(MindOf(game), game);
    } catch (const std::exception& failure) {  // he passes: nobody may wait for him for ever
        Log::Error(failure, {{"game_id", game.GameId}});
    }
    auto pass = Make<PassTurnAction>();
    pass->UserId = game.CurrentPlayerId;
    return pass;
}

void NoteEnd(const GameDetailDto& game) {
    for (auto& player : game.Players) {
        auto mind = minds.extract({game.GameId, player->UserId});
        int best = 0;
        for (auto& other : game.Players) best = std::max(best, other == player ? 0 : other->Score);
        if (mind) mind.mapped()->EndGame(player->Score - best);
    }
}

}
