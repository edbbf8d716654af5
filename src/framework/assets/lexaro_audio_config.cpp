/*
 * Plays sounds that are chosen by an enum value instead of by name. Both public methods take the
 * same path: the matching NameOf turns the value into the name of a sound, and PlayNamed passes it
 * to the audio service with the delay. A value without a name, such as NotSet, stays silent.
 */
#include "framework/assets/api/lexaro_audio_config.h"

#include "framework/assets/api/audio_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

static const char* NameOf(LexaroAudioType type) {
    switch (type) {
        case LexaroAudioType::NotSet: return nullptr;
        case LexaroAudioType::ValidWord: return "validword";
        case LexaroAudioType::InvalidWord: return "invalidword";
        case LexaroAudioType::ScatterPickup: return "scatterpickup";
        case LexaroAudioType::RecallTiles: return "recalltiles";
        case LexaroAudioType::ShuffleTiles: return "shuffletiles";
        case LexaroAudioType::TileDrop: return "tiledrop";
        case LexaroAudioType::TilePickup: return "tilepickup";
        case LexaroAudioType::NewTile: return "tile_new";
        case LexaroAudioType::OpponentTile: return "opponent_played_word";
        case LexaroAudioType::Purchase: return "coin_bag_ring_gemstone_item_12";
        case LexaroAudioType::TileTransfer: return "lexaro_endgame_tilepoint_transfer";
    }
    // Without a default case, compilers can warn when a new enumerator has no name here. A number
    // outside the enum ends up at this line.
    return nullptr;
}
static const char* NameOf(LexaroButtonAudioType type) {
    switch (type) {
        case LexaroButtonAudioType::NotSet: return nullptr;
        case LexaroButtonAudioType::ButtonClick: return "click";
        case LexaroButtonAudioType::FooterNav: return "footernav";
    }
    return nullptr;
}

static void PlayNamed(const char* name, float delay) {
    // Without an audio service the sound is dropped, not kept for later.
    if (!name || !CommonServiceFactory::ServiceRegistered<IAudioService>()) return;
    Service<IAudioService>()->PlayCachedSound(name, {.Delay = delay});
}

void LexaroAudioConfig::PlaySound(LexaroAudioType type, float delay) {
    PlayNamed(NameOf(type), delay);
}
void LexaroAudioConfig::PlayButtonSound(LexaroButtonAudioType type, float delay) {
    PlayNamed(NameOf(type), delay);
}

}
