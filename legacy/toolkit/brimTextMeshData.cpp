#include "legacy/toolkit/brimTextMeshData.h"

#include <algorithm>

#include "legacy/toolkit/LocalisationManager.h"

namespace Modules::Legacy {

DESCRIBED(brimTextMeshData)

// Stands between the groups of a number until the lines are broken, so that none breaks inside it.
constexpr char32_t GroupSeparator = 0x11;

static bool IsDigit(char32_t character) { return character >= '0' && character <= '9'; }

static void GroupNumbers(brimColoredText& text) {
    int digits = 0;
    for (int i = text.Length() - 1; i >= 0; i--) {
        digits = IsDigit(text[i]) ? digits + 1 : 0;
        if (digits > 0 && digits % 3 == 0 && i > 0 && IsDigit(text[i - 1]))
            text.Insert(i, std::u32string(1, GroupSeparator));
    }
}

const brimColoredText& brimTextMeshData::FormattedText() {
    if (!formattedText || formattedFor != LocalisationManager::Edition()) {
        formattedFor = LocalisationManager::Edition();
        auto made = std::make_shared<brimColoredText>(LocalisationManager::LocalizedStringOrSource(text), colorS);
        Fit(*made);
        formattedText = made;
    }
    return *formattedText;
}

void brimTextMeshData::Fit(brimColoredText& fitted) {
    if (useShortNumbers) fitted.ApplyShortNumber();
    if (!disableNumberGrouping) GroupNumbers(fitted);
    lineBreakScale = Vector3(1);
    Vector2 size = Measure(fitted);
    if (maxTextLength > 0 && size.x > maxTextLength) {
        if (breakMode == LineBreakMode::ScaleDown) lineBreakScale = Vector3(maxTextLength / size.x);
        if (breakMode == LineBreakMode::LineBreak) WrapWords(fitted);
        if (breakMode == LineBreakMode::ThreeDots) {
            fitted.Append(U"...");
            for (int last = fitted.Length() - 4; last >= 0 && Measure(fitted).x > maxTextLength; last--)
                fitted.Remove(last, 1);
        }
    }
    float height = std::abs(Measure(fitted).y);
    if (maxTextHeight > 0 && height > maxTextHeight) lineBreakScale *= maxTextHeight / height;
    if (shouldScaleInCellSize && maxTextLength > 0 && maxTextHeight > 0 && size.x > 0)
        lineBreakScale = Vector3(std::min(maxTextLength / size.x, maxTextHeight / std::abs(size.y)));
    fitted.Replace(GroupSeparator, ' ');
}

void brimTextMeshData::WrapWords(brimColoredText& wrapped) const {
    int start = 0, last = wrapped.Length() - 1;
    for (int end = start; end < last;) {
        int space = wrapped.IndexOf(' ', end + 1), next = space < 0 ? last : space, feed = wrapped.IndexOf('\n', end);
        // A line that ends by itself says nothing about the next one.
        if (feed >= 0 && feed < next && (end == start || Measure(wrapped, start, feed - start).x <= maxTextLength)) {
            start = end = feed + 1;
            continue;
        }
        if (Measure(wrapped, start, next - start + 1).x <= maxTextLength) {
            end = next;
            continue;
        }
        // The line ends before the word that is too much, or behind it when that stands alone.
        int place = end > start ? end : space;
        if (place < 0) return;
        wrapped.Set(place, '\n');
        start = end = place + 1;
    }
}

int brimTextMeshData::VisibleCharactersCount() {
    const brimColoredText& shown = FormattedText();
    int count = 0;
    for (int i = 0; i < shown.Length(); i++) count += shown[i] != '\n';
    return count;
}

float brimTextMeshData::AdvanceOf(const brimColoredText& measured, int index) const {
    auto inst = FontInst();
    char32_t letter = measured[index] == GroupSeparator ? ' ' : measured[index];
    float advance = inst->GetCharForIndex(letter).advance + EffectiveSpacing();
    if (kerning && index + 1 < measured.Length()) advance += inst->Kerning(measured[index], measured[index + 1]);
    return advance * TotalScale().x;
}

Vector2 brimTextMeshData::Measure(const brimColoredText& measured, int start, int count) const {
    if (!FontInst()) return Vector2(0);
    int end = count < 0 ? measured.Length() : std::min(start + count, measured.Length());
    float x = 0, y = 0, widest = 0;
    for (int i = start; i < end; i++) {
        if (measured[i] == '\n') {
            widest = std::max(widest, std::exchange(x, 0.0f));
            y -= ActualLineSpaceHeight();
        } else {
            x += AdvanceOf(measured, i);
        }
    }
    return {std::max(widest, x), y - ActualLineHeight()};
}

static float SnapDown(float value, float step) { return step > 0 ? std::floor(value / step) * step : value; }

float brimTextMeshData::XAnchorForWidth(float width) const {
    int column = int(anchor) % 3;
    if (column != 1) return column == 0 ? 0 : -width;
    auto inst = FontInst();
    return inst && inst->version > 1 ? SnapDown(-width / 2, inst->texelSize.x * TotalScale().x) : -width / 2;
}

float brimTextMeshData::YAnchorForHeight(float height) const {
    int row = int(anchor) / 3;
    if (row == 2) return -height - ActualLineHeight();
    if (row != 1) return -ActualLineHeight();
    float middle = -0.5f * height - ActualLineHeight();
    auto inst = FontInst();
    return inst && inst->version > 1 ? SnapDown(middle, inst->texelSize.y * TotalScale().y) : middle;
}

Bounds brimTextMeshData::EstimatedMeshBoundsForString(const std::string& other) const {
    brimTextMeshData unfitted = *this;
    unfitted.lineBreakScale = Vector3(1);
    return unfitted.BoundsOf(brimColoredText(other));
}

Bounds brimTextMeshData::BoundsOf(const brimColoredText& measured) const {
    Vector2 size = Measure(measured);
    if (!FontInst()) return {};
    Vector3 center(XAnchorForWidth(size.x) + size.x / 2, YAnchorForHeight(size.y) + size.y / 2 + ActualLineHeight(), 0);
    Vector3 half(size.x / 2, -size.y / 2, 0);
    return {center - half, center + half};
}

}
