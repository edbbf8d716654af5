/*
 * Supplies the computer players and decides their moves. PrepareCast checks what opponents.json
 * holds and makes the players of the crowd from their names, and the lookups read from the result.
 * On a turn, ChooseAction takes the player's mind from a map by game and player, or makes one from
 * the skill that applies, and passes if that fails. LearnFromResult takes the minds of an ended
 * game out of that map.
 */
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
#include "server/players/accounts.h"
#include "social/api/records/profile.h"

namespace Lexaro::Server {

RECORD(Skill, Choice = 1, Mind = 2);
RECORD(
    Opponent, UserId = 1, Name = 2, Picture = 3, Level = 4, Identity = 5, Skill = 6, Wears = 7, Strength = 8);
RECORD(Cast, Opponents = 1, Difficulties = 2, Crowd = 3, Residents = 4);

static constexpr int FirstCrowdUserId = 101;  // where the user ids of the crowd begin

static void CheckSkill(const Text& whose, const Ref<Skill>& skill) {
    if (!skill) throw FormatError(Concat(whose, " has no Skill"));
    if (skill->Choice < 0 || skill->Choice > 1) {
        throw FormatError(
            Concat("the Choice of ", whose, " is ", skill->Choice, ", but must be from 0 to 1"));
    }
    if (skill->Mind.Empty()) return;
    try {
        // Makes a mind only to see whether MakeMind throws. Without this trial, a misspelt
        // description would show only during a match, where ChooseAction would log the failure and
        // pass.
        MakeMind(skill->Mind);
    } catch (const std::exception& failure) {
        throw FormatError(Concat("the Mind of ", whose, ", ", skill->Mind, ": ", failure.what()));
    }
}

static void CheckPlayer(const Opponent& player, const Cast& cast) {
    if (player.Name.Empty()) throw FormatError(Concat("the UserId ", player.UserId, " has no Name"));
    if (player.UserId <= 0 || IsPerson(player.UserId)) {
        throw FormatError(Concat(player.Name, " needs a UserId from 1 to 100 that nobody has"));
    }
    CheckSkill(player.Name, player.Skill);
    // Anyone with a Strength is checked here, whatever the Identity, so a misspelt one on a rival
    // or a resident is refused too.
    const bool isPartner = player.Identity == BotIdentity::PRACTICE || !player.Strength.Empty();
    if (isPartner && !cast.Difficulties.Find(player.Strength)) {
        throw FormatError(Concat("the Strength of ", player.Name, " is none of the Difficulties"));
    }
}

void CheckCast(const Cast& cast) {
    std::map<int, Text> names;  // by user ids
    // Numbers the names as PrepareCast does: the map starts empty, so its size leads to 101, 102
    // and so on. The crowd must go in before the other players, or its ids would shift.
    for (auto& name : cast.Crowd) names.emplace(FirstCrowdUserId + int(names.size()), name);
    for (auto* players : {&cast.Opponents, &cast.Residents}) {
        for (auto& player : *players) {
            CheckPlayer(*player, cast);
            const auto [first, isNew] = names.emplace(player->UserId, player->Name);
            if (!isNew) {
                throw FormatError(
                    Concat(first->second, " and ", player->Name, " both have the UserId ", player->UserId));
            }
        }
    }
    for (auto& [difficulty, skill] : cast.Difficulties) {
        CheckSkill(difficulty, skill);
        // Looks only through Opponents, so a resident with this Strength doesn't count.
        // OpponentForDifficulty takes the first match, which is clear only if there is exactly
        // one.
        const auto partners =
            std::ranges::count(cast.Opponents, difficulty, [](auto& opponent) { return opponent->Strength; });
        if (partners != 1) {
            throw FormatError(
                Concat("one opponent must have the Strength ", difficulty, ", but ", partners, " have it"));
        }
    }
}

static void PrepareCast(Cast& cast) {
    if (cast.Crowd.empty() || cast.Opponents.empty() || cast.Residents.empty()) {
        throw FormatError("Crowd, Opponents and Residents each need at least one player");
    }
    const bool hasRivals = std::ranges::count(
        cast.Opponents, BotIdentity::ONLINE_NOW, [](auto& opponent) { return opponent->Identity; });
    if (!hasRivals) throw FormatError("Opponents: duels need at least one who is ONLINE_NOW");
    CheckCast(cast);
    // The position in the list sets the strength: four names get 0, 0.25, 0.5 and 0.75, and so a
    // Choice of 0.3, 0.4625, 0.625 and 0.7875. CrowdPlayers must start empty, because its size
    // serves as the position and gives the user id.
    for (auto& name : cast.Crowd) {
        const double strength = double(cast.CrowdPlayers.size()) / double(cast.Crowd.size());
        auto player = Make<Opponent>();
        player->UserId = FirstCrowdUserId + int(cast.CrowdPlayers.size());
        player->Name = name;
        player->Level = LevelInCrowd(strength);
        player->Identity = BotIdentity::ONLINE_NOW;
        player->Skill = Make<Skill>();
        player->Skill->Choice = 0.3 + 0.65 * strength;  // from 0.3 to 0.95
        cast.CrowdPlayers.push_back(player);
    }
}

static const Content<Cast> cast{"opponents.json", PrepareCast};

const std::vector<Ref<Opponent>>& Opponents() {
    return cast->Opponents;
}
const std::vector<Ref<Opponent>>& Residents() {
    return cast->Residents;
}

int LevelInCrowd(double strength) {
    static constexpr int Lowest = 2, Highest = 32;
    // Squaring keeps much of the crowd at low levels: strength 0.5 gives 2 + int(7.5), which is 9,
    // and only a strength of 1 gives 32.
    return Lowest + int((Highest - Lowest) * strength * strength);
}

const std::vector<Ref<Opponent>>& Crowd() {
    return cast->CrowdPlayers;
}

static const Opponent* FindByUserId(const std::vector<Ref<Opponent>>& players, int userId) {
    auto match = std::ranges::find(players, userId, [](auto& player) { return player->UserId; });
    return match == players.end() ? nullptr : match->Get();
}

const Opponent* FindOpponent(int userId) {
    // The ids of the crowd have no gaps, so an id leads straight to its index: 103 is Crowd()[2].
    // Ids past the end go on to the searches below.
    if (userId >= FirstCrowdUserId && size_t(userId - FirstCrowdUserId) < Crowd().size()) {
        return Crowd()[size_t(userId - FirstCrowdUserId)].Get();
    }
    auto* opponent = FindByUserId(Opponents(), userId);
    return opponent ? opponent : FindByUserId(Residents(), userId);
}

const Skill& SkillOf(int userId) {
    // The middle of the crowd, which PrepareCast has made sure isn't empty. It is kept from the
    // first call on, so the returned reference stays valid.
    static const auto average = Crowd().at(Crowd().size() / 2)->Skill;
    auto* opponent = FindOpponent(userId);
    return opponent ? *opponent->Skill : *average;
}

bool IsResident(int userId) {
    return FindByUserId(Residents(), userId);
}

int OpponentForDifficulty(int userId, const Text& difficulty) {
    auto* opponent = FindOpponent(userId);
    // An empty difficulty has to stop here: opponents without a Strength have an empty one, and
    // the search below could return one of them.
    if (!opponent || opponent->Identity != BotIdentity::PRACTICE || difficulty.Empty()) return userId;
    auto partner =
        std::ranges::find(Opponents(), difficulty, [](auto& opponent) { return opponent->Strength; });
    return partner == Opponents().end() ? userId : (*partner)->UserId;
}

Ref<ProfileDTO> Opponent::Profile() const {
    auto profile = Make<ProfileDTO>();
    profile->UserId = UserId;
    profile->Name = profile->DisplayName = Name;
    if (!Picture.Empty()) {
        profile->PictureUrl = profile->PictureSmallUrl = Service<Site>()->PictureAddress(Picture);
    }
    profile->ProfilePictureApproved = true;
    profile->Level = Level;
    // Clients treat residents like people, and may ask them anything that they ask people.
    profile->PlayerType = IsResident(UserId) ? PlayerType::Human : PlayerType::Bot;
    profile->DefaultGameMode = GameMode::MODERN;
    profile->HighestClientVersion = "last";
    profile->OnlineStatus = PresenceStatus::Green;
    profile->VanityItems = Make<EquippedVanityItems>();
    profile->VanityItems->Items = Wears;
    profile->Stats = Make<ProfileStatsDTO>();
    return profile;
}

static const Skill& SkillOfPlayerOnTurn(const GameDetailDto& game) {
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game.Data);
    // A difficulty chosen for the game comes before the player's own skill. A key that isn't among
    // the Difficulties leads to SkillOf.
    if (auto chosen = cast->Difficulties.Get(classic->BotDifficultyKey)) return *chosen;
    return SkillOf(game.CurrentPlayerId);
}

