/*
 * Loads a still picture later on the main thread, unless the player is gone by then, and raises a
 * signal with the outcome.
 */
#include "engine/video_player.h"

namespace Engine {

void VideoPlayer::Prepare() {
    MainThread::Post([weak = Weak(this)] {
        auto* player = weak.Get();
        if (!player) return;
        std::filesystem::path film = player->url->Str();
        std::error_code none;
        bool isPng = std::filesystem::exists(film.replace_extension(".png"), none);
        try {
            // `film` already ends with .png here.
            player->_texture = Texture::Load(isPng ? film : film.replace_extension(".jpg"));
        } catch (const Exception& e) {
            return player->failed.Raise(e.Message());
        }
        player->prepared.Raise();
    });
}

}
