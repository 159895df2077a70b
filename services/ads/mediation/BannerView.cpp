/*
 * Works out where a simulated banner lies and puts it there. GetBannerSettings turns the settings
 * and the device's orientation into a size, an anchor and a shift without touching the scene, and
 * Show applies them to the rectangle. The orientation is read at each Show, so a later turn of the
 * device moves the banner only when it is shown again.
 */
#include "services/ads/mediation/BannerView.h"

#include <cmath>

namespace Modules::Advertising {

using Engine::Vector2;

DESCRIBED(BannerView)

BannerView::BannerViewSettings BannerView::GetBannerSettings(
    const CustomBannerSettings& settings, Engine::DeviceOrientation orientation) {
    using Engine::DeviceOrientation;
    using Size = CustomBannerSettings::BannerSizeType;
    using Position = CustomBannerSettings::BannerPosition;
    Vector2 base = settings.sizeType == Size::BannerType_320x50 ? Vector2(320, 50)
        : settings.sizeType == Size::BannerType_300x250         ? Vector2(300, 250)
        : settings.sizeType == Size::BannerType_728x90          ? Vector2(728, 90)
        : settings.sizeType == Size::BannerType_160x600         ? Vector2(160, 600)
                                                                : settings.customBannerSize;
    // The factor is a whole number: 463 / 160 is about 2.89 and becomes 3, so 320x50 grows to
    // 960x150. In the default rounding mode a half goes to the even neighbour, so 400 gives 2.
    Vector2 size = base * std::nearbyint(static_cast<float>(settings.CurrentDeviceDPI()) / 160);

    Position position = settings.position;
    bool isTop = position == Position::Top || position == Position::TopLeft || position == Position::TopRight;
    bool isLeft = position == Position::TopLeft || position == Position::BottomLeft,
         isRight = position == Position::TopRight || position == Position::BottomRight;
    Vector2 anchor{isLeft ? 0 : isRight ? 1 : 0.5f, isTop ? 1 : 0};
    // The banner's middle lies inwards from the anchored edge, past the home button.
    Vector2 shift{isLeft ? size.x / 2
            : isRight    ? -size.x / 2
                         : 0,
        isTop ? -size.y / 2 : settings.HomeButtonAreaSize() + size.y / 2};

    // The notch matters only to a banner on the edge where the notch lies in this orientation. A
    // 960x150 banner at Top in Portrait gets the shift -75 - 63 = -138, while one at Bottom stays
    // at 44 + 75 = 119.
    float notch = settings.NotchAreaSize();
    if (orientation == DeviceOrientation::Portrait && isTop) shift.y -= notch;
    if (orientation == DeviceOrientation::PortraitUpsideDown && !isTop) shift.y += notch;
    if (orientation == DeviceOrientation::LandscapeLeft && isRight) shift.x -= notch;
    if (orientation == DeviceOrientation::LandscapeRight && isLeft) shift.x += notch;
    return {size, anchor, shift};
}

void BannerView::Show(const CustomBannerSettings& settings, const std::string& placement) {
    BannerViewSettings view = GetBannerSettings(settings);
    Engine::RectTransform& rect = RectOf(*this);
    rect.SetAnchors(view.anchor, view.anchor);
    rect.SetAnchoredPosition(view.positionShift);
    rect.SetSizeDelta(view.size);
    viewText->SetText("BANNER: " + placement);
    // Comes last, so the banner appears with its place and text already set.
    Owner().SetActive(true);
}

}
