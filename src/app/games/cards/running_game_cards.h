// The providers that make a card for each of the player's games.
#pragma once
#include "app/games/cards/game_card_data_service.h"

namespace Lexaro {

struct GameDetailDto;

class RunningGameCardData : public BaseGameCardData {
public:
    void Init() override;

protected:
    using Game = const Ref<GameDetailDto>&;

    RunningGameCardData(GameCardDataService& list, GameCardTemplates kind);

    virtual bool IsVisible() const = 0;
    virtual bool Qualifies(Game game) const;
    virtual Ref<RunningGameCard> MakeCard(Game game) const = 0;

    static void Bind(RunningGameCard& card, Game game, bool isChallenge);  // fills in what all games have

private:
    void Add(const std::vector<Ref<GameDetailDto>>& games);
    Ref<RunningGameCard> Find(Text RunningGameCard::* key, const Text& value) const;

    const GameCardTemplates _kind;
};

// Games against one opponent.
class LivePvpGameCardData : public RunningGameCardData {
public:
    explicit LivePvpGameCardData(GameCardDataService& list, GameCardTemplates kind = GameCardTemplates::PVP);

protected:
    bool IsVisible() const override { return _list.Config().ShowPVP(); }
    bool Qualifies(Game game) const override;
    Ref<RunningGameCard> MakeCard(Game game) const override;

    static void BindPvp(const Ref<PvPGameCard>& card, Game game);
};

// Games against two or three opponents.
class MultiplayerGameCardData final : public RunningGameCardData {
public:
    explicit MultiplayerGameCardData(GameCardDataService& list);

private:
    bool IsVisible() const override;
    bool Qualifies(Game game) const override;
    Ref<RunningGameCard> MakeCard(Game game) const override;
};

}
