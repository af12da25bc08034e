#pragma once

#include "engine/base/Json.h"

namespace ad {

/// A way to derive a price floor from the player's own history; 0 is no floor.
class AdBoundPriceMethod {
public:
    virtual ~AdBoundPriceMethod() = default;
    virtual float getBoundPrice() const = 0;
};

class FIXBoundPrice : public AdBoundPriceMethod {
public:
    explicit FIXBoundPrice(float price) : _price(price) {}
    float getBoundPrice() const override { return _price; }

private:
    float _price;
};

/// Null for an unknown type.
std::unique_ptr<AdBoundPriceMethod> generateBoundPriceMethod(const std::string& type, const engine::Json& config);

} // namespace ad