// The minds of computer players, by game and player. They are lost when the server ends: afterwards a new
// mind plays on.
static std::map<std::pair<Text, int>, std::shared_ptr<Mind>> minds;

static Mind& GetOrMakeMind(const GameDetailDto& game) {
    static constexpr size_t MaxMinds = 500;
    // Keeps games that never finish from filling the map. All minds go at once, even the one for
    // this game, and running games get new ones at their next turn.
    if (minds.size() >= MaxMinds) minds.clear();
    const std::pair key{game.GameId, game.CurrentPlayerId};
    if (auto existing = minds.find(key); existing != minds.end()) return *existing->second;
    auto& skill = SkillOfPlayerOnTurn(game);
    const bool allowsAnyMind =
        game.Players.size() == 2 && !GetParcelOrFail<GameHeaderDataParcel>(game.Data)->IsFtueGame;
    // With Choice 0.9 and a mind of another kind, a player uses that mind in a match of two, but
    // plays as "person 0.9" against two opponents. A mind that begins with "person" is kept in
    // both.
    const bool usesOwnMind =
        skill.Mind.View().starts_with("person") || (allowsAnyMind && !skill.Mind.Empty());
    static const auto sharedMemory = Make<MDP>();
    const Text description = usesOwnMind ? skill.Mind : skill.PersonMind();
    return *minds.emplace(key, MakeMind(description, sharedMemory)).first->second;
}

