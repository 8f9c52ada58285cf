// Components that show or hide an object by itself: by season, platform or the player's settings.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

// Shows one of two elements: `blurGo` where the player wants what lies behind to be blurred.
class BlurOverlay final : public Component {
public:
    void OnEnable() override;

private:
    DESCRIBED_PRIVATELY(BlurOverlay)

    Ref<Object> blurGo, noBlurGo;
};
DESCRIBE(BlurOverlay, blurGo, noBlurGo)

// Looks again whenever its own object appears.
class ObjectSwitch : public Component {
public:
    void OnEnable() override { Initialize(); }
    void Initialize();

protected:
    DESCRIBED_PRIVATELY(ObjectSwitch)
    virtual bool IsWanted() const = 0;

    Ref<Object> targetGo;  // by default the own object, which then stays hidden
};
DESCRIBE(ObjectSwitch, targetGo)

class EnableForChristmasMenu final : public ObjectSwitch {
    bool IsWanted() const override;
};
DESCRIBE_DERIVED(EnableForChristmasMenu, ObjectSwitch)

class EnableForHalloweenMenu final : public ObjectSwitch {
    bool IsWanted() const override;
};
DESCRIBE_DERIVED(EnableForHalloweenMenu, ObjectSwitch)

enum class Platform { EDITOR = 1, ANDROID = 2, IOS = 4, STANDALONE = 8, HUAWEI = 16 };
DESCRIBE_ENUM(Platform, EDITOR, ANDROID, IOS, STANDALONE, HUAWEI)

class EnableInPlatform final : public ObjectSwitch {
public:
    static constexpr Platform CurrentPlatform() { return Platform::ANDROID; }

private:
    DESCRIBED_PRIVATELY(EnableInPlatform)
    bool IsWanted() const override;

    std::vector<Platform> platforms;
};
DESCRIBE_DERIVED(EnableInPlatform, ObjectSwitch, platforms)

// For what is seen in the design, but not at first.
class DisableOnStart final : public Component {
public:
    void OnStart() override { object->SetActive(false); }
};

}
