// The two ways from coins to tiles.
#pragma once
#include "metagame/api/records/gacha.h"
#include "metagame/collections/album_models.h"
#include "metagame/collections/requests.h"
#include "platform/foundation/api/endpoint.h"

namespace Lexaro {

class AlbumsController;

struct GachaPrize {
    Text Tile;            // none when the draw has failed
    int MasterCoins = 0;  // that the player gets instead,
    bool IsNew = true;    // when he has the tile already
};

// An album's coins win one of its tiles, by chance.
class CardCollectionsGachaController {
public:
    Routine Load();
    bool IsInitialized() const { return !_events.Empty(); }
    Awaited<GachaPrize> ClaimThemedCoinGatcha(const AlbumModel& album);
    std::map<Text, int> Asked;  // by gacha: how often a page has asked for a draw, be it the same one

private:
    Routine Draw(TypedRequest<GachaResultDto> request, Answer<GachaPrize> callback);

    OrderedMap<Text, Ref<CardCollectionsGachaEventDto>> _events;
    Errands<GachaPrize> _draws;
    Routines _routines;
};

// A choice that the player has paid for. The server keeps it until he has made it.
struct MasterCoinDrawModel : ModelBase {
    Text GachaId;
    std::vector<Text> LootResultOptions;
    int ReRollNumber = 0;
    bool CanReRoll = false;

    bool HasData() const { return !GachaId.Empty(); }
    void Update(Text gachaId, std::vector<Text> options, int reRollNumber, bool canReRoll);
};

// Master coins buy a choice among tiles that no running album offers.
class MasterCoinsCollectionGachaController {
public:
    MasterCoinsCollectionGachaController();
    const Ref<MasterCoinDrawModel> DrawModel = Make<MasterCoinDrawModel>();

    Routine Load(AlbumsController* albums);
    bool IsInitialized() const { return bool(_dto); }
    Ref<HarbixCostModel> GetRerollCost() const;

    Awaited<bool> Claim();  // other tiles, while a choice is pending
    // the one that is his: an earlier choice, if that is still on its way
    Awaited<Text> SelectTile(const Text& commodityKey);

private:
    Routine LoadPending();
    Routine Draw(Answer<bool> done);
    Routine Pick(Text commodityKey, Answer<Text> done);

    Ref<MasterGachaDto> _dto;
    Errands<bool> _draws;
    Errands<Text> _picks;
    Routines _routines;
    Connection _connection;
};

}
