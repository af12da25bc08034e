#pragma once

namespace ad::event {

/// The moments at which events are looked at, named as in the event file.
enum class AWESendingTime { update, dayFirstLogin, gameStart, interShow, interShouldShow, adShow };

} // namespace ad::event
