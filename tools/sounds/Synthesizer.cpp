/*
 * Plays each note into three stereo buffers of one fixed length: the dry sound, and what goes to
 * the room and to the echoes. Once a BLOCK a note gets new pitch, filters and loudness, and its
 * oscillators then run sample by sample. When all notes are in, the echoes are added and then the
 * room, which takes in the echoes too, so that order matters. A loop wraps what runs past its end
 * round to its start, while other pieces lose their silent end. Chance is seeded from the number
 * of the note, so a piece comes out alike each time.
 */
#include "tools/sounds/Synthesizer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

#include "engine/base/Error.h"

namespace Brastel {

namespace {

constexpr float PI = std::numbers::pi_v<float>;
// Everything that moves slower than the sound itself is worked out once for so many samples.
constexpr int BLOCK = 16;
constexpr float BLOCK_TIME = float(BLOCK) / SAMPLE_RATE;

float Hertz(float pitch) { return 440 * std::exp2((pitch - 69) / 12); }

// Of a whole turn = 1
float Sine(float turns) {
    // The table has one value more than SIZE, so that the last place too has a neighbour to blend
    // with.
    constexpr int SIZE = 4096;
    static const std::vector<float> table = [] {
        std::vector<float> values(SIZE + 1);
        for (int i = 0; i <= SIZE; ++i) values[size_t(i)] = std::sin(2 * PI * float(i) / SIZE);
        return values;
    }();
    turns -= std::floor(turns);
    float place = turns * SIZE;
    // A tiny negative turn can round up to exactly 1, which makes the place 4096; the limit keeps
    // i + 1 inside the table.
    auto i = std::min(size_t(place), size_t(SIZE - 1));
    return table[i] + (table[i + 1] - table[i]) * (place - float(i));
}

// The same noise in every build.
struct Chance {
    uint32_t state = 1;
    float Next() {  // -1..1
        state = state * 1664525 + 1013904223;
        return float(int32_t(state)) / 2147483648.f;
    }
};

// Rounds the corner of a wave that jumps by 2 where a turn begins: without it, high notes sound rough.
float Corner(float turn, float step) {
    // `step` is the part of a turn that one sample takes. Only within one step of the jump is the
    // wave bent towards the middle: at turn 0 this gives -1, so a saw of -1 becomes 0.
    if (turn < step) {
        turn /= step;
        return turn + turn - turn * turn - 1;
    }
    if (turn > 1 - step) {
        turn = (turn - 1) / step;
        return turn * turn + turn + turn + 1;
    }
    return 0;
}

// Lets through what is below or above a frequency.
struct Filter {
    float a1 = 0, a2 = 0, a3 = 0, damping = 1, first = 0, second = 0;

    // Changes only the factors and leaves `first` and `second` alone, so the cutoff can move
    // during a note without a break. The frequency stays under half the sample rate, where the
    // tangent would run away, and the damping stays above zero for a resonance up to 1.
    void Set(float frequency, float resonance) {
        float g = std::tan(PI * std::clamp(frequency, 15.f, 0.46f * SAMPLE_RATE) / SAMPLE_RATE);
        damping = 1.41f * (1 - 0.93f * resonance);
        a1 = 1 / (1 + g * (g + damping));
        a2 = g * a1;
        a3 = g * a2;
    }
    float Low(float in) {
        float v3 = in - second, v1 = a1 * first + a2 * v3, v2 = second + a2 * first + a3 * v3;
        first = 2 * v1 - first;
        second = 2 * v2 - second;
        return v2;
    }
    float High(float in) {
        float v3 = in - second, v1 = a1 * first + a2 * v3, v2 = second + a2 * first + a3 * v3;
        first = 2 * v1 - first;
        second = 2 * v2 - second;
        return in - damping * v1 - v2;
    }
};

enum class Wave { SINE, TRIANGLE, SAW, SQUARE, NOISE, STRING };

Wave ReadWave(const std::string& name) {
    constexpr std::string_view NAMES[] = {"sine", "triangle", "saw", "square", "noise", "string"};
    auto found = std::ranges::find(NAMES, std::string_view(name));
    if (found == std::end(NAMES)) throw InvalidDataError("there is no wave \"" + name + "\"");
    // The names stand in the order of the enum, so the index is the value: "saw" is 2, which is
    // Wave::SAW.
    return Wave(found - NAMES);
}

// One source of a note; in unison, several sound at once.
struct Oscillator {
    Wave wave;
    float turn = 0, modulator = 0, step = 0, detune = 0, left = 1, right = 1;
    Chance chance;
    std::vector<float> string;  // a burst of noise that runs round and loses its edge: a plucked string
    size_t place = 0;

