// Lets one list of fields serve both directions. A kind of state is coded by a function that goes through its
// fields in the order of the stream, called with a FieldWriter to write them, with a FieldReader to read
// them.
//
//     template <class Fields>
//     void CodeSaw(Fields& fields, StateOf<Fields, SawEntityState>& state, const SawEntityState& base) {
//         fields.Delta(state.direction, -1, 1, base.direction);
//     }
//
// Only new versions are written. Where older ones take more than a condition, they stand under
// `if constexpr (Fields::READS)`.
#pragma once

#include <cmath>

#include "engine/base/Color.h"
#include "engine/base/Vector.h"
#include "engine/data/Describe.h"
#include "src/shared/game/Sequence.h"
#include "src/shared/replay/GameStateReader.h"
#include "src/shared/replay/GameStateWriter.h"

namespace Brastel {

struct FieldWriter {
    static constexpr bool READS = false;
    template <class T>
    using State = const T;

    // Without a base.
    void Plain(bool value) { writer.Write(value); }
    void Plain(uint8_t value) { writer.Write(value); }
    void Plain(int32_t value, int32_t min, int32_t max) { writer.Write(value, min, max); }
    void Plain(Vector2 value) {
        writer.Write(value.x);
        writer.Write(value.y);
    }
    void Sign(int32_t value) { writer.WriteSign(value); }
    template <DescribedEnum T>
    void Plain(T value) {
        writer.Write(int32_t(value), 0, EnumCount<T>());
    }

    void Delta(int32_t value, int32_t base) { writer.WriteDelta(value, base); }
    void Delta(float value, float base) { writer.WriteDelta(value, base); }
    void Delta(double value, double base) { writer.WriteDelta(value, base); }
    void Delta(Vector2 value, Vector2 base) {
        writer.WriteDelta(value.x, base.x);
        writer.WriteDelta(value.y, base.y);
    }
    void Delta(const Color& value, const Color& base) {
        writer.WriteDelta(value.r, base.r);
        writer.WriteDelta(value.g, base.g);
        writer.WriteDelta(value.b, base.b);
        writer.WriteDelta(value.a, base.a);
    }
    void Delta(int32_t value, int32_t min, int32_t max, int32_t base) {
        writer.WriteDelta(value, min, max, base);
    }
    void Delta(const Sequence& value, const Sequence& base) {
        writer.WriteDelta(value.Value, value.MinValue, value.MaxValue, base.Value);
    }
    template <DescribedEnum T>
    void Delta(T value, T base, int32_t max = EnumCount<T>()) {
        writer.WriteDelta(int32_t(value), 0, max, int32_t(base));
    }
    void Angle(float value, float base, float resolution) { writer.WriteDeltaAngle(value, base, resolution); }

    GameStateWriter& writer;
    int32_t version;
};

// Refuses what the game could trip over: values without a name, and numbers that aren't finite.
struct FieldReader {
    static constexpr bool READS = true;
    template <class T>
    using State = T;

    void Plain(bool& value) { value = reader.ReadBoolean(); }
    void Plain(uint8_t& value) { value = reader.ReadByte(); }
    void Plain(int32_t& value, int32_t min, int32_t max) { value = reader.ReadBits(min, max); }
    void Plain(Vector2& value) {
        value.x = Finite(reader.ReadSingle());
        value.y = Finite(reader.ReadSingle());
    }
    void Sign(int32_t& value) { value = reader.ReadSign(); }
    template <DescribedEnum T>
    void Plain(T& value) {
        value = Named<T>(reader.ReadBits(0, EnumCount<T>()));
    }

    void Delta(int32_t& value, int32_t base) { value = reader.ReadDeltaInt(base); }
    void Delta(float& value, float base) { value = Finite(reader.ReadDeltaSingle(base)); }
    void Delta(double& value, double base) { value = Finite(reader.ReadDeltaDouble(base)); }
    void Delta(Vector2& value, Vector2 base) {
        Delta(value.x, base.x);
        Delta(value.y, base.y);
    }
    void Delta(Color& value, const Color& base) {
        Delta(value.r, base.r);
        Delta(value.g, base.g);
        Delta(value.b, base.b);
        Delta(value.a, base.a);
    }
    void Delta(int32_t& value, int32_t min, int32_t max, int32_t base) {
        value = reader.ReadDeltaBits(min, max, base);
    }
    void Delta(Sequence& value, const Sequence& base) {
        value.Value = reader.ReadDeltaBits(value.MinValue, value.MaxValue, base.Value);
    }
    template <DescribedEnum T>
    void Delta(T& value, T base, int32_t max = EnumCount<T>()) {
        value = Named<T>(reader.ReadDeltaBits(0, max, int32_t(base)));
    }
    void Angle(float& value, float base, float resolution) {
        value = reader.ReadDeltaAngle(base, resolution);
    }

    template <class T>
    static T Finite(T value) {
        if (!std::isfinite(value)) throw InvalidDataError("A number isn't finite");
        return value;
    }
    template <DescribedEnum T>
    static T Named(int32_t value) {
        if (value >= EnumCount<T>()) throw InvalidDataError("A value has no name");
        return T(value);
    }

    GameStateReader& reader;
    int32_t version;
};

// What the fields belong to; only a reader may change it.
template <class Fields, class T>
using StateOf = typename Fields::template State<T>;

}
