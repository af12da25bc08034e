#pragma once

#include "engine/base/Ref.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/PerFormat.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

namespace ad {

/// Knows each format's one object of a class, without holding it.
template <class T>
class FormatRegister {
public:
    /// Returns the object; null for an unknown format.
    static T* enter(AdShowType format, T* object) {
        engine::WeakPtr<T>* place = placeOf(format);
        return place ? (*place = object).get() : nullptr;
    }

    static T* find(AdShowType format) {
        const engine::WeakPtr<T>* place = placeOf(format);
        return place ? place->get() : nullptr;
    }

private:
    static engine::WeakPtr<T>* placeOf(AdShowType format) {
        static auto* places = new PerFormat<engine::WeakPtr<T>>;
        engine::WeakPtr<T>* place = places->find(format);
        QZASSERT(place, "错误, 广告类型未定义");
        return place;
    }
};

} // namespace ad