    void Pluck(float hertz) {
        // One round of the string is one turn of the wave. Blending neighbours in Next delays it
        // by about half a sample, which is taken off here: 440 Hz gives 100.2 - 0.5, rounded to
        // 100. Next needs at least two values.
        string.resize(std::max<size_t>(2, size_t(std::lround(SAMPLE_RATE / hertz - 0.5f))));
        float last = 0;
        for (float& value : string) value = last = 0.5f * (last + chance.Next());
        // What isn't zero in the mean would run round for ever, as no edge wears it off.
        const float mean = std::accumulate(string.begin(), string.end(), 0.f) / float(string.size());
        for (float& value : string) value -= mean;
    }

    float Next(const Voice& voice, float depth) {
        if (wave == Wave::NOISE) return chance.Next();
        if (wave == Wave::STRING) {
            size_t next = place + 1 == string.size() ? 0 : place + 1;
            float value = string[place];
            // Blending with the neighbour wears off high tones first, and the factor just under a
            // half lets the rest fade too. Noise and string return before `step` is used, so bend
            // and vibrato don't reach them.
            string[place] = 0.4985f * (value + string[next]);
            place = next;
            return 1.6f * value;
        }
        turn += step;
        turn -= std::floor(turn);
        if (wave == Wave::SINE) {
            if (depth <= 0) return Sine(turn);
            modulator += step * voice.fm[0];
            return Sine(turn + depth * Sine(modulator));
        }
        if (wave == Wave::TRIANGLE) return 4 * std::abs(turn - 0.5f) - 1;
        float saw = 2 * turn - 1 - Corner(turn, step);
        if (wave == Wave::SAW) return saw;
        // A square is a saw less the same saw half a turn on: at turn 0.25 that is -0.5 - 0.5 =
        // -1, at 0.75 it is 0.5 + 0.5 = 1.
        float half = turn < 0.5f ? turn + 0.5f : turn - 0.5f;
        return saw - (2 * half - 1 - Corner(half, step));
    }
};

struct Stereo {
    std::vector<float> left, right;
    explicit Stereo(size_t count) : left(count), right(count) {}
};

class Player {
public:
    explicit Player(const Piece& piece)
        : piece(piece), count(Length()), dry(count), room(count), echo(count), loops(piece.loopLength > 0) {}

    Samples Render() {
        for (size_t i = 0; i < piece.notes.size(); ++i) PlayNote(piece.notes[i], uint32_t(i + 1));
        AddEchoes();
        AddRoom();
        if (!loops) DropSilence();
        return {std::move(dry.left), std::move(dry.right)};
    }

private:
    size_t Length() const {
        if (piece.loopLength > 0) return size_t(std::llround(piece.loopLength * SAMPLE_RATE));
        double end = 0;
        for (const Note& note : piece.notes) end = std::max(end, note.time + Duration(note));
        return size_t((end + piece.roomTime) * SAMPLE_RATE) + BLOCK;
    }

    static double Duration(const Note& note) {
        const Voice& voice = *note.voice;
        // A fall is followed for 1.3 times its given time, when about 0.0015 is left. A Voice with
        // its default settings and no length takes 0.004 + 0.39 seconds; a length of 0.2 ends it
        // at 0.33.
        double ringing = voice.attack + voice.decay * 1.3;
        return voice.sustain > 0 ? std::max<double>(note.length, voice.attack) + voice.release * 1.3
               : note.length > 0 ? std::min(ringing, note.length + voice.release * 1.3)
                                 : ringing;
    }

    // 0..1; falls by 43 decibels in the time that the voice gives.
    static float Loudness(const Voice& voice, float time, float length) {
        auto fall = [](float since, float whole) { return since <= 0 ? 1 : std::exp(-5 * since / whole); };
        float value = time < voice.attack
                          ? time / voice.attack
                          : voice.sustain + (1 - voice.sustain) * fall(time - voice.attack, voice.decay);
        return length > 0 ? value * fall(time - length, voice.release) : value;
    }

    // The voices make room for the drum just after it.
    float Ducking(double time, float duck) const {
        if (duck <= 0 || piece.kicks.empty()) return 1;
        auto next = std::ranges::upper_bound(piece.kicks, time);
        // In a loop, a time before the first kick looks back to the last one of the round before:
        // with a loop of 8 seconds and a kick at 7.5, time 0.1 is 0.6 after it. The search needs
        // the kicks in rising order.
        double last = next == piece.kicks.begin() ? piece.kicks.back() - piece.loopLength : *(next - 1);
        return 1 - duck * float(std::exp(-(time - last) / 0.11));
    }

