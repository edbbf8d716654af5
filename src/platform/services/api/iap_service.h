// The store of the device's maker, where things cost real money. On a desktop the development store stands in.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

class IIAPService : public virtual IBaseService {
public:
    virtual bool ErrorAtInitialize() const = 0;
    virtual Text GetIsoCode() const = 0;  // of its prices' currency, once they are known
    virtual bool IsDollarCurrency() const = 0;  // they are written in plain dollars
    virtual bool CanRestore() const = 0;  // it may know of purchases that last
    virtual void RestoreTransaction(Answer<bool>) = 0;
};

}
