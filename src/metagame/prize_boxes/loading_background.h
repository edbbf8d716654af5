// The background of the loading screen while a chest is fetched: the room in which the chest will open.
#pragma once
#include "engine/template.h"
#include "framework/mvvm/observer.h"
#include "metagame/prize_boxes/prize_box_model.h"

namespace Lexaro {

class PrizeBoxBGBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, PrizeBoxBGBinder, _styleSource); }

private:
    void OnStarted() override;
    Routine ShowBackground(Text styleId);

    ObserverOf<Text> _styleSource;
    Weak<Node> _styleBG;
    Connection _backgroundLoad;
};

}