    void PlayNote(const Note& note, uint32_t number) {
        const Voice& voice = *note.voice;
        Chance chance{number * 2654435761u};
        for (int i = 0; i < 3; ++i) chance.Next();
        // Looseness only delays, by up to 24 milliseconds at 1. Timing draws first and volume
        // second; swapping them would change how loose notes come out.
        const double start = std::max(0., note.time + (1 + chance.Next()) * 0.012 * voice.loose);
        const float volume = voice.volume * note.volume * (1 + 0.25f * voice.loose * chance.Next());
        const float duration = float(Duration(note));
        auto at = size_t(start * SAMPLE_RATE);

        std::vector<Oscillator> oscillators(size_t(std::max(1.f, voice.unison[0])));
        // Sources out of step add up by the root of their number: four are about twice as loud as
        // one, so each gets half.
        const float share = 1 / std::sqrt(float(oscillators.size()));
        for (size_t i = 0; i < oscillators.size(); ++i) {
            Oscillator& one = oscillators[i];
            float side = oscillators.size() == 1 ? 0 : 2 * float(i) / float(oscillators.size() - 1) - 1;
            one.wave = ReadWave(voice.wave);
            one.chance.state = number * 7919 + uint32_t(i) * 104729;
            one.detune = side * voice.unison[1];
            one.turn = oscillators.size() == 1 ? 0 : 0.5f + 0.5f * one.chance.Next();
            float place = std::clamp(voice.pan + side * voice.unison[2], -1.f, 1.f);
            // Cosine and sine keep the sum of the squares the same wherever the sound is placed;
            // in the middle both are 0.707.
            one.left = share * std::cos((place + 1) * PI / 4);
            one.right = share * std::sin((place + 1) * PI / 4);
            if (one.wave == Wave::STRING) one.Pluck(Hertz(note.pitch + one.detune));
        }
        // Without width both sides are alike but for their loudness, and need working out only once.
        const bool wide = oscillators.size() > 1 && voice.unison[2] > 0;
        Filter low[2], high[2];
        float loudness = 0;
        for (float time = 0; time < duration; time += BLOCK_TIME) {
            const float pitch = note.pitch + voice.bend[0] * std::max(0.f, 1 - time / voice.bend[1]) +
                                voice.vibrato[0] * std::min(1.f, time / std::max(voice.vibrato[2], 0.001f)) *
                                    Sine(time * voice.vibrato[1]);
            // Sine counts in turns, so a depth in radians is divided by 2 * PI.
            const float depth = voice.fm[1] * std::exp(-5 * time / voice.fm[2]) / (2 * PI);
            const float cutoff = voice.low * std::exp2(voice.sweep[0] * std::exp(-5 * time / voice.sweep[1]));
            for (int side = 0; side < (wide ? 2 : 1); ++side) {
                low[side].Set(cutoff, voice.resonance);
                high[side].Set(voice.high, 0);
            }
            for (Oscillator& one : oscillators) one.step = Hertz(pitch + one.detune) / SAMPLE_RATE;
            // This is the loudness at the end of the block, approached in equal parts, as a jump
            // between blocks could be heard as a click. The last factor fades out the final 5
            // milliseconds and can fall below zero in the last block, hence the limit in the next
            // step.
            const float end = volume * Loudness(voice, time + BLOCK_TIME, float(note.length)) *
                              Ducking(start + double(time), voice.duck) *
                              std::min(1.f, (duration - time - BLOCK_TIME) / 0.005f);
            const float rise = (std::max(end, 0.f) - loudness) / BLOCK;

            for (int i = 0; i < BLOCK; ++i) {
                float left = 0, right = 0;
                for (Oscillator& one : oscillators) {
                    float value = one.Next(voice, depth);
                    left += value * (wide ? one.left : share);
                    if (wide) right += value * one.right;
                }
                loudness += rise;
                left = Shape(left, low[0], high[0], voice) * loudness;
                if (wide) {
                    right = Shape(right, low[1], high[1], voice) * loudness;
                } else {
                    // The right side must be worked out first, as the next line changes `left`.
                    right = left * std::sin((voice.pan + 1) * PI / 4);
                    left *= std::cos((voice.pan + 1) * PI / 4);
                }
                Add(at++, left, right, voice);
            }
        }
    }

    static float Shape(float value, Filter& low, Filter& high, const Voice& voice) {
        // Drive comes before the filters, so that they also act on the overtones it adds. Each
        // call moves the filters on, so it must run once for each sample and side.
        if (voice.drive > 0) value = std::tanh(value * (1 + 4 * voice.drive)) / (1 + voice.drive);
        if (voice.low < 20000 || voice.sweep[0] != 0) value = low.Low(value);
        return voice.high > 20 ? high.High(value) : value;
    }

