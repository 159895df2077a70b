#include "platform/device/sound/SoundConfig.h"

#include "platform/device/sound/IAudioSourceWrapper.h"

namespace Modules::General {

DESCRIBED(SoundConfig)
DESCRIBED(SoundConfigsContainer)

void SoundConfig::ApplySelfToSource(IAudioSourceWrapper& source) const {
    source.SetClip(audioClip);
    source.SetVolume(std::clamp(volume, 0.0f, 1.0f));
    source.SetPitch(std::clamp(pitch, -3.0f, 3.0f));
    source.IsNonPausable = false;
}

}
