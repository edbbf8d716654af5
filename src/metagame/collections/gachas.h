// The two ways to exchange coins for tiles: album coins draw a random tile, master coins buy a choice.
#pragma once
#include "metagame/api/records/gacha.h"
#include "metagame/collections/album_models.h"
#include "metagame/collections/requests.h"
#include "platform/foundation/api/endpoint.h"

namespace Lexaro {

class AlbumsController;

struct GachaPrize {
    Text Tile;  // empty if the draw has failed
    int MasterCoins = 0;  // given instead of a tile that the player has already
    bool IsNew = true;  // false if the player has the tile already
};

// Exchanges an album's coins for a random tile of the album.
class CardCollectionsGachaController {
public:
    Routine Load();
    bool IsInitialized() const { return !_events.Empty(); }
    Awaited<GachaPrize> ClaimThemedCoinGatcha(const AlbumModel& album);
    // How often popups have asked for a draw, by the key of the gacha. A popup that waits for the draw of an
    // earlier one counts, too.
    std::map<Text, int> RequestCounts;

private:
    Routine SendDraw(TypedRequest<GachaResultDto> request, Answer<GachaPrize> callback);

    OrderedMap<Text, Ref<CardCollectionsGachaEventDto>> _events;
    SharedRequests<GachaPrize> _draws;
    Routines _routines;
};

// A choice of tiles that the player has paid for. The server keeps it until the player has chosen.
struct MasterCoinDrawModel : ModelBase {
    Text GachaId;
    std::vector<Text> LootResultOptions;
    int ReRollNumber = 0;
    bool CanReRoll = false;

    bool HasData() const { return !GachaId.Empty(); }
    void Update(Text gachaId, std::vector<Text> options, int reRollNumber, bool canReRoll);
};

// Exchanges master coins for a choice among tiles that no running album offers.
class MasterCoinsCollectionGachaController {
public:
    MasterCoinsCollectionGachaController();
    const Ref<MasterCoinDrawModel> DrawModel = Make<MasterCoinDrawModel>();

    Routine Load(AlbumsController* albums);
    bool IsInitialized() const { return bool(_dto); }
    Ref<HarbixCostModel> GetRerollCost() const;  // only while DrawModel has a choice

    // Draws the tiles for a choice. If there is a choice already, the player pays for other tiles.
    Awaited<bool> DrawTiles();
    // Returns the key of the tile that the player gets, or null after a failure. If an earlier call still
    // waits for the server, this is the tile of that call.
    Awaited<Text> SelectTile(const Text& commodityKey);

private:
    Routine LoadPendingChoice();
    Routine SendDraw(Answer<bool> done);
    Routine SendPick(Text commodityKey, Answer<Text> done);

    Ref<MasterGachaDto> _dto;
    SharedRequests<bool> _draws;
    SharedRequests<Text> _picks;
    Routines _routines;
    Connection _connectivityChanges;
};

}
