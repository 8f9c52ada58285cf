// Carries what the sources play to the device. Only the sound room includes this.
//
// Sources keep time by the clock alone. Once a frame the loudest of them get the few voices that the device
// has; a voice is only the shadow of its source, so that it may be taken away, or be lost with its device, at
// any moment. The device is opened when the first source plays.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundListener.h"
#include "engine/sound/SoundSource.h"

namespace Brastel {

class SoundOutput {
public:
    SoundOutput();
    ~SoundOutput();

    void Start(SoundSource& source);
    void Stop(SoundSource& source);
    void AddListener(SoundListener& listener) { listeners.push_back(&listener); }
    void RemoveListener(SoundListener& listener) { std::erase(listeners, &listener); }

private:
    // How a source is heard in this frame.
    struct Heard {
        SoundSource* source;
        SoundDevice::Settings settings;
    };

    void Update();
    void KeepTime(float seconds);
    void Listen();
    void Play();
    void OpenDevice();

    std::vector<SoundSource*> playing;  // in the order of their start
    std::vector<SoundListener*> listeners;
    std::vector<Heard> heard;
    std::unique_ptr<SoundDevice> device;
    static constexpr double FIRST_DELAY = 2;             // in seconds; it grows with every failure
    double nextAttempt = 0, attemptDelay = FIRST_DELAY;  // to open a device
};

}
