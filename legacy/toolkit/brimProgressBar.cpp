/*
 * Draws the filled part of a sprite as up to four quads, or clips a sprite to it. Property changes
 * only raise a flag, and LateUpdate then builds the mesh once, however many there were. Building
 * cuts the pieces in units of the sprite, then maps their corners to positions and to texture
 * places. The clipping bar needs no mesh and hands a rectangle to its sprite.
 */
#include "legacy/toolkit/brimProgressBar.h"

namespace Modules::Legacy {

DESCRIBED(brimProgressBar)
DESCRIBED(brimClippedSpriteProgressBar)

namespace {

using Corners = std::array<Vector2, 4>;

// A piece of the sprite in units of it, from its upper right corner to the lower left one.
struct Piece {
    // Upper right, lower right, lower left, upper left. Corner 2 is the one around which Cut
    // sweeps.
    Corners xy{Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)};

    // Moves corner 2 from the lower left to the upper left, then to the upper right and the lower
    // right; the fourth turn restores the start. A single turn also mirrors the piece, which
    // reverses the sense of a cut.
    void Turn() {
        Corners old = xy;
        for (int i = 0; i < 4; i++) xy[i] = {old[(i + 3) % 4].y, old[(i + 3) % 4].x};
    }

    // Leaves the part that a hand around corner 2 has swept over. False when nothing is left.
    bool Cut(float fill, bool inverts) {
        if (fill < 0.001f) return false;
        if (fill > 0.999f && !inverts) return true;
        // Callers pass more than 1 for pieces that the hand has already left behind.
        fill = Clamp01(fill);
        // The angle is measured from the side between corners 2 and 3. An inverted cut keeps what
        // lies next to that side, the other what lies next to the side between 1 and 2.
        float angle = (inverts ? fill : 1 - fill) * Pi / 2, sine = std::sin(angle), cosine = std::cos(angle);
        Corners old = xy;
        // Dividing by the larger of the two puts the hand's end on the border of the piece. Below
        // half, two corners fall together and a triangle is left: a plain cut at 0.25 has an angle
        // of 67.5 degrees, and the right side is kept up to 0.41 of its height.
        if (sine > cosine) {
            cosine /= sine;
            sine = 1;
            if (!inverts) xy[0].y = xy[3].y = LerpUnclamped(old[2].y, old[0].y, cosine);
        } else {
            sine /= cosine;
            cosine = 1;
            if (inverts) xy[0].x = xy[1].x = LerpUnclamped(old[2].x, old[0].x, sine);
        }
        if (inverts)
            xy[1].y = LerpUnclamped(old[2].y, old[0].y, cosine);
        else
            xy[3].x = LerpUnclamped(old[2].x, old[0].x, sine);
        return true;
    }
};

std::vector<Piece> MakePieces(FillDirection direction, float fill, bool inverts) {
    std::vector<Piece> pieces;
    auto add = [&](Piece piece, float part, bool cutInverts) {
        if (piece.Cut(part, cutInverts)) pieces.push_back(piece);
    };
    switch (direction) {
    case FillDirection::Horizontal:
    case FillDirection::Vertical: {
        int axis = direction == FillDirection::Vertical;
        Piece piece;
        // Corners are counted from the right and from the top.
        for (Vector2& corner : piece.xy) corner[axis] = inverts ? corner[axis] * fill : 1 - (1 - corner[axis]) * fill;
        if (fill > 0) pieces.push_back(piece);
        break;
    }
    case FillDirection::Radial90: add({}, fill, inverts); break;
    case FillDirection::Radial180:
        for (int half = 0; half < 2; half++) {
            Piece piece;
            // Both halves have corner 2 in the middle of the left edge. The lower one is filled
            // first, or the upper one if inverted.
            bool isTurned = (half == 0) != inverts;
            if (isTurned) piece.Turn();
            for (int i : {1, 2})
                piece.xy[i].y =
                    isTurned ? LerpUnclamped(0.5f, 1, piece.xy[i].y) : LerpUnclamped(1, 0.5f, piece.xy[i].y);
            // At a fill of 0.75 the first half gets 1.5 and is whole, the second gets 0.5. The
            // halves are mirrored, so their cuts alternate to keep the hand going one way round.
            add(piece, fill * 2 - half, half == 0);
        }
        break;
    case FillDirection::Radial360: {
        static constexpr Vector4 quarters[4] = {
            {0.5f, 1, 0, 0.5f}, {0.5f, 1, 0.5f, 1}, {0, 0.5f, 0.5f, 1}, {0, 0.5f, 0, 0.5f}};
        for (int quarter = 0; quarter < 4; quarter++) {
            Piece piece;
            // Brings corner 2 to the centre of the sprite. The sweep starts at the top and runs
            // counterclockwise, or clockwise if inverted.
            for (int i = 0; i < (inverts ? quarter : 3 - quarter); i++) piece.Turn();
            Vector4 part = quarters[inverts ? 3 - quarter : quarter];
            for (Vector2& corner : piece.xy)
                corner = {LerpUnclamped(part.x, part.y, corner.x), LerpUnclamped(part.z, part.w, corner.y)};
            // At 0.6 the four get 2.4, 1.4, 0.4 and -0.6: two whole, one cut, one left out.
            add(piece, fill * 4 - quarter, quarter % 2 == 0);
        }
        break;
    }
    }
    return pieces;
}

}

