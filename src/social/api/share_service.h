// Lets the player share boards, scores and albums as pictures, and a link that invites others to the game.
// The first four functions open a popup that shows what will be shared.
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
    virtual bool IsAvailable() const = 0;  // whether this device supports it
    virtual void ShareMyBoard(const Ref<Texture>& board, const Ref<Texture>& rack) = 0;
    virtual void ShareBigWord(const Ref<Texture>& board, const Ref<LexaroTurnData>& turn) = 0;
    virtual void ShareSummary(const Ref<Texture>& board, bool isDuel) = 0;
    virtual void ShareScore(const Ref<ScoreMeterModel>&) = 0;
    virtual void ShareCompletedCollection(const Ref<Texture>& album, const Text& name) = 0;
    virtual void ShareProfile() = 0;
    virtual void ShareLink(ShareApplication) = 0;
};

}