Ref<ActionBase> ChooseAction(const GameDetailDto& game) {
    auto& actions = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions;
    // After the last word, the opponent can only doubt it or pass. Computer players pass.
    const bool canOnlyDoubt = !actions.empty() && actions.back().Is<GameOverWaitingAction>();
    try {
        if (!canOnlyDoubt) return ChooseTurn(GetOrMakeMind(game), game);
    } catch (const std::exception& failure) {
        // The computer player passes, or its opponent would wait forever.
        Log::Error(failure, {{"game_id", game.GameId}});
    }
    auto pass = Make<PassTurnAction>();
    pass->UserId = game.CurrentPlayerId;
    return pass;
}

void LearnFromResult(const GameDetailDto& game) {
    for (auto& player : game.Players) {
        // Taking the mind out lets it learn at most once: a second call for the same game finds
        // nothing. Players without a mind are passed over.
        auto endedMind = minds.extract({game.GameId, player->UserId});
        // A mind learns its lead over the best other player: scores of 310, 280 and 250 give 30,
        // -30 and -60.
        int bestOther = 0;
        for (auto& other : game.Players) bestOther = std::max(bestOther, other == player ? 0 : other->Score);
        if (endedMind) endedMind.mapped()->EndGame(player->Score - bestOther);
    }
}

}
