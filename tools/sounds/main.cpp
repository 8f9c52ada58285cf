// build-sounds CONTENT OUTPUT
//
// Plays the pieces of content/sounds and content/music (Piece.h tells their form) into sound files, and
// writes the index by which the game finds them. Only what has changed is built. All effects come out equally
// loud, and all music, unless a piece asks for more or less; what the encoder then made of it is measured
// again.
#include <atomic>
#include <cmath>
#include <cstdio>
#include <mutex>
#include <pugixml.hpp>
#include <set>
#include <sstream>
#include <thread>

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "tools/sounds/Loudness.h"
#include "tools/sounds/SoundFile.h"

namespace Brastel {

namespace {

constexpr double LOUDNESS_OF_EFFECTS = -15, LOUDNESS_OF_MUSIC = -19, TOLERANCE = 1.5;  // in decibels
// Change it with anything in this program that changes what comes out.
constexpr std::string_view VERSION = "2";
// Voices for all pieces of a folder.
constexpr std::string_view SHARED_VOICES = "voices.txt";

struct Job {
    std::string address, source;  // "sounds/jump" and the text
    const VoiceMap* voices;
    uint64_t fingerprint;

    std::string FileName() const {
        std::string name = address;
        name.replace(name.find('/'), 1, "-");
        char stamp[20];
        std::snprintf(stamp, sizeof(stamp), "-%08x", unsigned(fingerprint ^ fingerprint >> 32));
        return name + stamp + (address.starts_with("music/") ? ".ogg" : ".flac");
    }
};

uint64_t Fingerprint(std::string_view data, uint64_t seed) {
    for (unsigned char byte : data) seed = (seed ^ byte) * 0x100000001b3u;
    return seed;
}

// The file has its name only when all of it is there.
void Build(const Job& job, const std::string& output) {
    Piece piece = ReadPiece(job.address, job.source, *job.voices);
    Samples samples = Play(piece);
    const double wanted = (piece.isMusic ? LOUDNESS_OF_MUSIC : LOUDNESS_OF_EFFECTS) + piece.loudness;
    SetLoudness(samples, piece.isMusic, wanted);
    const std::string path = output + "/" + job.FileName(), half = path + ".half";
    WriteSound(half, samples, piece.isMusic);

    const Samples heard = ReadSound(half);
    const Measure measure = MeasureLoudness(heard, piece.isMusic);
    if (heard.Count() != samples.Count())
        throw InvalidDataError(job.address + ": the encoder changed its length");
    if (measure.peak >= 1) throw InvalidDataError(job.address + " is too loud");
    if (std::abs(measure.loudness - wanted) > TOLERANCE) {
        throw InvalidDataError(
            job.address + " can't be made as loud as the others: its peaks stand out too much");
    }
    Files::Move(half, path);
}

void BuildAll(const std::vector<Job>& jobs, const std::string& output) {
    std::atomic<size_t> next = 0;
    std::mutex guard;
    std::string problems;
    auto work = [&] {
        for (size_t n = next++; n < jobs.size(); n = next++) {
            try {
                Build(jobs[n], output);
            } catch (...) {
                std::scoped_lock lock(guard);
                problems += Log::CurrentException() + "\n";
            }
        }
    };
    {
        std::vector<std::jthread> threads;
        for (unsigned n = 0; n < std::max(1u, std::thread::hardware_concurrency()); ++n)
            threads.emplace_back(work);
    }
    if (!problems.empty()) throw InvalidDataError(problems);
}

void Run(const std::string& content, const std::string& output) {
    Files::MakeFolder(output);
    pugi::xml_document index;
    pugi::xml_node root = index.append_child("Content");
    std::set<std::string> kept = {"index.xml"};
    std::vector<Job> missing;
    std::map<std::string, VoiceMap> voices;
    // Music takes longest, so it comes first.
    for (std::string folder : {"music", "sounds"}) {
        const std::string path = content + "/" + folder + "/";
        const std::string shared = Files::ReadText(path + std::string(SHARED_VOICES));
        voices[folder] = ReadVoices(path + std::string(SHARED_VOICES), shared);
        const uint64_t seed = Fingerprint(shared, Fingerprint(VERSION, 0xcbf29ce484222325u));
        for (const std::string& name : Files::List(path)) {
            if (name == SHARED_VOICES) continue;
            Job job{
                folder + "/" + name.substr(0, name.rfind('.')), Files::ReadText(path + name), &voices[folder],
                0};
            job.fingerprint = Fingerprint(job.source, seed);
            pugi::xml_node entry = root.append_child("File");
            entry.append_attribute("kind") = "sound";
            entry.append_attribute("address") = job.address.c_str();
            entry.append_attribute("file") = job.FileName().c_str();
            kept.insert(job.FileName());
            if (!Files::Exists(output + "/" + job.FileName())) missing.push_back(std::move(job));
        }
    }
    BuildAll(missing, output);

    std::ostringstream text;
    index.save(text, "  ");
    if (!Files::Exists(output + "/index.xml") || Files::ReadText(output + "/index.xml") != text.str()) {
        Files::Write(output + "/index.xml", text.str());
    }
    for (const std::string& name : Files::List(output)) {
        if (!kept.contains(name)) Files::Delete(output + "/" + name);
    }
}

}

}

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("build-sounds CONTENT OUTPUT\n", stderr);
        return 2;
    }
    try {
        Brastel::Run(arguments[1], arguments[2]);
    } catch (...) {
        std::fprintf(stderr, "error: sounds: %s\n", Brastel::Log::CurrentException().c_str());
        return 1;
    }
}
