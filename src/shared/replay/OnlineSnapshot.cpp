#include "src/shared/replay/OnlineSnapshot.h"

#include "src/shared/replay/CharacterEntitySerializer.h"
#include "src/shared/replay/Replay.h"

namespace Brastel {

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
}

}
