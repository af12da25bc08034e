#pragma once

namespace ad {

/// The front end of the banner.
class AdUtilsBanner {
public:
    virtual ~AdUtilsBanner() = default;

    virtual void setRefreshFacebook(bool refresh) = 0;
};

} // namespace ad
