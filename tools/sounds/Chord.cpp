/*
 * Turns the names of notes and chords into half-tones. ReadLetter reads the letter and accidental
 * for both ReadPitch, which adds an octave, and ReadChord, which looks up the rest of the name in
 * KINDS. A chord keeps its tones folded into one octave, and Tone later puts them at a real
 * height.
 */
#include "tools/sounds/Chord.h"

#include <cmath>

#include "engine/base/Error.h"

namespace Brastel {

namespace {

struct Kind {
    std::string_view name;
    std::vector<int> tones;
};
// Half-tones above the root. The whole rest of a name must match, so the order of the entries
// doesn't matter.
const Kind KINDS[] = {
    {"", {0, 4, 7}},
    {"m", {0, 3, 7}},
    {"5", {0, 7}},
    {"6", {0, 4, 7, 9}},
    {"m6", {0, 3, 7, 9}},
    {"7", {0, 4, 7, 10}},
    {"m7", {0, 3, 7, 10}},
    {"maj7", {0, 4, 7, 11}},
    {"9", {0, 4, 7, 10, 14}},
    {"m9", {0, 3, 7, 10, 14}},
    {"maj9", {0, 4, 7, 11, 14}},
    {"69", {0, 4, 7, 9, 14}},
    {"add9", {0, 4, 7, 14}},
    {"madd9", {0, 3, 7, 14}},
    {"sus2", {0, 2, 7}},
    {"sus4", {0, 5, 7}},
    {"7sus4", {0, 5, 7, 10}},
    {"dim", {0, 3, 6}},
    {"dim7", {0, 3, 6, 9}},
    {"m7b5", {0, 3, 6, 10}},
    {"aug", {0, 4, 8}},
    {"7b9", {0, 4, 7, 10, 13}},
    {"mmaj7", {0, 3, 7, 11}}};

// Reads the letter and its accidental at the start; -1: there is none.
int ReadLetter(std::string_view text, size_t& length) {
    // Begins at a, not at c.
    constexpr int HALF_TONES[] = {9, 11, 0, 2, 4, 5, 7};
    if (text.empty()) return -1;
    char letter = char(text[0] | 0x20);
    if (letter < 'a' || letter > 'g') return -1;
    length = 1;
    int tone = HALF_TONES[letter - 'a'];
    if (text.size() > 1 && (text[1] == '#' || text[1] == 'b')) {
        length = 2;
        // A flat adds 11 rather than taking 1 away, so the remainder never gets negative: "cb" is
        // 0 + 11 = 11.
        tone += text[1] == '#' ? 1 : 11;
    }
    return tone % 12;
}

}

float Chord::Tone(int n, float lowest) const {
    const int count = int(tones.size());
    const int tone = n == 0 ? bass : tones[size_t((n - 1) % count)];
    const int low = int(std::lround(lowest));
    // The second + 12 is for C++'s negative remainders: tone 9 from 48 gives -39 % 12 = -3, then
    // 9, so 57.
    return float(low + ((tone - low) % 12 + 12) % 12 + (n > count ? 12 : 0));
}

std::optional<float> ReadPitch(const std::string& text) {
    size_t length = 0;
    int tone = ReadLetter(text, length);
    // The test of `tone` comes first, as back() needs a text that isn't empty.
    if (tone < 0 || text.size() != length + 1 || text.back() < '0' || text.back() > '9') return {};
    return float(tone + 12 * (text.back() - '0' + 1));
}

Chord ReadChord(const std::string& text) {
    std::string name = text.substr(0, text.find('/'));
    size_t length = 0;
    const int root = ReadLetter(name, length);
    for (const Kind& kind : KINDS) {
        if (root < 0 || name.substr(length) != kind.name) continue;
        Chord chord;
        chord.bass = root;
        if (name.size() < text.size())
            chord.bass = ReadLetter(std::string_view(text).substr(name.size() + 1), length);
        for (int tone : kind.tones) chord.tones.push_back((root + tone) % 12);
        // With a bad bass, as in "C/H", no other kind matches either and the loop ends in the
        // error.
        if (chord.bass >= 0) return chord;
    }
    throw InvalidDataError("there is no chord \"" + text + "\"");
}

}
