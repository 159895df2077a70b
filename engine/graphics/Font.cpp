/*
 * Draws letters with FreeType into a shared texture of distances and answers where each lies and
 * how large it is. Request makes entries for new characters, and Draw finds room for each and
 * passes its outline through Pen to a DistanceField. When there is no room, Rebuild drops what
 * wasn't used lately and lays the texture out again, which moves letters. Pixels gather in
 * `coverage` and reach the texture once at the end of a request, before listeners hear of a
 * rebuild.
 */
#include "engine/graphics/Font.h"

#include <algorithm>
#include <cmath>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/DistanceField.h"

namespace Engine {

DESCRIBED(Font)

namespace {

// Letters are drawn once at this height; distances reach this far around them.
constexpr int DrawnSize = 80, Reach = 8;
// The box that is shown is a little larger than the letter, so that its edge can be smoothed.
constexpr float Margin = 2.5f;

FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

// Follows a letter's outline.
struct Pen {
    DistanceField& field;
    Vector2 corner; // of the field
    Vector2 place{0};

    // FreeType gives outline points in 64ths of a pixel.
    Vector2 Read(const FT_Vector* point) const { return Vector2(point->x, point->y) / 64.0f - corner; }
    void LineTo(Vector2 next) { field.AddLine(std::exchange(place, next), next); }
    void CurveTo(Vector2 one, Vector2 two, Vector2 end) {
        // No line lies further from the curve than this.
        constexpr float Fine = 0.05f;
        Vector2 start = place;
        float bend = std::max(glm::length(start - one * 2.0f + two), glm::length(one - two * 2.0f + end));
        // The gap between a cubic curve and its chords is at most 0.75 * bend / steps², so this is
        // the smallest count that stays within Fine. A bend of 5 takes 9 steps; evenly spaced
        // points on a straight line have a bend of 0 and take one.
        int steps = std::max(int(std::ceil(std::sqrt(bend * 0.75f / Fine))), 1);
        for (int step = 1; step <= steps; step++) {
            float t = float(step) / float(steps);
            Vector2 middle = glm::mix(one, two, t);
            LineTo(
                glm::mix(glm::mix(glm::mix(start, one, t), middle, t), glm::mix(middle, glm::mix(two, end, t), t), t));
        }
    }
};

// FreeType calls these for each piece of an outline and closes every contour with a line to its
// start, as the field needs. Returning 0 lets it go on.
const FT_Outline_Funcs follow{[](const FT_Vector* to, void* pen) {
                                  static_cast<Pen*>(pen)->place = static_cast<Pen*>(pen)->Read(to);
                                  return 0;
                              },
    [](const FT_Vector* to, void* pen) {
        static_cast<Pen*>(pen)->LineTo(static_cast<Pen*>(pen)->Read(to));
        return 0;
    },
    [](const FT_Vector* control, const FT_Vector* to, void* pen) {
        auto& self = *static_cast<Pen*>(pen);
        Vector2 pull = self.Read(control), end = self.Read(to);
        // A curve with one control point equals a cubic whose two lie two thirds of the way from
        // each end towards it.
        self.CurveTo(glm::mix(self.place, pull, 2 / 3.0f), glm::mix(end, pull, 2 / 3.0f), end);
        return 0;
    },
    [](const FT_Vector* one, const FT_Vector* two, const FT_Vector* to, void* pen) {
        auto& self = *static_cast<Pen*>(pen);
        self.CurveTo(self.Read(one), self.Read(two), self.Read(to));
        return 0;
    },
    0, 0};

}

// FreeType reads from `file` for as long as the face is open, so the bytes must live as long as it
// does. The destructor's body closes the face before the members are destroyed.
struct Font::Face {
    Bytes file;
    FT_Face face = nullptr;
    ~Face() {
        if (face) FT_Done_Face(face);
    }
};

// Sizes are in pixels at DrawnSize. An entry that isn't drawn still counts as known: a space keeps
// its advance, and a character that the font lacks keeps zeros, so neither is looked up again.
struct Font::Entry {
    int x = 0, y = 0, width = 0, height = 0; // of the drawing in the texture
    float left = 0, top = 0, advance = 0;    // of the drawing around the pen
    int lastUse = 0;
    bool isDrawn = false;
};

// Defined here, where Face and Entry are complete, since the header only declares them.
Font::Font() = default;
Font::~Font() = default;

bool Font::Load(const std::filesystem::path& file) {
    auto loaded = std::make_unique<Face>();
    try {
        loaded->file = Files::Read(file);
    } catch (...) {
        Log::Exception(std::current_exception(), "Font");
        return false;
    }
    // Everything is tried on `loaded` first, so a file that fails leaves the font as it was.
    if (FT_New_Memory_Face(
            Library(), loaded->file.data(), static_cast<FT_Long>(loaded->file.size()), 0, &loaded->face) ||
        FT_Set_Pixel_Sizes(loaded->face, 0, DrawnSize)) {
        Log::Error("'" + file.string() + "' is no font.");
        return false;
    }
    path = file;
    face = std::move(loaded);
    texture = Make<Texture>(side, side, TextureFormat::Alpha8);
    coverage.assign(std::size_t(side) * side, 0);
    entries.clear();
    return true;
}

// Reads the file again instead of sharing the face; the copy starts with a texture and entries of
// its own. The caller owns the result.
Font* Font::Copy() const {
    auto copy = std::make_unique<Font>();
    if (face) copy->Load(path);
    return copy.release();
}

// Without a usable file the answer is a font without a face: it gives empty glyphs and takes the
// asked size as its line height.
static Ref<Font> LoadInterfaceFont(const char* name) {
    auto font = Make<Font>();
    font->SetName(name);
    for (std::filesystem::path folder :
        {Application::AssetsFolder() / "Fonts", std::filesystem::path("/usr/share/fonts/truetype/paratype")}) {
        auto file = folder / (std::string(name) + ".ttf");
        if (Files::Exists(file) && font->Load(file)) return font;
    }
    Log::Error(std::string("The font ") + name + " is missing; install the package fonts-paratype.");
    return font;
}
Ref<Font> Font::Bold() {
    static Ref<Font> font = LoadInterfaceFont("PTS75F");
    return font;
}
Ref<Font> Font::Regular() {
    static Ref<Font> font = LoadInterfaceFont("PTS55F");
    return font;
}

// Fills shelves from left to right, each as high as its highest letter, with a free pixel between
// neighbours. At a side of 512, a width of 40 no longer fits at 480, since 480 + 41 is 521, so a
// new shelf begins. False means that the texture is full.
bool Font::FindRoom(int width, int height, int& x, int& y) {
    if (shelfX + width + 1 > side) {
        shelfX = 1;
        shelfY += shelfHeight + 1;
        shelfHeight = 0;
    }
    if (shelfX + width + 1 > side || shelfY + height + 1 > side) return false;
    x = shelfX;
    y = shelfY;
    shelfX += width + 1;
    shelfHeight = std::max(shelfHeight, height);
    return true;
}

// False only when there is no room. A character without a glyph or without an outline is a success
// with nothing drawn.
bool Font::Draw(char32_t character, Entry& entry) {
    FT_Face drawn = face->face;
    FT_UInt index = FT_Get_Char_Index(drawn, character);
    if (!index || FT_Load_Glyph(drawn, index, FT_LOAD_NO_HINTING)) return true;
    // FreeType gives this advance in 65536ths of a pixel.
    entry.advance = static_cast<float>(drawn->glyph->linearHoriAdvance) / 65536;
    FT_Outline& outline = drawn->glyph->outline;
    if (outline.n_points == 0) return true;
    FT_BBox box;
    FT_Outline_Get_CBox(&outline, &box);
    // Rounds outwards to whole pixels and adds the reach on each side. An xMin of -70 gives -2 - 8
    // = -10, and an xMax of 1290 gives 21 + 8 = 29, so the drawing is 39 wide.
    int left = int(box.xMin >> 6) - Reach, bottom = int(box.yMin >> 6) - Reach;
    entry.width = int((box.xMax + 63) >> 6) + Reach - left;
    entry.height = int((box.yMax + 63) >> 6) + Reach - bottom;
    entry.left = float(left);
    entry.top = float(bottom + entry.height);
    if (!FindRoom(entry.width, entry.height, entry.x, entry.y)) return false;
    DistanceField field(entry.width, entry.height, Reach);
    Pen pen{field, {left, bottom}};
    FT_Outline_Decompose(&outline, &follow, &pen);
    Bytes pixels = field.Draw();
    for (int row = 0; row < entry.height; row++)
        std::copy_n(&pixels[std::size_t(row) * entry.width], entry.width,
            &coverage[std::size_t(entry.y + row) * side + entry.x]);
    entry.isDrawn = isChanged = true;
    return true;
}

// Keeps what was used lately; when that alone fills more than half, the texture grows.
void Font::Rebuild() {
    // In frame 100, a letter last used in frame 98 stays and one from 97 goes.
    std::erase_if(entries, [](const auto& entry) { return entry.second.lastUse < Time::Frame() - 2; });
    int area = 0;
    // The letter that found no room counts as well, since Draw sets its size before it looks for a
    // place.
    for (const auto& [character, entry] : entries) area += (entry.width + 1) * (entry.height + 1);
    if (area * 2 > side * side) side = std::min(side * 2, 4096);
    for (;;) {
        shelfX = shelfY = 1;
        shelfHeight = 0;
        coverage.assign(std::size_t(side) * side, 0);
        bool fits = true;
        for (auto& [character, entry] : entries) {
            // The old place is void, but the time of use must survive for the next Rebuild.
            int lastUse = entry.lastUse;
            entry = {};
            entry.lastUse = lastUse;
            fits = fits && Draw(character, entry);
        }
        if (fits || side >= 4096) break;
        side *= 2;
    }
    // Whoever has laid out letters with the old texture still holds it.
    texture = Make<Texture>(side, side, TextureFormat::Alpha8);
    if (material) material->SetMainTexture(texture);
    isChanged = true;
}

void Font::Upload() {
    if (!std::exchange(isChanged, false)) return;
    texture->SetCoverage(coverage);
}

void Font::Request(std::string_view text, float) {
    if (!face) return;
    bool isRebuilt = false;
    for (char32_t character : Text::ToCodePoints(text)) {
        auto [place, isNew] = entries.try_emplace(character);
        // Set before drawing, or Rebuild would drop the very letter it is called for. Rebuild
        // draws that letter along with the others.
        place->second.lastUse = Time::Frame();
        if (!isNew || Draw(character, place->second)) continue;
        Rebuild();
        isRebuilt = true;
    }
    Upload();
    if (isRebuilt) OnTextureRebuilt(*this);
}

Glyph Font::GetGlyph(char32_t character, float size) {
    if (!face) return {};
    auto found = entries.find(character);
    if (found == entries.end()) {
        // Adds an entry even if the font lacks the character. This may rebuild the texture, so
        // glyphs read earlier can become wrong here.
        Request(Text::ToUtf8(std::u32string_view(&character, 1)), size);
        found = entries.find(character);
        if (found == entries.end()) return {};
    }
    Entry& entry = found->second;
    entry.lastUse = Time::Frame();
    float scale = size / DrawnSize;
    Glyph glyph;
    glyph.advance = entry.advance * scale;
    if (!entry.isDrawn) return glyph;
    // Trims 5.5 drawn pixels from each side, from the box and the texture coordinates alike. At
    // size 40 a drawing with left -10 and width 39 reaches from -2.25 to 11.75.
    float cut = Reach - Margin;
    glyph.minX = (entry.left + cut) * scale;
    glyph.maxX = (entry.left + entry.width - cut) * scale;
    glyph.maxY = (entry.top - cut) * scale;
    glyph.minY = (entry.top - entry.height + cut) * scale;
    float left = (entry.x + cut) / side, right = (entry.x + entry.width - cut) / side;
    float bottom = (entry.y + cut) / side, top = (entry.y + entry.height - cut) / side;
    glyph.topLeft = {left, top};
    glyph.topRight = {right, top};
    glyph.bottomRight = {right, bottom};
    glyph.bottomLeft = {left, bottom};
    return glyph;
}

float Font::Kerning(char32_t left, char32_t right, float size) const {
    FT_Vector distance{};
    if (!face || !FT_HAS_KERNING(face->face)) return 0;
    FT_Get_Kerning(face->face, FT_Get_Char_Index(face->face, left), FT_Get_Char_Index(face->face, right),
        FT_KERNING_UNFITTED, &distance);
    // FreeType answers in 64ths of a pixel at DrawnSize: -128 is -2 pixels there and -1 at size
    // 40.
    return static_cast<float>(distance.x) / 64 * size / DrawnSize;
}

float Font::LineHeight(float size) const {
    return face ? size * static_cast<float>(face->face->height) / face->face->units_per_EM : size;
}
float Font::Ascent(float size) const {
    return face ? size * static_cast<float>(face->face->ascender) / face->face->units_per_EM : size;
}

Ref<Material> Font::GetMaterial() {
    // Made once and shared by all who ask; Rebuild hands it each new texture.
    if (!material) {
        material = Make<Material>("Text");
        material->SetMainTexture(texture);
    }
    return material;
}

}
