// The base class of the cards in the home lobby's carousel, and the service that lists them. Each card offers
// an event, a promotion or a way to play.
#pragma once
#include "base/enum_names.h"
#include "base/order.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"
#include "framework/mvvm/view_interfaces.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

class EventCardBase : public ModelBase, public IViewTemplateModel {
public:
    enum class ViewTemplate : int32_t {
        DYNAMIC_CONTENT = 0,
        MOTD = 1,
        ARENA = 2,
        DUELS = 3,
        RECOMMENDED = 4,
        MATCH_ME_CARD = 5,
        QUEST = 6,
        REWARDED_INVITE = 8,
        ADDRESS_BOOK = 9,
        GAUNTLET = 10,
        LEXARO_MASTERS = 11,
        ADVENTURES = 12,
        SHOWDOWN = 13,
        LIVEPVP_ONLINE_NOW = 14,
        MATCH_ME_LIVE = 15,
        MULTIPLAYER = 16,
        REENGAGED = 17,
    };

    Text Id;  // unique among the cards with the same template
    GameMode Mode;
    ::Lexaro::GameType GameType;
    int SortIndex, SecondarySortIndex = 0;
    ViewTemplate Template;

    EventCardBase(Text id, GameMode mode, ::Lexaro::GameType gameType, int sortIndex, ViewTemplate view)
        : Id(std::move(id)), Mode(mode), GameType(gameType), SortIndex(sortIndex), Template(view) {}

    virtual int CompareTo(const EventCardBase& other) const {
        auto key = [](const EventCardBase& c) {
            return std::tie(c.SortIndex, c.SecondarySortIndex, c.Template, c.Id);
        };
        return Sign(key(*this) <=> key(other));
    }
    bool Equals(const EventCardBase& other) const {
        return Id == other.Id && Template == other.Template && Mode == other.Mode;
    }
    bool EqualsExceptGameMode(const EventCardBase& other) const {
        return Id == other.Id && Template == other.Template && Mode != other.Mode;
    }
    int ViewTemplateValue() const override { return int(Template); }

    void Dispose() override {
        _modelConnection.End();
        ModelBase::Dispose();
    }

protected:
    // From now on, a change of the model is also a change of the card.
    void ListenTo(ModelBase& model) {
        _modelConnection = model.OnChange([this] { RaiseChange(); });
    }

private:
    Connection _modelConnection;
};
ENUM_NAMES(EventCardBase::ViewTemplate, DYNAMIC_CONTENT, MOTD, ARENA, DUELS, RECOMMENDED, MATCH_ME_CARD,
    QUEST, REWARDED_INVITE, ADDRESS_BOOK, GAUNTLET, LEXARO_MASTERS, ADVENTURES, SHOWDOWN, LIVEPVP_ONLINE_NOW,
    MATCH_ME_LIVE, MULTIPLAYER, REENGAGED)

using EventCards = std::vector<Ref<EventCardBase>>;

struct EventCardEvent : SingletonEvent<EventCardEvent> {};  // there is a new list of cards
struct EventCardSortEvent : SingletonEvent<EventCardSortEvent> {};  // the order may have changed

class IEventCardService : public virtual IBaseService {
public:
    virtual const EventCards& Cache() const = 0;  // the current cards, in their order
    virtual void Refresh() = 0;  // leads to a new list and an EventCardEvent
};

}
