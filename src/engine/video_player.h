// Stands in for a video player: it shows the still picture that lies beside a video. The picture's file has
// the video's name and ends with .png or .jpg.
#pragma once
#include "engine/component.h"
#include "engine/texture.h"

namespace Engine {

class VideoPlayer : public Component {
public:
    static void Describe(PartFields& f);

    Property<Text> url{this};
    Property<Weak<Component>> audioTarget{this};

    Ref<Texture> Picture() const { return _texture; }
    void Prepare();  // loads the picture; `prepared` or `failed` follows in the next frame at the latest
    void Play() { _playing = true; }
    void Stop() { _playing = false; }
    bool IsPlaying() const { return _playing; }
    Signal<> prepared;
    Signal<Text> failed;

private:
    Ref<Texture> _texture;
    bool _playing = false;
};

}
