/*
 * A snapshot is coded as the time, the game's logic state and the character against its state at
 * the start of the level, closed by a check. Stored runs put a head with the version in front,
 * which must be read first because Read needs that version. Details travel apart from the
 * snapshots, as a counted list in which each entry is a difference from the one before. They are
 * coded in the current version only.
 */
#include "src/shared/replay/OnlineSnapshot.h"

#include <limits>

#include "engine/base/Error.h"
#include "engine/base/Unicode.h"
#include "src/shared/replay/CharacterEntitySerializer.h"
#include "src/shared/replay/GameSerializer.h"
#include "src/shared/replay/Replay.h"

namespace Brastel {

namespace {

// Seeds may be negative, which plain numbers can't.
template <class Fields>
void CodeSeed(Fields& fields, StateOf<Fields, int64_t>& seed, int64_t base) {
    using Half = std::numeric_limits<int32_t>;
    // The shift keeps the sign in the upper half: a seed of -1 splits into -1 and -1.
    auto upper = int32_t(seed >> 32), lower = int32_t(seed);
    fields.Delta(upper, Half::min(), Half::max(), int32_t(base >> 32));
    fields.Delta(lower, Half::min(), Half::max(), int32_t(base));
    // The lower half must lose its sign first. For the seed 8589934591 the halves are 1 and -1;
    // without the cast, -1 would widen to all ones and wipe out the upper half.
    if constexpr (Fields::READS) seed = int64_t(upper) << 32 | uint32_t(lower);
}

// What seldom changes is a difference from the details before.
template <class Fields>
void CodeDetails(
    Fields fields, StateOf<Fields, OnlineSnapshot::Details>& details, const OnlineSnapshot::Details& before) {
    fields.Delta(details.time, before.time);
    fields.Delta(details.gravity, before.gravity);
    CodeSeed(fields, details.randomSeed, before.randomSeed);
}

}

void OnlineSnapshot::WriteHead(GameStateWriter& writer) {
    // Four letters and the four bytes of the version make up HEAD_SIZE.
    for (char letter : CHARACTER_REPLAY_MAGIC_NUMBER) writer.Write(uint8_t(letter));
    writer.Write(Replay::VERSION);
}

int32_t OnlineSnapshot::ReadHead(GameStateReader& reader) {
    std::string magic;
    while (magic.size() < CHARACTER_REPLAY_MAGIC_NUMBER.size()) magic += char(reader.ReadByte());
    if (magic != CHARACTER_REPLAY_MAGIC_NUMBER) {
        // The bytes may be anything, so they are made valid text before they go into the message.
        throw InvalidDataError("Invalid magic number " + Unicode::Repaired(std::move(magic)));
    }
    // Not checked against the supported versions here; that is left to the caller.
    return reader.ReadInt();
}

void OnlineSnapshot::Write(GameStateWriter& writer, const CharacterEntityState& base) const {
    writer.Write(time);
    FieldWriter{writer, Replay::VERSION}.Plain(gameLogicState);
    CharacterEntitySerializer::Serialize(writer, characterEntityState, base, Replay::VERSION);
    writer.WriteCheck();
}

void OnlineSnapshot::Read(GameStateReader& reader, const CharacterEntityState& base, int32_t version) {
    time = FieldReader::Finite(reader.ReadDouble());
    FieldReader{reader, version}.Plain(gameLogicState);
    CharacterEntitySerializer::Deserialize(reader, characterEntityState, base, version);
    reader.ReadCheck();
    // A reused snapshot would otherwise keep the details of an earlier moment. The new ones come
    // in a later frame.
    details.reset();
}

void OnlineSnapshot::WriteDetails(GameStateWriter& writer, std::span<const Details> details) {
    // The count is one byte, so there may be at most 255 entries.
    writer.Write(uint8_t(details.size()));
    // The first entry is coded against default values, which the reader starts from as well.
    Details before;
    for (const Details& one : details) {
        CodeDetails(FieldWriter{writer, Replay::VERSION}, one, before);
        GameSerializer::Serialize(writer, one.input, Replay::VERSION);
        // Each entry rests on the one before it, so none can be read alone or out of order.
        before = one;
    }
    writer.WriteCheck();
}

std::vector<OnlineSnapshot::Details> OnlineSnapshot::ReadDetails(GameStateReader& reader) {
    // A count of 0 gives an empty list, and only the check is left to read.
    std::vector<Details> details(reader.ReadByte());
    Details before;
    for (Details& one : details) {
        CodeDetails(FieldReader{reader, Replay::VERSION}, one, before);
        GameSerializer::Deserialize(reader, one.input, Replay::VERSION);
        before = one;
    }
    reader.ReadCheck();
    return details;
}

}
