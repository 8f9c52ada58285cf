/*
 * Writes the values that need more than a plain list of fields: property maps, actions of tile
 * scripts and dates. LayoutReader takes them back in the same order, so both must change together.
 */
#include "src/shared/level/files/LayoutWriter.h"

namespace Brastel {

void LayoutWriter::Put(const RavuPropertyMap& properties) {
    PutCount(properties.Count());
    for (const auto& [value, id] : properties) {
        // The id comes before the value because the reader learns from it which kind of value
        // follows; the kind itself isn't stored.
        Put(id);
        switch (GetKind(id)) {
            case RavuPropertyKind::BOOL:
                Put(value.BoolValue());
                break;
            case RavuPropertyKind::INT:
                Put(value.IntValue());
                break;
            case RavuPropertyKind::FLOAT:
                Put(value.FloatValue());
                break;
            case RavuPropertyKind::STRING:
                Put(value.StringValue());
                break;
            case RavuPropertyKind::VECTOR:
                Put(value.VectorValue());
                break;
            case RavuPropertyKind::COLOR:
                Put(value.ColorValue());
                break;
            case RavuPropertyKind::INT_LIST:
                Put(value.IntListValue());
                break;
            case RavuPropertyKind::VECTOR_LISTS:
                Put(value.VectorListsValue());
                break;
        }
    }
}

void LayoutWriter::Put(const GameScriptAction& action) {
    // Properties are stored as pairs of texts, in the form that the version being written uses.
    const SerializedGameScriptAction texts = action.ToSerialized(version);
    (*this)(action.type, action.wait);
    PutCount(texts.properties.size());
    for (const auto& [name, value] : texts.properties) (*this)(name, value);
}

// The ticks of a local date are those of the same moment in UTC.
void LayoutWriter::Put(DateTime date) {
    const uint64_t ticks = date.kind == DateTimeKind::LOCAL ? date.ToUtc().ticks : date.ticks;
    // One number holds both: the ticks in the low bits, the kind from bit DATE_KIND_SHIFT upwards.
    // The reader turns a local date back from UTC.
    Put(static_cast<int64_t>(ticks | static_cast<uint64_t>(date.kind) << DATE_KIND_SHIFT));
}

}
