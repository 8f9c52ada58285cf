/*
 * Reads the text of a piece line by line into voices and timed notes. The first word of a line
 * decides what it is, and each line takes effect at once on the state that Reader holds, so order
 * matters: voices come before the lines that use them, a section before its parts, and tempo,
 * sections and parts before the song that plays them. PlaySong lays out the bars, PlayBar turns
 * steps into notes, and Finish sorts these by time.
 */
#include "tools/sounds/Piece.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <sstream>

#include "engine/base/Error.h"
#include "engine/files/Bytes.h"
#include "engine/object/FieldText.h"
#include "tools/sounds/Chord.h"

namespace Brastel {

namespace {

using Words = std::vector<std::string>;

// Points at `count` floats in a row inside a Voice, so it is valid only as long as that voice
// stays where it is.
struct Setting {
    std::string_view name;
    float* first;
    int count;
    bool isPitch = false;
};

std::vector<Setting> SettingsOf(Voice& v) {
    return {{"volume", &v.volume, 1},   {"pan", &v.pan, 1},         {"note", &v.note, 1, true},
            {"from", &v.from, 1, true}, {"attack", &v.attack, 1},   {"decay", &v.decay, 1},
            {"sustain", &v.sustain, 1}, {"release", &v.release, 1}, {"bend", v.bend, 2},
            {"vibrato", v.vibrato, 3},  {"unison", v.unison, 3},    {"fm", v.fm, 3},
            {"low", &v.low, 1},         {"high", &v.high, 1},       {"resonance", &v.resonance, 1},
            {"sweep", v.sweep, 2},      {"drive", &v.drive, 1},     {"room", &v.room, 1},
            {"echo", &v.echo, 1},       {"duck", &v.duck, 1},       {"loose", &v.loose, 1}};
}

float ToNumber(const std::string& word) {
    float value = 0;
    if (!ParseField(word, value)) throw InvalidDataError("\"" + word + "\" is not a number");
    return value;
}

// Pitches are tried first: "c4" gives 60, and what isn't a name has to be a number.
float ToPitch(const std::string& word) {
    if (std::optional<float> pitch = ReadPitch(word)) return *pitch;
    return ToNumber(word);
}

struct Section {
    std::vector<std::vector<Chord>> bars;
    // An empty list of bars is a voice that is switched off.
    std::map<std::string, std::vector<Words>> parts;  // by voice, one list of steps a bar
};

class Reader {
public:
    explicit Reader(VoiceMap voices) { piece.voices = std::move(voices); }

    void Read(const std::string& name, std::string_view text) {
        std::istringstream lines{std::string(text)};
        std::string line;
        for (int number = 1; std::getline(lines, line); ++number) {
            std::istringstream words(line);
            Words all;
            // Only a # at the start of a word begins a comment, so "f#3" and "F#m" are read as
            // they are.
            for (std::string word; words >> word && word[0] != '#';) all.push_back(word);
            if (all.empty()) continue;
            try {
                ReadLine(all);
            } catch (const std::exception& error) {
                // Errors from at(), for a missing word or an unknown section, come through here
                // too and get the name and line.
                throw InvalidDataError(name + ":" + std::to_string(number) + ": " + error.what());
            }
        }
    }

    Piece Finish() {
        // Songs add notes voice by voice, so they aren't in order yet. The sort is stable: notes
        // of the same time keep the order in which they were read.
        std::ranges::stable_sort(piece.notes, {}, &Note::time);
        // Moved, not copied: the notes were given addresses of voices in this map, and a copy
        // would leave them pointing into the reader.
        return std::move(piece);
    }

private:
    void ReadLine(const Words& words) {
        const std::string& first = words[0];
        if (first == "voice") return ReadVoice(words);
        if (first == "at") return ReadNote(words);
        if (first == "section") return ReadSection(words);
        if (first == "song") return PlaySong(words);
        // Until there is a section, the name of a voice isn't a part and ends in the error below.
        // Within one, a voice hides a setting of the same name.
        if (section && piece.voices.contains(first)) return ReadPart(words);

        const std::pair<std::string_view, double*> numbers[] = {
            {"tempo", &tempo},
            {"beats", &beats},
            {"swing", &swing},
            {"loop", &piece.loopLength},
            {"roomtime", &piece.roomTime},
            {"echotime", &piece.echoTime},
            {"echoes", &piece.echoes},
            {"loudness", &piece.loudness}};
        for (const auto& [name, value] : numbers) {
            if (name != first) continue;
            *value = ToNumber(words.at(1));
            return;
        }
        throw InvalidDataError("there is no voice or setting \"" + first + "\"");
    }

