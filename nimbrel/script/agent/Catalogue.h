#pragma once

#include "runtimes/tree/format/Value.h"

// The words in which Catalogue.def is written. The asset builder reads it too, so nothing here needs the engine.
namespace kiv {

inline constexpr const char* kAgentType = "kiv::KivBehaviacTree";
/// Where a tree is looked for that does not lie directly on the search paths.
inline constexpr const char* kTreeFolder = "Trovik_BT";

class KivBehaviacTree;

using Status = behaviac::EBTStatus;
using String = std::string;

// In a tree file all of these are texts.

/// Used as it stands.
using Text = const std::string&;
/// The script key of a node.
using Key = Text;
/// The name of a tree file.
using TreeName = Text;

/// The id of the calling block, which the step and its errors are reported with.
struct Block {};
/// The path of a sub-file, "outer::inner": the method's nodes, timelines and trees are then those of that file.
struct Path {};

/// A text that the script keeps, or the name under which it keeps something. The call is refused while the scripts keep
/// too much.
struct Kept : std::string {};

/// The name of a text stored with `storageTemporaryVariablesString`. The rule gets that text.
struct TextVar : std::string {};

/// The name of a number stored with `storageTemporaryVariables`, which is read when the rule uses it.
struct NumberVar {
    const KivBehaviacTree& agent;
    Text name;

    operator float() const;
};

} // namespace kiv
