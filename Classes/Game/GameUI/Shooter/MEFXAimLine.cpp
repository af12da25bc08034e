/*
 * Shows an aim path as dots that creep from place to place. Each update with points works out the
 * places anew, adds dots where there are too few and hides the spare ones, so the pool only grows.
 * One shared fraction moves the dots, and when it wraps, each dot starts again where the one
 * before it was arriving. runBubbleAction relies on the places of the last such update.
 */
#include "Classes/Game/GameUI/Shooter/MEFXAimLine.h"

#include "Classes/Game/GameUI/Shooter/MoveAimLine.h"
#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr float kShortestPiece = 35;
constexpr float kPiecesPerSecond = 2;
constexpr int kDotsAtFirst = 50;

std::vector<Vec2> placesAlong(std::span<const Vec2> points) {
    std::vector<Vec2> places = {points.front()};
    for (size_t i = 1; i < points.size(); ++i) {
        const Vec2 segment = points[i] - points[i - 1];
        // Only whole pieces count: a length of 100 gives two of 50, a length of 40 gives one place
        // 35 along, and less than 35 gives none.
        const int pieces = static_cast<int>(segment.length() / kShortestPiece);
        for (int piece = 1; piece <= pieces; ++piece)
            places.push_back(points[i - 1] +
                             (pieces == 1 ? segment.normalized() * kShortestPiece : segment * piece / pieces));
    }
    return places;
}

} // namespace

MEFXAimLine* MEFXAimLine::Layer() {
    return engine::create<MEFXAimLine>();
}

bool MEFXAimLine::init() {
    // The name must be set first, because addDot makes its sprites from it.
    _frameName = MoveAimLine::frameNameFor(1);
    for (int dot = 0; dot < kDotsAtFirst; ++dot)
        addDot();
    return engine::Layer::init();
}

void MEFXAimLine::addDot() {
    _dots.push_back(Sprite::createWithSpriteFrameName(_frameName));
    _dots.back()->setVisible(false);
    addChild(_dots.back());
}

void MEFXAimLine::setLinePointName(int number) {
    _frameName = MoveAimLine::frameNameFor(number);
    for (Sprite* dot : _dots)
        dot->setSpriteFrame(_frameName);
}

void MEFXAimLine::updateAimLine(std::span<const Vec2> points, float dt) {
    setVisible(!points.empty());
    if (points.empty())
        return;
    _places = placesAlong(points);
    while (_dots.size() < _places.size())
        addDot();

    // With 5 places, dots 0 to 3 move toward the next place, while dot 4 has none and fills the
    // first.
    for (size_t i = 0; i < _dots.size(); ++i) {
        _dots[i]->setVisible(i < _places.size());
        if (i >= _places.size())
            _dots[i]->stopAllActions();
        else
            _dots[i]->setPosition(i + 1 < _places.size() ? lerp(_places[i], _places[i + 1], _flow) : _places.front());
    }
    _flow = std::fmod(_flow + dt * kPiecesPerSecond, 1.0f);
}

void MEFXAimLine::runBubbleAction(size_t start) {
    if (start + 1 >= _places.size())
        return;
    std::vector<Action*> round;
    for (size_t i = start + 1; i < _places.size(); ++i)
        round.push_back(act::moveTo(0.4f, _places[i]));
    // The instant jump makes later rounds begin at the path's first place, not at the dot's own.
    round.push_back(act::moveTo(0, _places.front()));
    _dots[start]->runAction(act::repeatForever(act::sequence(round)));
}
