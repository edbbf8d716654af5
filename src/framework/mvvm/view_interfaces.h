// What views and models may offer to the lists that show them.
#pragma once
#include "framework/mvvm/view_model.h"

namespace Harbix {

// ---- Models ----

// Chooses among the templates of its list.
class IViewTemplateModel {
public:
    virtual ~IViewTemplateModel() = default;
    virtual int ViewTemplateValue() const = 0;
};
class IPersistent {
public:
    virtual ~IPersistent() = default;
    virtual bool IsPersistent() const = 0;  // its view is kept also while it is out of sight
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
    // its place in a row that scrolls: 0 left, 0.5 in the middle, 1 right
    virtual void SetPercent(float percent) = 0;
};

class IPaginableOnLastItem {
public:
    virtual ~IPaginableOnLastItem() = default;
    virtual void OnEnterViewportAsLastItem() = 0;  // scrolled to the end: the next page may come
};

// ---- Lists ----

// Found by a view among the components above it.
class IViewFactory {
public:
    virtual ~IViewFactory() = default;
    virtual int GetIndex(const Ref<Object>& model) const = 0;  // −1 when it is not there
    int GetIndex(const ViewModel<>& view) const { return GetIndex(view.ModelObject()); }
    virtual Ref<Object> GetParentModel() const = 0;  // of the view model that owns the list
};

}