    void Add(size_t at, float left, float right, const Voice& voice) {
        if (at >= count) {
            if (!loops) return;
            at %= count;
        }
        dry.left[at] += left;
        dry.right[at] += right;
        room.left[at] += left * voice.room;
        room.right[at] += right * voice.room;
        echo.left[at] += left * voice.echo;
        echo.right[at] += right * voice.echo;
    }

    // Calls `step` for each sample. Loops are gone through twice: what the first round leaves behind is what
    // the second begins with, and only that one is heard.
    template <class Step>
    void GoThrough(Step step) {
        for (int pass = loops ? 0 : 1; pass < 2; ++pass) {
            for (size_t i = 0; i < count; ++i) step(i, pass == 1);
        }
    }

    // They change sides, and each is a little duller than the one before.
    void AddEchoes() {
        const auto length = size_t(piece.echoTime * SAMPLE_RATE);
        std::vector<float> left(length), right(length);
        float dullLeft = 0, dullRight = 0;
        size_t place = 0;
        GoThrough([&](size_t i, bool heard) {
            // Read before the place is written over, so a sound comes back after `length` samples,
            // about 13230 for 0.3 seconds.
            const float outLeft = left[place], outRight = right[place];
            dullLeft += 0.4f * (outLeft - dullLeft);
            dullRight += 0.4f * (outRight - dullRight);
            left[place] = echo.left[i] + float(piece.echoes) * dullRight;
            // The right side takes in less than a third, so the echoes of a sound in the middle
            // begin mostly on the left.
            right[place] = float(piece.echoes) * dullLeft + 0.3f * echo.right[i];
            place = (place + 1) % length;
            if (!heard) return;
            dry.left[i] += outLeft;
            dry.right[i] += outRight;
            room.left[i] += 0.25f * outLeft;
            room.right[i] += 0.25f * outRight;
        });
    }

    // What is left of the end when nobody hears it any more.
    void DropSilence() {
        constexpr float HEARD = 0.001f;
        constexpr size_t FADE = SAMPLE_RATE / 50;
        float peak = 0;
        for (float value : dry.left) peak = std::max(peak, std::abs(value));
        // The cut stops at FADE samples, so that the fade has enough to work on. If the left side
        // is silent the peak is 0 and nothing is cut.
        size_t end = count;
        while (end > FADE && std::abs(dry.left[end - 1]) < HEARD * peak) --end;
        for (size_t i = 0; i < FADE; ++i) {
            dry.left[end - 1 - i] *= float(i) / FADE;
            dry.right[end - 1 - i] *= float(i) / FADE;
        }
        dry.left.resize(end);
        dry.right.resize(end);
    }

    // Eight delays that feed each other, of lengths without a common measure.
    void AddRoom() {
        constexpr std::array<size_t, 8> LENGTHS = {1123, 1367, 1597, 1811, 2053, 2297, 2543, 2801};
        std::array<std::vector<float>, 8> lines;
        std::array<size_t, 8> places{};
        std::array<float, 8> keep, dull{};
        for (size_t n = 0; n < 8; ++n) {
            lines[n].resize(LENGTHS[n]);
            // Makes each line lose 60 decibels in roomTime whatever its length: with 0.5 seconds
            // the shortest keeps 0.70 a round, the longest 0.42.
            keep[n] = std::pow(10.f, -3 * float(LENGTHS[n]) / float(piece.roomTime * SAMPLE_RATE));
        }
        GoThrough([&](size_t i, bool heard) {
            std::array<float, 8> out;
            float sum = 0;
            for (size_t n = 0; n < 8; ++n) {
                dull[n] += 0.45f * (lines[n][places[n]] * keep[n] - dull[n]);
                out[n] = dull[n];
                sum += out[n];
            }
            // All outputs must be known before a line is written. Taking a quarter of the sum from
            // each mixes the eight without adding energy: a lone 1 becomes 0.75 and seven times
            // -0.25, whose squares add up to 1.
            for (size_t n = 0; n < 8; ++n) {
                lines[n][places[n]] = out[n] - 0.25f * sum + (n % 2 ? room.right[i] : room.left[i]);
                places[n] = places[n] + 1 == LENGTHS[n] ? 0 : places[n] + 1;
            }
            if (!heard) return;
            dry.left[i] += 0.5f * (out[0] - out[2] + out[4] - out[6]);
            dry.right[i] += 0.5f * (out[1] - out[3] + out[5] - out[7]);
        });
    }

    // The members are set up in this order: the length needs the piece, and the buffers need the
    // length. The piece is only referred to, so it must outlive the player.
    const Piece& piece;
    size_t count;
    Stereo dry, room, echo;
    bool loops;
};

}

Samples Play(const Piece& piece) { return Player(piece).Render(); }

}
