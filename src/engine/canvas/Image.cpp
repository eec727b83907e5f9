/*
 * Builds the triangles of images and raw textures when Graphic asks for its mesh. An image is
 * normally worked out along each axis by itself, as a strip of an end, a middle or its tiles, and
 * another end; the quads are all pairs of a row and a column. Partial radial fills are a fan
 * instead, and sprites with empty corners can become an octagon. Sprites may be trimmed, so places
 * are reckoned in the whole sprite's units and then cut to the part the texture holds. The grid
 * also tells the mesh which area is solid.
 */
#include "engine/canvas/Image.h"

#include "engine/canvas/Layout.h"
#include "engine/display/SoftEdge.h"
#include "engine/display/SpriteLibrary.h"

#include <algorithm>

namespace engine {

namespace {

// A rectangle along one axis.
struct Span {
    float from, to;
};
Span Along(Axis axis, const Rect& rect) {
    return axis == Axis::Horizontal ? Span{rect.x, rect.Right()} : Span{rect.y, rect.Top()};
}

// The sprite and its place along one axis.
struct Strip {
    Span place;
    Span shown; // the part of the place that is filled
    float size; // of the sprite
    Span held;  // the part of it that the texture holds
    // Covers the held part, not the whole sprite.
    Span uv;
    float startSlice, endSlice; // ends that keep their size
    // Canvas units for one unit of the sprite: an end of 20 at a scale of 0.5 takes up 10.
    float scale;                // of the ends and tiles
    bool tiles;
};

struct Piece {
    float from, to, uvFrom, uvTo;
    Span part;     // of the sprite
    bool isMiddle; // not an end that keeps its size
};

// Calls visit for each piece of the strip that has something to show.
template <class Visitor>
void VisitPieces(const Strip& strip, Visitor&& visit) {
    // Lays a stretch of the sprite over a stretch of the place, cut to what is held and what is
    // filled. For example, 0 to 100 on 0 to 200 has a scale of 2; if 10 to 100 is held and the
    // place is filled up to 120, then 10 to 60 is left, drawn from 20 to 120.
    const auto add = [&](float spriteFrom, float spriteTo, float from, float to, bool isMiddle) {
        // Leaves out absent ends and squeezed middles, and keeps the divisions below from having a
        // zero.
        if (to <= from || spriteTo <= spriteFrom)
            return;
        const float scale = (to - from) / (spriteTo - spriteFrom);
        const float low = std::max({spriteFrom, strip.held.from, spriteFrom + (strip.shown.from - from) / scale});
        const float high = std::min({spriteTo, strip.held.to, spriteFrom + (strip.shown.to - from) / scale});
        if (low >= high)
            return;
        const auto uv = [&](float place) {
            return LerpUnclamped(strip.uv.from, strip.uv.to, (place - strip.held.from) / (strip.held.to - strip.held.from));
        };
        visit(Piece{
            from + (low - spriteFrom) * scale, from + (high - spriteFrom) * scale, uv(low), uv(high), {low, high}, isMiddle});
    };
    const float length = strip.place.to - strip.place.from;
    const float slices = strip.startSlice + strip.endSlice;
    // Ends that don't fit shrink together: two of 20 in a length of 30 get a scale of 0.75, take
    // 15 each and leave no middle.
    const float scale = slices > 0 ? std::min(strip.scale, length / slices) : strip.scale;
    const float middleFrom = strip.place.from + strip.startSlice * scale;
    const float middleTo = strip.place.to - strip.endSlice * scale;
    const float middle = strip.size - slices;

    add(0, strip.startSlice, strip.place.from, middleFrom, false);
    const bool tiles = strip.tiles && middle > 0 && scale > 0;
    // The half rounds to the nearest whole number of tiles, which are then stretched to fit. A
    // middle of 100 at scale 1 in a space of 250 gives 3 tiles of about 83, in 240 it gives 2 of
    // 120.
    const float fitting = tiles ? (middleTo - middleFrom) / (middle * scale) + 0.5f : 1;
    constexpr float kMostTiles = 1000; // a broken file can ask for any number
    // Too many tiles become a single stretched one, not the limit. The count is at least 1, so the
    // step below never divides by zero.
    const int count = fitting > 1 && fitting < kMostTiles ? int(fitting) : 1;
    const float step = (middleTo - middleFrom) / float(count);
    for (int i = 0; i < count; ++i)
        add(strip.startSlice, strip.size - strip.endSlice, middleFrom + float(i) * step, middleFrom + float(i + 1) * step, true);
    add(strip.size - strip.endSlice, strip.size, middleTo, strip.place.to, false);
}

// The longest stretch that shows nothing but this part of the sprite.
Span FindLongest(const Strip& strip, Span part) {
    constexpr float kRounding = 0.01f;
    Span longest{0, 0}, last{0, 0};
    VisitPieces(strip, [&](const Piece& piece) {
        const float low = std::max(piece.part.from, part.from), high = std::min(piece.part.to, part.to);
        if (low >= high)
            return;
        const float scale = (piece.to - piece.from) / (piece.part.to - piece.part.from);
        const Span seen{piece.from + (low - piece.part.from) * scale, piece.from + (high - piece.part.from) * scale};
        // Pieces come in rising order, so one that starts where the last ended carries the stretch
        // on. Three tiles that are solid all over give one long stretch; if each is solid only
        // from 10 to 90 of 100, gaps part them and the first of equal length wins.
        const bool goesOn = last.to > last.from && std::abs(seen.from - last.to) < kRounding;
        last = {goesOn ? last.from : seen.from, seen.to};
        if (last.to - last.from > longest.to - longest.from)
            longest = last;
    });
    return longest;
}

// The part of the sprite that the texture holds.
Rect GetHeldPart(const Sprite& sprite) {
    // A trim without a size means that the texture holds the whole sprite.
    return sprite.trim.width > 0 && sprite.trim.height > 0 ? sprite.trim : Rect{0, 0, sprite.size.x, sprite.size.y};
}

// What is empty there need not be drawn.
void AddWithoutCorners(CanvasMesh& mesh, const Sprite& sprite, const Rect& place, uint32_t colour) {
    const Rect held = GetHeldPart(sprite);
    const Vector2 scale = Vector2(place.width, place.height) / sprite.size;
    const Vector2 uvScale = Vector2(sprite.uv.width, sprite.uv.height) / Vector2(held.width, held.height);
    const auto add = [&](float x, float y) { // in the held part
        mesh.AddVertex({.position = {place.x + (held.x + x) * scale.x, place.y + (held.y + y) * scale.y, 0},
                        .uv = Vector2(sprite.uv.x, sprite.uv.y) + Vector2(x, y) * uvScale,
                        .colour = colour});
    };
    // How much is cut off along both sides of a corner, in the sprite's units: x at the bottom
    // left, y at the top left, z at the top right, w at the bottom right. The points go round in
    // that order. A cut of 0 puts two of them in one place, which only makes an empty triangle.
    const Vector4& cut = sprite.corners;
    add(cut.x, 0);
    add(0, cut.x);
    add(0, held.height - cut.y);
    add(cut.y, held.height);
    add(held.width - cut.z, held.height);
    add(held.width, held.height - cut.z);
    add(held.width, cut.w);
    add(held.width - cut.w, 0);
    // A fan from the first point will do, as the outline has no inward bends.
    for (uint32_t corner = 2; corner < 8; ++corner)
        mesh.AddTriangle(0, corner - 1, corner);
}

// Its edges would have steps.
bool IsTilted(const RectTransform& rect) {
    constexpr float kLeast = 1e-3f; // of its height, aside
    const std::array<Vector3, 4> corners = rect.GetWorldCorners();
    const Vector3 side = corners[1] - corners[0];
    // The smaller part of a side is compared with the larger, so quarter turns count as straight.
    // A side of (2, 1000) is tilted, one of (0.5, 1000) isn't.
    return std::min(std::abs(side.x), std::abs(side.y)) > kLeast * std::max(std::abs(side.x), std::abs(side.y));
}

template <class T>
bool IsMissing(const Asset<T>& asset) {
    // It names something that isn't there, unlike an asset that was never set.
    return !asset && !asset.GetName().empty();
}

} // namespace

void Image::Describe(Describer<Image>& type) {
    type.Base<Graphic>()
        .Property<&Image::GetSprite, &Image::SetSprite>("sprite")
        .Field<&Image::m_mode>("mode")
        .Field<&Image::m_tiling>("tiling")
        .Field<&Image::m_sliceScale>("sliceScale")
        .Field<&Image::m_fill>("fill")
        .Field<&Image::m_fillOrigin>("fillOrigin")
        .Field<&Image::m_fillClockwise>("fillClockwise")
        .Property<&Image::GetFillAmount, &Image::SetFillAmount>("fillAmount")
        .Field<&Image::m_keepsAspect>("keepsAspect")
        .AfterChange<&Image::MarkChanged>()
        .Action("SetFillAmount", &Image::SetFillAmount);
}

void Image::SetSprite(Asset<Sprite> sprite) {
    if (m_sprite == sprite && m_sprite.GetName() == sprite.GetName()) // missing ones differ in their names only
        return;
    // Asked before the sprite is replaced, to compare below: one of the same size needs a new mesh
    // but no new layout.
    const Vector2 before = GetPreferredSize(0);
    m_sprite = std::move(sprite);
    MarkChanged();
    if (GetPreferredSize(0) != before)
        MarkLayout(GetObject());
}

void Image::SetFill(Fill fill, Origin origin, bool clockwise) {
    Set(m_fill, fill);
    Set(m_fillOrigin, origin);
    Set(m_fillClockwise, clockwise);
}

Vector2 Image::GetPreferredSize(float /*widthLimit*/) {
    return m_sprite ? m_sprite->size : Vector2(0, 0);
}

const Sprite* Image::FindShown() const {
    return IsMissing(m_sprite) ? &GetMissingSprite() : m_sprite.Get();
}

Rect Image::GetPlace() const {
    const Rect rect = GetRect().GetRect();
    if (!m_keepsAspect || !m_sprite || m_sprite->size.x <= 0 || m_sprite->size.y <= 0)
        return rect;
    // The largest size that fits, centred: a sprite of 50 by 50 in 200 by 100 gets a scale of 2
    // and lies at 100 by 100, with 50 free on either side.
    const float scale = std::min(rect.width / m_sprite->size.x, rect.height / m_sprite->size.y);
    const Vector2 size = m_sprite->size * scale;
    const Vector2 corner = rect.Centre() - size / 2.f;
    return {corner.x, corner.y, size.x, size.y};
}

void Image::Build(CanvasMesh& mesh) {
    const float shown = m_fill == Fill::None ? 1 : m_fillAmount;
    // GetMesh has cleared the mesh already, so returning here leaves it empty.
    if (shown <= 0 || GetColour().a <= 0)
        return;
    const Sprite* sprite = FindShown();
    mesh.Begin(sprite ? sprite->texture.Get() : nullptr);
    // A full circle is just the whole image, which the grid draws with its slices and tiles; the
    // fan knows neither.
    if (m_fill == Fill::Radial && shown < 1)
        BuildRadial(mesh);
    else
        BuildGrid(mesh);
    constexpr uint32_t kCorners = 4;
    // Four corners are what a single quad has. Images of several quads get no soft edges here.
    if (mesh.GetVertices().size() == kCorners && IsTilted(GetRect()))
        for (uint32_t corner = 0; corner < kCorners; ++corner)
            AddSoftEdge(mesh, corner, (corner + 1) % kCorners);
}

void Image::BuildGrid(CanvasMesh& mesh) const {
    const Sprite plain;
    const Sprite* const shown = FindShown();
    const Sprite& sprite = shown ? *shown : plain;
    const bool hasSize = sprite.size.x > 0 && sprite.size.y > 0;
    // Stands in for a missing size, so that the strips don't divide by zero.
    const Vector2 size = hasSize ? sprite.size : Vector2(1, 1);
    const Rect held = hasSize ? GetHeldPart(sprite) : Rect{0, 0, 1, 1};

    const Rect place = GetPlace();
    // A fill cuts the image off instead of squeezing it: place stays whole and only this shrinks.
    // A quarter of a width of 200 shows 0 to 50, or 150 to 200 from the right. Origins that don't
    // suit the direction count as left or bottom.
    Rect filled = place;
    if (m_fill == Fill::Horizontal)
        filled.width *= m_fillAmount;
    else if (m_fill == Fill::Vertical)
        filled.height *= m_fillAmount;
    if (m_fill == Fill::Horizontal && m_fillOrigin == Origin::Right)
        filled.x = place.Right() - filled.width;
    else if (m_fill == Fill::Vertical && m_fillOrigin == Origin::Top)
        filled.y = place.Top() - filled.height;

    const bool keepsEnds = m_mode != Mode::Simple;
    const bool tiles = m_mode == Mode::Tiled || (m_mode == Mode::Automatic && sprite.tiles);
    // An axis tiles unless m_tiling is limited to the other one, which is why each strip is given
    // the opposite value. In simple mode the ends are 0, so the whole sprite is the middle.
    const auto makeStrip = [&](Axis axis, float length, float startSlice, float endSlice, Tiling otherTiling) {
        return Strip{.place = Along(axis, place),
                     .shown = Along(axis, filled),
                     .size = length,
                     .held = Along(axis, held),
                     .uv = Along(axis, sprite.uv),
                     .startSlice = keepsEnds ? startSlice : 0,
                     .endSlice = keepsEnds ? endSlice : 0,
                     .scale = keepsEnds ? m_sliceScale : 1,
                     .tiles = tiles && m_tiling != otherTiling};
    };
    // The slices are left, bottom, right and top, in this order.
    const Strip x = makeStrip(Axis::Horizontal, size.x, sprite.slices.x, sprite.slices.z, Tiling::Vertical);
    const Strip y = makeStrip(Axis::Vertical, size.y, sprite.slices.y, sprite.slices.w, Tiling::Horizontal);

    // The solid area is what the image surely hides, so a colour that lets something through sets
    // none. Without a sprite it is the whole filled part.
    if (GetColour().a >= 1) {
        const Rect solid = hasSize ? sprite.solid : held;
        const Span across = FindLongest(x, Along(Axis::Horizontal, solid)), up = FindLongest(y, Along(Axis::Vertical, solid));
        mesh.SetSolid({across.from, up.from, across.to - across.from, up.to - up.from});
    }
    const uint32_t colour = PackColour(GetColour());
    // The octagon shows the sprite once and whole, so tiles and partial fills take the way through
    // the pieces.
    if (sprite.corners != Vector4(0) && !tiles && filled == place)
        return AddWithoutCorners(mesh, sprite, place, colour);
    const bool isHollow = keepsEnds && sprite.isHollow;
    VisitPieces(y, [&](const Piece& row) {
        VisitPieces(x, [&](const Piece& column) {
            // With all ends present there are nine quads; a hollow sprite leaves out the one in
            // the centre, or all its tiles.
            const bool isMiddle = row.isMiddle && column.isMiddle;
            if (isHollow && isMiddle)
                return;
            mesh.AddQuad({column.from, row.from, column.to - column.from, row.to - row.from},
                         {column.uvFrom, row.uvFrom, column.uvTo - column.uvFrom, row.uvTo - row.uvFrom}, colour);
        });
    });
}

// A fan around the centre, from the origin's side on.
void Image::BuildRadial(CanvasMesh& mesh) const {
    // Bottom, right, top and left, looked up by the value of Origin: the order has to match it.
    static constexpr Vector2 kSides[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
    const Vector2 start = kSides[int(m_fillOrigin)];
    // Angles grow in the direction of the fill, whichever way that goes; this sign turns them into
    // real directions.
    const float turn = m_fillClockwise ? -1.f : 1.f;
    const float end = m_fillAmount * 2 * kPi;

    Rect area = GetPlace();
    Rect uv{0, 0, 1, 1};
    if (m_sprite && m_sprite->size.x > 0 && m_sprite->size.y > 0) {
        const Rect held = GetHeldPart(*m_sprite);
        const Vector2 scale = Vector2(area.width, area.height) / m_sprite->size;
        // From here on, only the held part counts, as the texture has nothing for the rest.
        area = {area.x + held.x * scale.x, area.y + held.y * scale.y, held.width * scale.x, held.height * scale.y};
        uv = m_sprite->uv;
    }
    if (area.width <= 0 || area.height <= 0)
        return;
    const Vector2 centre = GetPlace().Centre();
    // The fan turns around the centre of the whole place, not of the held part. If trimming leaves
    // that outside, the nearest point of the area takes over: with 60 to 100 held of 0 to 100, the
    // hub is at 60.
    const Vector2 middle = glm::clamp(centre, Vector2(area.x, area.y), Vector2(area.Right(), area.Top()));

    const uint32_t colour = PackColour(GetColour());
    const auto add = [&](Vector2 point) {
        const Vector2 part = (point - Vector2(area.x, area.y)) / Vector2(area.width, area.height);
        return mesh.AddVertex(
            {.position = Vector3(point, 0), .uv = {uv.x + part.x * uv.width, uv.y + part.y * uv.height}, .colour = colour});
    };
    // Where a ray from the hub leaves the area: the nearer of the two sides it heads for. With 100
    // to the side and 50 to the top, going up gives 50, and a slant of 45 degrees about 70.7,
    // which is 50 across and 50 up. The tiny lower bound avoids dividing by zero on straight rays.
    const auto edgeAt = [&](float angle) {
        const float sine = std::sin(angle) * turn;
        const Vector2 direction = start * std::cos(angle) + Vector2(-start.y, start.x) * sine;
        const float x = direction.x > 0 ? area.Right() - middle.x : middle.x - area.x;
        const float y = direction.y > 0 ? area.Top() - middle.y : middle.y - area.y;
        const float reach = std::min(x / std::max(std::abs(direction.x), 1e-6f), y / std::max(std::abs(direction.y), 1e-6f));
        return middle + direction * reach;
    };

    std::array<std::pair<float, Vector2>, 4> corners; // by their angle from the start
    for (size_t i = 0; i < 4; ++i) {
        const Vector2 corner(i & 1 ? area.Right() : area.x, i & 2 ? area.Top() : area.y);
        const Vector2 towards = corner - middle;
        // atan2 gives minus to plus half a turn, which the next line brings to 0 up to a full one.
        // In a square filled anticlockwise from the bottom, the corners are at 45, 135, 225 and
        // 315 degrees. Half a fill ends at 180, so it takes in the two on the right.
        const float angle = std::atan2((start.x * towards.y - start.y * towards.x) * turn, glm::dot(start, towards));
        corners[i] = {angle < 0 ? angle + 2 * kPi : angle, corner};
    }
    // The slices join each point to the last one, so the corners must come in the order in which
    // the fill meets them.
    std::sort(corners.begin(), corners.end(), [](const auto& a, const auto& b) { return a.first < b.first; });

    const uint32_t hub = add(middle);
    const uint32_t first = add(edgeAt(0));
    uint32_t last = first;
    const auto addSlice = [&](Vector2 point) {
        const uint32_t next = add(point);
        // The order is swapped so that the triangles wind the same way in both directions of the
        // fill.
        m_fillClockwise ? mesh.AddTriangle(hub, last, next) : mesh.AddTriangle(hub, next, last);
        last = next;
    };
    for (const auto& [angle, corner] : corners)
        if (angle < end)
            addSlice(corner);
    // Closes the fan between two corners, where the fill really ends.
    addSlice(edgeAt(end));
    // Only the two cuts through the picture are softened. Their ends are swapped with the
    // direction, to run the same way round as the triangles.
    m_fillClockwise ? AddSoftEdge(mesh, hub, first) : AddSoftEdge(mesh, first, hub);
    m_fillClockwise ? AddSoftEdge(mesh, last, hub) : AddSoftEdge(mesh, hub, last);
}

void RawImage::Describe(Describer<RawImage>& type) {
    type.Base<Graphic>()
        .Property<&RawImage::GetTexture, &RawImage::SetTexture>("texture")
        .Property<&RawImage::GetUv, &RawImage::SetUv>("uv");
}

void RawImage::SetTexture(Asset<Texture> texture) {
    if (m_texture == texture && m_texture.GetName() == texture.GetName())
        return;
    m_texture = std::move(texture);
    MarkChanged();
    // Marked without comparing sizes, unlike in Image::SetSprite.
    MarkLayout(GetObject());
}

void RawImage::SetUv(const Rect& uv) {
    if (m_uv == uv)
        return;
    m_uv = uv;
    MarkChanged();
}

Vector2 RawImage::GetPreferredSize(float /*widthLimit*/) {
    return m_texture ? Vector2(m_texture->GetWidth(), m_texture->GetHeight()) : Vector2(0, 0);
}

void RawImage::Build(CanvasMesh& mesh) {
    mesh.Begin(IsMissing(m_texture) ? GetMissingSprite().texture.Get() : m_texture.Get());
    mesh.AddQuad(GetRect().GetRect(), m_uv, PackColour(GetColour()));
}

} // namespace engine