void brimProgressBar::LateUpdate() {
    brimSprite::LateUpdate();
    // After the base class, so that a change it flags is still drawn in this frame.
    if (changed) Build();
}

void brimProgressBar::Build() {
    changed = false;
    const brimSpriteDefinition* sprite = CurrentSprite();
    if (!sprite || sprite->uvs.empty()) return Show({});
    Vector2 center(sprite->boundsData[0]), size(sprite->boundsData[1]), scale(Scale());
    float fill = fillAmount;
    // The edge falls on a whole pixel, and may miss it by a hair afterwards.
    bool isRounded = !isRoundShiftDisabled && fillDirection <= FillDirection::Vertical;
    if (isRounded) {
        float length = size[int(fillDirection)];
        // With a length of 10, 0.37 becomes 0.3, or 0.4 when inverted. The direction serves as the
        // axis, so Horizontal and Vertical must stay the first two values.
        if (length > 0) fill = (invert ? std::ceil(fill * length) : std::floor(fill * length)) / length;
    }
    Vector2 low = sprite->uvs[0], high = low;
    for (Vector2 place : sprite->uvs) {
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    Vector2 part = high - low;

    std::vector<Vector3> vertices;
    std::vector<Vector2> coordinates;
    std::vector<int> triangles;
    for (const Piece& piece : MakePieces(fillDirection, fill, invert)) {
        int first = static_cast<int>(vertices.size());
        for (Vector2 corner : piece.xy) {
            Vector3 vertex(((Vector2(0.5f) - corner) * size + center) * scale, 0);
            vertices.push_back(
                isRounded ? BRIM_RoundShiftExtentions::RoundVector(vertex) - totalShift : Shifted(vertex));
            // Texture places count from the lower left, corners from the upper right. A picture
            // stored turned has its axes swapped, or is turned by a quarter, depending on how both
            // flags combine.
            Vector2 inside = Vector2(1) - corner;
            bool isPacked = sprite->flipped == FlipMode::PackerCW;
            if (sprite->flipped == FlipMode::Brim ? !rotated : isPacked && rotated)
                inside = {inside.y, inside.x};
            else if (rotated || isPacked)
                inside = {1 - inside.y, inside.x};
            coordinates.push_back(low + part * inside);
        }
        for (int offset : {0, 1, 2, 2, 3, 0}) triangles.push_back(first + offset);
    }
    std::vector<Color> colors(vertices.size(), MeshColor());
    Show({std::move(vertices), std::move(colors), std::move(coordinates), std::move(triangles)});
}

void brimClippedSpriteProgressBar::SetFillAmount(float value) {
    // Kept even without a sprite.
    float fill = fillAmount = Clamp01(value);
    if (!clippedSprite) return;
    // An inverted bar starts at the far side with a negative extent: 0.3 covers 0.7 to 1.
    if (direction == ProgressDirection::Horizontal)
        clippedSprite->SetClipRect(isInversed ? Rect{1, 0, -fill, 1} : Rect{0, 0, fill, 1});
    else
        clippedSprite->SetClipRect(isInversed ? Rect{0, 1, 1, -fill} : Rect{0, 0, 1, fill});
}

}
