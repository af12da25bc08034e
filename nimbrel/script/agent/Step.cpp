/*
 * Finds nodes and players in the sub-file if setPath was called, else in the agent's own file. The
 * node lookups share one error record, which the step hands to the agent at its end.
 */
#include "nimbrel/script/agent/Step.h"

#include "runtimes/skeleton/Spine.h"

namespace kiv {

// Reads the variable anew at each conversion, so rules convert once into a local.
NumberVar::operator float() const {
    return agent.getLocalTreeFloat(name);
}

// Keeps only a view: the text must outlive the step, whose destructor still uses it.
void Step::beginBlock(Text id) {
    _block = id;
    agent.onTreeStepStart(id);
}

nimbrel::KIVAnimationManager* Step::player() const {
    return _path ? host.getSubKIVAnimationManager(*_path) : host.getKIVAnimationManager();
}

engine::Node* Step::node(Key key) {
    return _path ? host.getSubkivNodeByKey(*_path, key, error) : host.getNodeByKey(key, error);
}

engine::Control* Step::control(Key key) {
    return _path ? host.getSubkivControlByKey(*_path, key, error) : host.getControlByKey(key, error);
}

skeleton::SkeletonNode* Step::spine(Key key) {
    return _path ? host.getSubkivSpineByKey(*_path, key, error) : host.getSpineByKey(key, error);
}

skeleton::SkeletonNode* Step::spine4(Key key) {
    return _path ? host.getSubkivSpine4ByKey(*_path, key, error) : host.getSpine4ByKey(key, error);
}

} // namespace kiv
