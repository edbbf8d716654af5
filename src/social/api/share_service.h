// Shows others what the player is proud of, with his link into the game. Each call but the last two opens a popup first.
#pragma once
#include "framework/mvvm/base_service.h"
#include "social/api/rewarded_invites_service.h"

namespace Engine {
class Texture;
}

namespace Lexaro {

struct LexaroTurnData;
struct ScoreMeterModel;

class IShareService : public virtual IBaseService {
public:
    virtual bool IsAvailable() const { return false; }  // on this device
    virtual void ShareMyBoard(const Ref<Texture>& /*board*/, const Ref<Texture>& /*rack*/) {}
    virtual void ShareBigWord(const Ref<Texture>& /*board*/, const Ref<LexaroTurnData>& /*turn*/) {}
    virtual void ShareSummary(const Ref<Texture>& /*board*/, bool /*isDuel*/) {}
    virtual void ShareScore(const Ref<ScoreMeterModel>&) {}
    virtual void ShareCompletedCollection(const Ref<Texture>& /*album*/, const Text& /*name*/) {}
    virtual void ShareProfile() {}
    virtual void ShareLink(ShareApplication) {}
};

}