    Voice& FindVoice(const std::string& name) {
        auto found = piece.voices.find(name);
        if (found == piece.voices.end()) throw InvalidDataError("there is no voice \"" + name + "\"");
        return found->second;
    }

    void ReadVoice(const Words& words) {
        Voice voice;
        for (size_t i = 2; i < words.size();) {
            const std::string& name = words[i++];
            if (i >= words.size()) throw InvalidDataError("\"" + name + "\" has no value");
            if (name == "like") {
                // Replaces the whole voice, settings already read included, so "like" belongs
                // first.
                voice = FindVoice(words[i++]);
                continue;
            }
            if (name == "wave") {
                voice.wave = words[i++];
                continue;
            }
            auto settings = SettingsOf(voice);
            auto setting = std::ranges::find(settings, std::string_view(name), &Setting::name);
            if (setting == settings.end()) throw InvalidDataError("voices have no \"" + name + "\"");
            // Later values of a setting may be left out.
            for (int n = 0; n < setting->count && i < words.size(); ++n) {
                float value = 0;
                // The first value is required; a later word that isn't a number is taken as the
                // next setting's name. "vibrato 5 0.2 room 0.3" sets two of the three values and
                // leaves the third as it was.
                if (n > 0 && !ParseField(words[i], value)) break;
                setting->first[n] = setting->isPitch ? ToPitch(words[i]) : ToNumber(words[i]);
                ++i;
            }
        }
        // Stored only once the line is read in full, so a voice may be "like" its former self.
        // Reading a name again changes the voice in place, also for notes that already refer to
        // it.
        piece.voices[words.at(1)] = voice;
    }

    void ReadNote(const Words& words) {
        if (words.size() < 3) throw InvalidDataError("at TIME VOICE PITCH LENGTH LOUDNESS");
        const Voice& voice = FindVoice(words[2]);
        // The time and length are taken as they stand, without the tempo. Without a pitch the
        // voice's own note is played, and the loudness is 1 by default.
        double length = words.size() > 4 ? ToNumber(words[4]) : 0;
        piece.notes.push_back(
            {&voice, ToNumber(words[1]), length, words.size() > 3 ? ToPitch(words[3]) : voice.note,
             words.size() > 5 ? ToNumber(words[5]) : 1});
    }

    void ReadSection(const Words& words) {
        size_t i = 2;
        Section made;
        if (words.size() > 3 && words[2] == "like") {
            // A copy with bars and parts: later changes to the other section don't reach this one.
            made = sections.at(words[3]);
            i = 4;
        }
        // New chords replace the copied bars, while the parts stay. Without any, the bars of the
        // other section remain.
        if (i < words.size()) made.bars.clear();
        for (; i < words.size(); ++i) {
            std::vector<Chord>& bar = made.bars.emplace_back();
            std::istringstream names(words[i]);
            // One word is one bar, and commas divide it: "Am,F" is a bar of two chords.
            for (std::string name; std::getline(names, name, ',');) bar.push_back(ReadChord(name));
        }
        // Elements of a std::map keep their address when others are added, so the pointer stays
        // valid for the parts that follow.
        section = &(sections[words.at(1)] = std::move(made));
    }

    void ReadPart(const Words& words) {
        std::vector<Words> bars(1);
        for (size_t i = 1; i < words.size(); ++i) {
            if (words[i] == "|") {
                bars.emplace_back();
            } else {
                bars.back().push_back(words[i]);
            }
        }
        // The empty list is stored all the same, to replace a part that came with "like".
        if (words.at(1) == "off") bars.clear();
        section->parts[words[0]] = std::move(bars);
    }

