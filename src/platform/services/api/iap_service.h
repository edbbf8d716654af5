// The platform's store, which sells things for real money. On a desktop, a development store takes its place.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

class IIAPService : public virtual IBaseService {
public:
    virtual bool ErrorAtInitialize() const = 0;
    virtual Text GetIsoCode() const = 0;  // the currency of the prices; empty until they are known
    virtual bool IsDollarCurrency() const = 0;  // prices are shown with a plain "$"
    virtual bool CanRestore() const = 0;  // whether it can restore earlier purchases
    virtual void RestoreTransaction(Answer<bool>) = 0;
};

}
