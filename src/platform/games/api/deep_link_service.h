// Leads to places in the client, one after the other.
#pragma once
#include "base/value.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "platform/games/api/deep_link_route.h"

namespace Lexaro {

struct DeepLinkActivatedDomainEvent {
    Ref<DeepLinkRoute> Route;
};
struct DeepLinkProcessedEvent {
    Ref<DeepLinkRoute> Route;
};

class IDeepLinkService : public virtual IBaseService {
public:
    // Links wait until the client can follow them: it starts paused.
    virtual void SetPaused(bool paused) = 0;
    virtual bool HasPending() const = 0;  // one waits, or has not been used up
    virtual Ref<DeepLinkRoute> GetDeepLink() = 0;  // the present one, while it has arguments
    virtual Ref<DeepLinkRoute> PeekQueue() const = 0;  // the next
    virtual void Remove(const DeepLinkRoute& link) = 0;  // somebody else follows it
    virtual Value::Map TakeLastRef() = 0;  // what has led the player here, told once

    // GenerateDeepLink(TopLevelRoute::GAME, gameId, "CHAT")
    template <class... Parts>
    Ref<DeepLinkRoute> GenerateDeepLink(const Parts&... parts) {
        return Activate(FormatDeepLink(nullptr, parts...), false);
    }
    template <class... Parts>
    static Text FormatDeepLink(const Text& trackingId, const Parts&... parts) {
        std::string link;
        ((link += link.empty() ? "" : "/", link += Part(parts)), ...);
        return trackingId.Empty() ? link : link + "?tps_id=" + trackingId.Str();
    }

protected:
    virtual Ref<DeepLinkRoute> Activate(const Text& route, bool isNative) = 0;

private:
    template <class P>
    static std::string Part(const P& part) {
        if constexpr (NamedEnum<P>) {
            return EnumName(part).Str();
        } else {
            return Concat(part);
        }
    }
};

}
