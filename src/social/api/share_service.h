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
    virtual bool IsAvailable() const = 0;  // on this device
    virtual void ShareMyBoard(const Ref<Texture>& board, const Ref<Texture>& rack) = 0;
    virtual void ShareBigWord(const Ref<Texture>& board, const Ref<LexaroTurnData>& turn) = 0;
    virtual void ShareSummary(const Ref<Texture>& board, bool isDuel) = 0;
    virtual void ShareScore(const Ref<ScoreMeterModel>&) = 0;
    virtual void ShareCompletedCollection(const Ref<Texture>& album, const Text& name) = 0;
    virtual void ShareProfile() = 0;
    virtual void ShareLink(ShareApplication) = 0;
};

}
