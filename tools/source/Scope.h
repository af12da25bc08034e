#pragma once

#include "tools/source/Element.h"

#include <map>
#include <set>

namespace tools {

/// The names that a place in a source can use: its own and those of the scopes around it.
struct Scope {
    struct Template {
        const Element* definition;
        const Scope* home;
    };

    /// The children that the use of a template gave it, by slot name.
    struct Slots {
        std::map<std::string, std::vector<Element>> content;
        std::set<std::string> filled;
    };

    const Scope* outer = nullptr;
    std::map<std::string, std::string> variables;
    std::map<std::string, Template> templates;
    Slots* slots = nullptr;

    Scope inner() const { return {.outer = this, .slots = slots}; }

    const std::string* findVariable(const std::string& name) const { return find(&Scope::variables, name); }
    const Template* findTemplate(const std::string& tag) const { return find(&Scope::templates, tag); }

private:
    template <typename T>
    const T* find(std::map<std::string, T> Scope::*table, const std::string& name) const {
        for (const Scope* scope = this; scope; scope = scope->outer) {
            if (const auto found = (scope->*table).find(name); found != (scope->*table).end())
                return &found->second;
        }
        return nullptr;
    }
};

} // namespace tools
