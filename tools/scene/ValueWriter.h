#pragma once

#include "nimbrel/schema/nimbrel_info.pb.h"
#include "tools/scene/NodeClasses.h"
#include "tools/scene/SceneCompiler.h"

#include <map>

namespace tools {

/// A member or handler as "[owner:|event:|none:]name" gives it.
struct Binding {
    nimbrel::TargetType target;
    std::string name;
};
Binding toBinding(const std::string& text);

NimbrelInfo::Position toPosition(const std::string& text);
NimbrelInfo::Wise toSoundEvent(const std::string& text);

/// Turns the texts of properties into the values of one scene file. Keeps the file's string table, and notes what the
/// values refer to.
class ValueWriter {
public:
    explicit ValueWriter(NimbrelInfo::KivFile& file);

    /// The index of a text in the string table.
    int intern(const std::string& text);

    NimbrelInfo::Value write(const PropertySpec& spec, const std::string& text, const Location& where);

    const std::vector<Reference>& references() const { return _references; }

private:
    void fill(NimbrelInfo::Value& value, const PropertySpec& spec, const std::string& text);
    void fillHandler(NimbrelInfo::Value& value, nimbrel::PropertyType type, const std::string& text);
    void fillLocalized(NimbrelInfo::Value& value, nimbrel::PropertyType type, const std::string& text);
    NimbrelInfo::SpriteFrame frame(const PropertySpec& spec, const std::string& text);
    int refer(Reference::Kind kind, const std::string& name);

    NimbrelInfo::KivFile& _file;
    std::map<std::string, int> _indexes;
    std::vector<Reference> _references;
    Location _where;
};

} // namespace tools
