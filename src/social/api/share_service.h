// Offers pictures of a match to be sent to others. Each call opens a popup.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Engine {
class Texture;
}

namespace Lexaro {

struct LexaroTurnData;

class IShareService : public virtual IBaseService {
public:
    virtual bool IsAvailable() const { return false; }  // on this device
    virtual void ShareMyBoard(const Ref<Texture>& /*board*/, const Ref<Texture>& /*rack*/) {}
    virtual void ShareBigWord(const Ref<Texture>& /*board*/, const Ref<LexaroTurnData>& /*turn*/) {}
    virtual void ShareSummary(const Ref<Texture>& /*board*/, bool /*isDuel*/) {}
    virtual void ShareCompletedCollection(const Ref<Texture>& /*album*/, const Text& /*name*/) {}
};

}
