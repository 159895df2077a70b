#include "game/play/pieces/BoosterFlight.h"

#include <algorithm>
#include <cmath>

namespace Game {

using Engine::Vector3;

// How far the bow reaches to the side, for a piece that lies so far from its place.
static float Swing(float way, const BoosterHelperSettings& settings) {
    float side = way < 0 ? -1.0f : 1.0f;
    if (settings.shouldUseDefaultOffsetX) return side * settings.maxXFlightOffset;
    if (std::abs(way) <= settings.minOffsetToUseDefault) return side * settings.minOffsetToUseDefault;
    return std::clamp(way, -settings.maxXFlightOffset, settings.maxXFlightOffset);
}

Engine::Tween FlyToPlace(Polygon& piece, Puzzle& board, Engine::Ref<BoosterHelperSettings> settings) {
    auto &place = piece.GetTransform(), &flight = piece.FlightAnimationRoot(), &root = piece.ScaleAnimationRoot();
    float swing = Swing(place.Position().x - board.GetWorldIncenter(piece.PolygonId()).x, *settings);
    Vector3 start = place.LocalPosition(), end(board.GetIncenter(piece.PolygonId()), 0), startScale = root.LocalScale(),
            endScale = board.GetTransform().Scale() * startScale / root.Scale();
    return Engine::Tween::Progress(
        [=, &place, &flight, &root](float t) {
            place.SetLocalPosition(start + (end - start) * settings->polygonFlyCurve.Evaluate(t));
            flight.SetLocalPosition({swing * settings->polygonFlyCurveX.Evaluate(t), 0, 0});
            root.SetLocalScale(startScale + (endScale - startScale) * t);
        },
        settings->flyingDuration)
        .SetEase(Engine::Ease::Linear)
        .SetTarget(&piece);
}

}
