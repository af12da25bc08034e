/*
 * Keeps the application constructed last as the current one; destroying an older one leaves it in
 * place.
 */
#include "engine/scene/Application.h"

namespace engine {
namespace {

Application* current = nullptr;

} // namespace

Application* Application::getInstance() {
    return current;
}

Application::Application() {
    current = this;
}

Application::~Application() {
    if (current == this)
        current = nullptr;
}

} // namespace engine
