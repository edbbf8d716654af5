/*
 * Plays a game on a client's and a server's copy at once and throws as soon as the two differ or a
 * rule is broken. Start sets up both copies; from then on each action goes through
 * ApplyToBothGames, which records it, applies it to either copy and runs the checks. Spoiled
 * actions are tried on further copies, so the match goes on undisturbed. Play catches the
 * exception and turns it into the report's error text.
 */
#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/mode_rules.h"
#include "rules/modes/new_game.h"
#include "rules/modes/self_play/table.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/posted_actions.h"
#include "rules/play/rack_tiles.h"
#include "wire/serializers.h"

namespace Lexaro::SelfPlay {

// The count is raised before it is compared, so 399 actions pass and the 400th ends the game with
// an error.
static constexpr int MaxActions = 400;

// Seats beyond the number of opponents wrap around: with two opponents, seats 0 and 2 belong to
// the first and seats 1 and 3 to the second. There must be at least one opponent, because the seat
// is divided by their number.
Ref<CompleteTurnActionBase> Table::ChooseTurn() {
    const size_t seat = size_t(std::ranges::find(game->Players, game->CurrentPlayerId, [](auto& player) {
        return player->UserId;
    }) - game->Players.begin());
    Ref<CompleteTurnActionBase> turn;
    MeasureTime("an opponent's answer",
        [&] { turn = Lexaro::ChooseTurn(*_opponents[seat % _opponents.size()], *game, random); });
    return turn;
}

// ---- Client and server ----

void Table::Start(Ref<GameDetailDto> newGame) {
    game = std::move(newGame);
    report.game = game;
    // The game begins a day earlier, because the server refuses actions that lie in the future.
    game->StartDate = game->StartDate.AddDays(-1);
    _now = game->StartDate;
    // The server's copy is taken after the date was moved, so both have the same start, but before
    // the client's manager runs Init, which can change a game. The server's copy gets its own Init
    // in ApplyOnServer.
    _serverGame = DeepCopy(game);
    manager = std::make_unique<HxGameProgressManager>(game);
    manager->Init(DictionaryManager::ForLocale(locale));
    Check(PostAsServer(MakeStartAction(*game)), "the start was refused");
}

// Builds a new manager for each action, so nothing survives between actions except what is in the
// game itself. An action that the filter refuses returns before Init, so the game is then not
// touched at all.
bool Table::ApplyOnServer(const Ref<GameDetailDto>& serverGame, const Ref<ActionBase>& action, int sender,
    ActionFilter isPosted) const {
    if (isPosted && WhyRefused(*serverGame, *action, sender, isPosted)) return false;
    HxGameProgressManager server(serverGame);
    server.Init(DictionaryManager::ForLocale(locale));
    return server.ProcessAction(action);
}

bool Table::Post(const Ref<ActionBase>& action, int userId) {
    action->UserId = userId ? userId : game->CurrentPlayerId;
    return ApplyToBothGames(action, _isPosted);
}

bool Table::PostAsServer(const Ref<ActionBase>& action) {
    action->UserId = game->CurrentPlayerId;
    return ApplyToBothGames(action, nullptr);
}

bool Table::ApplyToBothGames(const Ref<ActionBase>& action, ActionFilter isPosted) {
    ++_actionCount;
    Check(_actionCount < MaxActions, "it does not end");
    action->Id = Concat(_actionCount);
    action->TurnDate = _now;
    // The rules may change an action while they apply it. This copy keeps the action as it was
    // sent, with its user, id and time, and is what the server's side and the later checks work
    // from.
    const auto original = report.postedActions.emplace_back(DeepCopy(action));
    // Bad input is tried before the real action is applied, while the game is still in the state
    // for which the action was made. The choice comes from the seeded generator, so a seed tries
    // the same actions again.
    if (isPosted && OneIn(10)) {
        CheckSpoiledActions(original);
        CheckForeignActions();
    }

    const bool isAccepted = manager->ProcessAction(action);
    GetParcel<GameRulesDataParcel>(game->Data)->Events.clear();
    // A refusal is no error here as long as both sides refuse. The server gets a new copy of the
    // original, not the object that the client's rules have just worked on.
    Check(ApplyOnServer(_serverGame, DeepCopy(original), original->UserId, isPosted) == isAccepted,
        "client and server judge an action differently");
    _serverGame = DeepCopy(_serverGame);  // keeps only what the server would store
    // The client's game is copied for the comparison, too, so that both sides lack whatever a copy
    // leaves out.
    CheckSame(_serverGame, DeepCopy(game), "client and server have different games");
    if (isPosted && !action->StopPropagation && OneIn(10)) {
        CheckRefused(original, original->UserId, "sent twice");
    }
    CheckScores();
    CheckTiles();
    return isAccepted;
}

// The change runs twice, once for each copy, so it must do the same both times. If it drew a
// random number or counted its calls, the next action would find the copies different.
void Table::ChangeBothGames(Callee<void(GameDetailDto&)> change) {
    change(*game);
    change(*_serverGame);
}

// ---- Bad input ----

void Table::CheckRefused(const Ref<ActionBase>& action, int sender, std::string_view what) const {
    auto triedGame = DeepCopy(_serverGame);
    auto untouchedGame = DeepCopy(_serverGame);
    // Init already changes some games, for example their clocks, so both copies need it.
    HxGameProgressManager(untouchedGame).Init(DictionaryManager::ForLocale(locale));
    HxGameProgressManager(triedGame).Init(DictionaryManager::ForLocale(locale));
    // The rules refuse an action by returning false, by stopping it or by throwing a CommonException.
    bool isRefused = true;
    // The result starts as true, so a CommonException counts as a refusal. Any other exception
    // leaves this method and ends the game as an error.
    try {
        isRefused = !ApplyOnServer(triedGame, action, sender, _isPosted) || action->StopPropagation;
    } catch (const CommonException&) {}
    Check(isRefused, Concat("a ", action->recordType().Name(), " ", what, " was accepted"));
    // A refusal must leave no trace, even if the rules threw halfway through their work.
    CheckSame(
        triedGame, untouchedGame, Concat("a ", action->recordType().Name(), " ", what, " changed the game"));
}

void Table::CheckSpoiledActions(const Ref<ActionBase>& action) {
    // Changes a copy of a sound action and checks that the server refuses it. Skips an action that is null.
    auto spoil = [&]<class A>(const Ref<A>& validAction, std::string_view what, auto change) {
        if (!validAction) return;
        // Each try starts from a new copy, so the faults don't add up and the refusal is due to
        // this one change.
        auto spoiled = DeepCopy(validAction);
        change(*spoiled);
        CheckRefused(spoiled, spoiled->UserId, what);
        ++report.occurrences[Concat("refused: ", what)];
    };
    // The action names one user but comes from another: for Player1 the action says 11 and the
    // sender is 12.
    CheckRefused(DeepCopy(action), action->UserId + 1, "in another's name");
    // The game begins a day before its given start date, so one day more would only reach that
    // date. Two days lead a day past it.
    spoil(action, "from the future", [](auto& early) { early.TurnDate = early.TurnDate.AddDays(2); });
    spoil(action.As<CompleteTurnActionBase>(), "out of turn",
        [&](auto& turn) { turn.UserId = turn.UserId == Player1 ? Player2 : Player1; });

    // If a turn comes too late, the rules don't look at its tiles.
    auto limit = GetParcel<TimeLimitDataParcel>(game->Data);
    auto blitz = GetParcel<BlitzTimerDataParcel>(game->Data);
    // Either parcel may be absent. A time limit that expires exactly now already counts as too
    // late.
    if ((limit && limit->Expiration <= _now) || (blitz && blitz->CurrentTurnExpiration <= _now)) return;

    auto play = action.As<PlayTilesAction>();
    spoil(play, "without tiles", [](auto& play) { play.Tiles.clear(); });
    spoil(play, "with an unknown letter", [](auto& play) { play.Tiles[0]->Flags = 0x7F; });
    spoil(play, "beside the board", [](auto& play) { play.Tiles[0]->BoardIndex = 60'000; });
    spoil(play, "on no square", [](auto& play) { play.Tiles[0]->BoardIndex = std::nullopt; });
    spoil(play, "with a tile twice", [](auto& play) { play.Tiles.push_back(play.Tiles[0]); });
    // Fills the list with copies of its first tile until it has one tile more than a rack can
    // hold. An action without tiles makes at(0) throw, which ends the game as an error.
    spoil(action.As<SwapTilesAction>(), "with more than a rack",
        [](auto& swap) { swap.Tiles.resize(BoardLayout::RACK_TILE_MAX + 1, swap.Tiles.at(0)); });
    spoil(action.As<SwapTilesBoostAction>(), "with more than a rack",
        [](auto& swap) { swap.Tiles.resize(BoardLayout::RACK_TILE_MAX + 1, swap.Tiles.at(0)); });
    spoil(action.As<BlankTileBoostAction>(), "with an unknown letter",
        [](auto& blank) { blank.Tile->Flags = 0x7F; });
    auto submit = action.As<WordSubmitAction>();
    spoil(submit, "without tiles", [](auto& submit) { submit.SelectedIndices.clear(); });
    // Tries an index on either side of the board's range: one before the first square and one far
    // behind the last.
    for (int index : {-1, 1'000'000}) {
        spoil(submit, "beside the board", [&](auto& submit) { submit.SelectedIndices[0] = index; });
    }
}

// Checks that the server refuses every kind of action that this mode's clients don't send.
void Table::CheckForeignActions() const {
    // The types come from the registry of records, so a new kind of action is tried without a
    // change here. The actions are empty except for user and time, and they are only judged, not
    // applied.
    for (auto* type : RecordType::All()) {
        if (type->IsAbstract() || !type->DerivesFrom(ActionBase::record)) continue;
        auto action = type->New().As<ActionBase>();
        action->UserId = _serverGame->CurrentPlayerId;
        action->TurnDate = _now;
        if (!_isPosted(*action)) {
            Check(WhyRefused(*_serverGame, *action, action->UserId, _isPosted) != nullptr,
                Concat("anybody may send a ", type->Name()));
        }
    }
}

// ---- What must hold ----

void Table::Check(bool holds, std::string_view error) const {
    if (!holds) throw InvalidOperation(Concat("action ", _actionCount, ": ", error));
}

void Table::CheckSame(
    const Ref<GameDetailDto>& one, const Ref<GameDetailDto>& other, std::string_view error) const {
    if (Equal(one, other)) return;
    const std::string a = ToJson(one);
    const std::string b = ToJson(other);
    // Starts the excerpt up to 60 characters before the first difference, so that the field's name
    // is likely to be in it. A difference at 200 shows characters 140 to 239; one at 20 shows the
    // text from its beginning.
    const size_t excerptStart =
        size_t(std::max<ptrdiff_t>(0, std::ranges::mismatch(a, b).in1 - a.begin() - 60));
    Check(false, Concat(error, ": ", a.substr(excerptStart, 100), " and ", b.substr(excerptStart, 100)));
}

// A player's score is the sum of the points won. It doesn't include penalties: only the actions have them.
void Table::CheckScores() const {
    auto rules = GetParcel<GameRulesDataParcel>(game->Data);
    auto classic = rules.As<ClassicLexaroDataParcel>();
    for (auto& player : game->Players) {
        // The offset for tiles left on the rack belongs to no action, so the sum starts with it,
        // but only in a classic game that is over.
        int sum = classic && game->IsGameOver() ? PlayerOf(*classic, player->UserId)->RackTilesOffset : 0;
        for (auto& action : rules->Actions) {
            // Negative scores are left out, except for a reverted turn, which takes points back.
            // Turns of 20 and -5 and a revert of -20 give 20 - 20 = 0. In a game with one player
            // all actions count for that player, whoever is named in them.
            const bool counts = action->Score() > 0 || action.Is<RevertLastTurnAction>();
            if (counts && (action->UserId == player->UserId || game->Players.size() == 1)) {
                sum += action->Score();
            }
        }
        Check(player->Score == sum,
            Concat("player ", player->UserId, " has ", player->Score, " points instead of ", sum));
    }
}

// The bag, the racks and the board must together have the tiles of a full bag and the bought blanks.
void Table::CheckTiles() const {
    auto classic = GetParcel<ClassicLexaroDataParcel>(game->Data);
    if (!classic) return;
    std::array<int, 32> surplus{};  // surplus tiles, by letter id
    // The list holds pairs of letter id and number of copies: 1, 9, 2, 4 means nine tiles of
    // letter 1 and four of letter 2.
    auto countTiles = [&](const TileBagState& bag, int sign) {
        auto letters = bag.AvailableTiles();
        for (size_t i = 0; i < letters.size(); i += 2) surplus[letters[i]] += sign * letters[i + 1];
    };
    countTiles(*classic->TileBag, 1);
    // Subtracts the full bag, so each letter starts below zero by the tiles that have left the
    // bag. If 5 of 9 copies remain, the surplus is -4, and the racks and the board must make up
    // for these four.
    countTiles(*classic->BoardLayout->TileBagState, -1);
    for (auto& player : classic->Players) {
        auto& rack = player.As<LexaroPlayerStateDataParcel>()->Rack;
        Check(rack.size() <= BoardLayout::RACK_TILE_MAX, "a rack is too full");
        for (auto& letter : rack) ++surplus[*CharacterMappings::LetterId(locale, letter)];
    }
    // A blank on the board counts as id 0, not as the letter it stands for, because it left the
    // bag as a blank.
    for (auto& tile : classic->BoardState->Tiles()) ++surplus[tile->IsBlank ? 0 : tile->GetCharacterCode()];
    for (auto& action : classic->Actions) surplus[0] -= action.Is<BlankTileBoostAction>();
    const bool canReturn = ModeRules::TilesComeBack(game->GameMode);
    // In modes where tiles come back there may be more tiles than in a full bag, but a missing
    // tile is an error in all modes.
    Check(std::ranges::all_of(surplus, [&](int copies) { return copies == 0 || (canReturn && copies > 0); }),
        "a tile came or went");
}

void Table::CheckEnd() {
    Check(game->IsGameOver(), "the game is not over");
    // So far the copies were compared as objects. This also compares what is written when they are
    // serialized.
    Check(Serializers().Serialize(*game) == Serializers().Serialize(*_serverGame),
        "client and server write different games");
    auto late = Make<PassTurnAction>();
    late->UserId = game->CurrentPlayerId;
    CheckRefused(late, late->UserId, "after the end");
    if (game->Status == GameStatus::Won) {
        Check(std::ranges::count(
                  game->Players, game->WinningPlayerId, [](auto& player) { return player->UserId; }) == 1,
            "no player has won");
    }
    // This is reached only if the checks above hold, so a broken game adds neither its end nor its
    // stored actions to the counts.
    ++report.occurrences[Concat("end: ", EnumName(game->GameOverReason))];
    for (auto& action : GetParcel<GameRulesDataParcel>(game->Data)->Actions) {
        ++report.occurrences[action->recordType().Name()];
    }
}

// Measures the processor time of this thread, so waiting and the work of other threads don't
// count. If the work throws, no time is recorded.
void Table::MeasureTime(const std::string& what, Callee<void()> work) {
    auto usedMilliseconds = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        // For example, 2 seconds and 500,000,000 nanoseconds give 2000 + 500 = 2500 milliseconds.
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    };
    const double millisecondsBefore = usedMilliseconds();
    work();
    report.maxMilliseconds[what] =
        std::max(report.maxMilliseconds[what], usedMilliseconds() - millisecondsBefore);
}

// ---- A game ----

std::vector<std::string_view> Modes() {
    std::vector<std::string_view> names;
    for (auto& mode : AllModes()) names.push_back(mode.name);
    return names;
}

Report Play(std::string_view name, GameLocale locale, int seed, std::span<const Opponent> opponents) {
    // The result is compared with the end from another call, so AllModes must return the same
    // array each time. An unknown name throws to the caller, while an error during the game ends
    // up in the report.
    auto mode = std::ranges::find(AllModes(), name, &Mode::name);
    if (mode == AllModes().end()) {
        throw InvalidArgument(Concat("There is no mode ", name, ", only ", Join(Modes(), " ")));
    }
    // Some opponents use the thread's own generator.
    ThreadSafeRandom::Random() = GeneralRandom(seed);
    Table table(locale, seed, opponents, mode->isPosted);
    try {
        mode->play(table);
        table.CheckEnd();
    } catch (const std::exception& e) {
        table.report.error = e.what();
    }
    // The report is a member of the table, so without the move it would be copied.
    return std::move(table.report);
}

}
