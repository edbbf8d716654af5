// The store of the device's maker, where things cost real money. On a desktop the development store stands in.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

class IIAPService : public virtual IBaseService {
public:
    virtual bool ErrorAtInitialize() const { return true; }
    virtual Text GetIsoCode() const { return nullptr; }       // of its prices' currency, once they are known
    virtual bool IsDollarCurrency() const { return false; }  // they are written in plain dollars
    virtual void RestoreTransaction(Answer<bool>) {}
};

}
