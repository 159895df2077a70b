#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/graphics/Material.h"

namespace Engine {

// Where a character lies in the glyph texture, and its box around the pen on the baseline, in units of the asked size.
// All zero for a character that the font lacks.
struct Glyph {
    Vector2 topLeft{0}, topRight{0}, bottomRight{0}, bottomLeft{0}; // texture coordinates
    float minX = 0, maxX = 0, minY = 0, maxY = 0;
    float advance = 0;
};

// Draws letters into one texture as they are asked for. The texture holds distances to the letters' edges instead of
// their pixels, so one drawing is sharp at every size; read it with the shader "Text".
class Font : public Asset {
public:
    Font();
    ~Font() override;
    // False, with a line in the log, when the file is no font.
    bool Load(const std::filesystem::path& file);
    Font* Copy() const override;
    // The interface's own: bold and regular PT Sans.
    static Ref<Font> Bold();
    static Ref<Font> Regular();

    // Keeps these characters in the texture. Whoever shows letters for longer asks again every frame.
    void Request(std::string_view text, float size);
    Glyph GetGlyph(char32_t character, float size);
    float Kerning(char32_t left, char32_t right, float size) const;
    float LineHeight(float size) const;
    float Ascent(float size) const;

    Ref<Texture> GetTexture() const { return texture; }
    Ref<Material> GetMaterial();

    // The texture has been laid out anew, possibly inside a request: all coordinates read before are wrong.
    static inline EventOf<Font, Font&> OnTextureRebuilt;

private:
    struct Face;
    struct Entry;
    bool Draw(char32_t character, Entry& entry);
    bool FindRoom(int width, int height, int& x, int& y);
    void Rebuild();
    void Upload();

    std::filesystem::path path;
    std::unique_ptr<Face> face;
    std::map<char32_t, Entry> entries;
    Ref<Texture> texture;
    Ref<Material> material;
    Bytes coverage;
    int side = 512, shelfX = 1, shelfY = 1, shelfHeight = 0;
    bool isChanged = false;
    DESCRIBE(Font, Asset)
};

}