    void PlaySong(const Words& words) {
        // With the defaults, 4 * 60 / 100 = 2.4 seconds. It is fixed here, so a tempo further down
        // doesn't change this song.
        const double barLength = beats * 60 / tempo;
        double start = 0;
        for (size_t i = 1; i < words.size(); ++i) {
            auto found = sections.find(words[i]);
            if (found == sections.end()) throw InvalidDataError("there is no section \"" + words[i] + "\"");
            for (size_t bar = 0; bar < found->second.bars.size(); ++bar, start += barLength) {
                // A part shorter than its section starts over: two bars under four play as 0, 1,
                // 0, 1.
                for (const auto& [name, bars] : found->second.parts) {
                    if (!bars.empty())
                        PlayBar(name, bars[bar % bars.size()], found->second.bars[bar], start, barLength);
                }
            }
        }
        piece.isMusic = true;
        // Replaces what a "loop" line above has set: the song loops over its whole length.
        piece.loopLength = start;
    }

    void PlayBar(
        const std::string& name, const Words& steps, const std::vector<Chord>& chords, double start,
        double barLength) {
        const Voice& voice = FindVoice(name);
        const double step = barLength / double(steps.size());
        for (size_t i = 0; i < steps.size(); ++i) {
            // Each "-" after a step makes it one step longer. This stops at the end of the bar, so
            // a "-" that opens a bar is silent.
            size_t end = i + 1;
            while (end < steps.size() && steps[end] == "-") ++end;
            std::string what = steps[i];
            if (what == "." || what == "-") continue;
            float volume = what.ends_with('^') ? 1.3f : what.ends_with('_') ? 0.6f : 1;
            // The mark has to go before ReadPitches sees the text. 1 means that there was none.
            if (volume != 1) what.pop_back();
            // With 16 steps, swing then moves steps 2 and 3, 6 and 7 and so on; the lengths stay
            // the same.
            double time = start + double(i) * step;
            // Swing delays every other eighth.
            if (steps.size() % 8 == 0 && i * 8 / steps.size() % 2 == 1) time += swing * barLength / 8;
            // Chords share the bar evenly: of two over eight steps, the first has steps 0 to 3,
            // the second 4 to 7.
            const Chord& chord = chords[i * chords.size() / steps.size()];
            for (float pitch : ReadPitches(what, chord, voice)) {
                piece.notes.push_back({&voice, time, double(end - i) * step, pitch, volume});
            }
            // Goes by the voice's name, and takes the time with its swing.
            if (name == "kick") piece.kicks.push_back(time);
        }
    }

    // "x" is the voice's own note, "c4" a fixed pitch, "*" the whole chord. Otherwise each digit
    // is a tone of the chord, counted from `voice.from` up: "135" plays three at once, and 0 is
    // the bass.
    static std::vector<float> ReadPitches(const std::string& what, const Chord& chord, const Voice& voice) {
        if (what == "x") return {voice.note};
        if (std::optional<float> pitch = ReadPitch(what)) return {*pitch};
        std::vector<float> pitches;
        if (what == "*") {
            for (int n = 1; n <= int(chord.tones.size()); ++n) pitches.push_back(chord.Tone(n, voice.from));
            return pitches;
        }
        for (char digit : what) {
            if (digit < '0' || digit > '9') throw InvalidDataError("\"" + what + "\" is nothing to play");
            pitches.push_back(chord.Tone(digit - '0', voice.from));
        }
        return pitches;
    }

    Piece piece;
    std::map<std::string, Section> sections;
    // The section that parts go to; null until the first "section" line.
    Section* section = nullptr;
    double tempo = 100, beats = 4, swing = 0;
};

}

// The reader works on its own copy of the voices, so a piece can change or add some without
// touching the caller's.
Piece ReadPiece(const std::string& name, std::string_view text, const VoiceMap& voices) {
    Reader reader(voices);
    reader.Read(name, text);
    return reader.Finish();
}

VoiceMap ReadVoices(const std::string& name, std::string_view text) {
    // Reads the text like any piece and keeps only its voices.
    return ReadPiece(name, text, {}).voices;
}

}
