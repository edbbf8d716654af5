// Shows the still picture that comes with a film: a file of its name with the ending .png or .jpg.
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
    void Prepare();  // answers by one of the signals, in the next frame at the latest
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
