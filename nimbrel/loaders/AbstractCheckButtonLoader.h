#pragma once

#include "nimbrel/loaders/WidgetLoader.h"

namespace nimbrel {

/// The pictures and the selection of a check box.
class AbstractCheckButtonLoader : public WidgetLoader {
protected:
    void onHandlePropTypeFrameSet(const Property& property, const std::vector<FramePath>& frames) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
};

} // namespace nimbrel
