#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Loads plain layers; the base of nearly all loaders of the game.
class LayerLoader : public NodeLoader {
public:
    static LayerLoader* create();

protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
};

/// A loader that differs from `Base` only in the class it creates: `using FooLoader = nimbrel::LoaderOf<Foo>;`
template <class T, class Base = LayerLoader>
class LoaderOf : public Base {
public:
    static LoaderOf* create() { return engine::create<LoaderOf>(); }

protected:
    engine::Node* createNode(engine::Node* /*parent*/, KIVReader& /*reader*/) override { return engine::create<T>(); }
};

} // namespace nimbrel
