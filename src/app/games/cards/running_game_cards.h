// The providers that make a card for each of the player's games.
#pragma once
#include "app/games/cards/game_card_data_service.h"

namespace Lexaro {

struct GameDetailDto;

class RunningGameCardProvider : public BaseGameCardData {
public:
    void Init() override;

protected:
    using Game = const Ref<GameDetailDto>&;

    RunningGameCardProvider(GameCardDataService& list, GameCardTemplates kind);

    // Asked again on each load and update, but not in the constructor, where a pure virtual method
    // can't be called yet.
    virtual bool IsVisible() const = 0;
    // An override must keep these conditions, because MakeCard reads the player's own entry
    // without a check.
    virtual bool BelongsInList(Game game) const;
    // Called only for games that BelongsInList has accepted. The result goes straight into the
    // cache and mustn't be null.
    virtual Ref<RunningGameCard> MakeCard(Game game) const = 0;

    static void FillCard(RunningGameCard& card, Game game, bool isChallenge);  // fills in what all games have

private:
    void AddCards(const std::vector<Ref<GameDetailDto>>& games);
    Ref<RunningGameCard> FindCard(Text RunningGameCard::* key, const Text& value) const;

    // Marks this provider's cards in the shared cache: only cards with this template are replaced
    // or found.
    const GameCardTemplates _kind;
};

// Games against one opponent.
class LivePvpGameCardData : public RunningGameCardProvider {
public:
    // Another kind lets a derived provider reuse these rules for cards with its own template.
    explicit LivePvpGameCardData(GameCardDataService& list, GameCardTemplates kind = GameCardTemplates::PVP);

protected:
    bool IsVisible() const override { return _list.Config().ShowPVP(); }
    bool BelongsInList(Game game) const override;
    Ref<RunningGameCard> MakeCard(Game game) const override;

    static void FillPvpCard(const Ref<PvPGameCard>& card, Game game);
};

// Games against two or three opponents.
class MultiplayerGameCardData final : public RunningGameCardProvider {
public:
    explicit MultiplayerGameCardData(GameCardDataService& list);

private:
    bool IsVisible() const override;
    bool BelongsInList(Game game) const override;
    Ref<RunningGameCard> MakeCard(Game game) const override;
};

}
