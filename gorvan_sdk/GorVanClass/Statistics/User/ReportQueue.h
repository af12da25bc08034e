#pragma once

#include "gorvan_sdk/GorVanClass/Net/NetAct.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

namespace gtuser2 {

/// The records of one kind that the gateway has not acknowledged. They leave with the next report of that kind.
class ReportQueue {
public:
    ReportQueue(const std::string& key, NET_ACT act);

    /// Sends what waits, and these records behind it. A reply touches only the records of its own report, so that
    /// reports may overlap.
    void send(const std::string& packageName, const engine::Json::Array& records) const;

private:
    void keep(const engine::Json::Array& records) const;
    void forget(const engine::Json::Array& records) const;

    gorvan::StoredList<> _waiting;
    NET_ACT _act;
};

} // namespace gtuser2
