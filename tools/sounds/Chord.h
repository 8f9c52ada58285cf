// Names of notes and chords.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Brastel {

struct Chord {
    int bass = 0;            // as a half-tone of the octave: 0 is c
    std::vector<int> tones;  // likewise, from the root up

    // The n-th tone from 1, each in the octave that begins at `lowest`; those beyond the last are the same an
    // octave higher. 0: the bass.
    float Tone(int n, float lowest) const;
};

// "c4" is 60, "f#3" and "gb3" 54. Null for other texts.
std::optional<float> ReadPitch(const std::string& text);
// "Am9", "F#maj7", "C/E"
Chord ReadChord(const std::string& text);

}
