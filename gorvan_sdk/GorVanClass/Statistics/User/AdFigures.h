#pragma once

#include <vector>

namespace gorvan {

/// An amount of money as the gateways take it.
int thousandths(float amount);

/// The 24 counts and worths of the user's ads, in the order that the daily record and the retention report share.
std::vector<int> adFigures();

} // namespace gorvan
