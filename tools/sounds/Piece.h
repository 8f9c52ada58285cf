// What a sound file is made from: voices, and the notes that they play.
//
// The text form, one thing a line, # begins a comment:
//
//     voice bell  wave sine  fm 3.5 2 0.3  decay 0.8    its settings, listed in Voice below
//     voice ping  like bell  volume 0.5
//
// An effect says when each note sounds, in seconds: its start, voice, pitch, and where they matter its length
// and loudness.
//
//     at 0     bell e5
//     at 0.08  bell b5 0.2 0.7
//
// Music has sections. Each names its chords, one a bar or several with commas between, and what the voices
// play. Bars are parted by |, the steps of a bar are equally long, and a voice begins again when its bars are
// over.
//
//     tempo 92
//     section verse  Am9 Fmaj7 C G,Em7
//         bass  0 . . 0 . 3 . .        the bass of the chord, rests, its third note
//         keys  . * - .                 the whole chord, held for two steps
//         lead  a4 - c5 e5 | d5^ - - -  notes; ^ is louder, _ softer
//         kick  x . . . x . . .         the voice's own pitch
//     section chorus like verse  F G Am C
//         kick off
//     song verse verse chorus
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Brastel {

// Times are in seconds, pitches in half-tones.
struct Voice {
    std::string wave = "sine";  // sine, triangle, saw, square, noise or string
    float volume = 1, pan = 0;  // -1: left, 1: right
    float note = 60;            // its own pitch
    float from = 60;            // the lowest pitch at which it plays chords

    // Loudness: rises for `attack`, falls for `decay` to the part `sustain`, and after the note for
    // `release`.
    float attack = 0.004f, decay = 0.3f, sustain = 0, release = 0.1f;
    float bend[2] = {0, 0.1f};        // begins so much higher, reaches its pitch after the time
    float vibrato[3] = {0, 5, 0.3f};  // depth, times a second, full after the time
    float unison[3] = {1, 0, 0};      // how many at once, how far apart in pitch and (0..1) in space
    float fm[3] = {1, 0, 0.2f};       // of a sine: frequency of the modulator as a multiple, depth, its decay
    float low = 20000, high = 20;     // only what lies between the frequencies is heard
    float resonance = 0;              // at the upper one: 0..1
    float sweep[2] = {0, 0.1f};       // that one begins so many octaves higher, for the time
    float drive = 0;                  // adds warmth, then dirt
    float room = 0.1f, echo = 0;      // how much goes there
    float duck = 0;                   // how much it gives way to the voice called kick
    float loose = 0;                  // how inexactly it is played: 0..1
};

struct Note {
    const Voice* voice;
    double time, length;  // in seconds
    float pitch, volume;
};

struct Piece {
    bool isMusic = false;
    double loopLength = 0;                // of music and humming effects; 0: ends with its last note
    double loudness = 0;                  // in decibels, beside others of its kind
    double roomTime = 0.5;                // how long the room rings
    double echoTime = 0.3, echoes = 0.4;  // apart by the time, each so much of the one before
    std::map<std::string, Voice> voices;
    std::vector<Note> notes;
    std::vector<double> kicks;
};

using VoiceMap = std::map<std::string, Voice>;

// Throws an InvalidDataError that names the line. The given voices are there for the piece to use.
Piece ReadPiece(const std::string& name, std::string_view text, const VoiceMap& voices);
VoiceMap ReadVoices(const std::string& name, std::string_view text);

}
