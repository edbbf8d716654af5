// Optional interfaces of models and views, for the lists that show them.
#pragma once
#include "framework/mvvm/view_model.h"

namespace Harbix {

// ---- Models ----

// Chooses which of the list's view templates is used for the model.
class IViewTemplateModel {
public:
    virtual ~IViewTemplateModel() = default;
    virtual int ViewTemplateValue() const = 0;
};
class IPersistent {
public:
    virtual ~IPersistent() = default;
    virtual bool IsPersistent() const = 0;  // true: the model's view is kept while it is out of sight
};

// ---- Views ----

class ILockable {
public:
    virtual ~ILockable() = default;
    virtual bool IsLocked() const = 0;
    virtual void SetLock(bool isLocked) = 0;
};
class IPercent {
public:
    virtual ~IPercent() = default;
    // The view's place in a scrolling row: 0 at the left edge, 0.5 in the middle, 1 at the right edge.
    virtual void SetPercent(float percent) = 0;
};

class IPaginableOnLastItem {
public:
    virtual ~IPaginableOnLastItem() = default;
    // The player has scrolled to the end of the list, so the next page can be loaded.
    virtual void OnEnterViewportAsLastItem() = 0;
};

// ---- Lists ----

// Implemented by lists. A view finds its list among the components of the nodes above.
class IViewFactory {
public:
    virtual ~IViewFactory() = default;
    virtual int GetIndex(const Ref<Object>& model) const = 0;  // −1 if the list doesn't contain it
    int GetIndex(const ViewModel<>& view) const { return GetIndex(view.ModelObject()); }
    virtual Ref<Object> GetParentModel() const = 0;  // the model of the view model that owns the list
};

}
