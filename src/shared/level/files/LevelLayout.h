// The binary layout of levels, once for both directions: the writer puts the fields of a record into the
// file, the reader fills them from it. Besides those two, only ObjectLinks.cpp includes this.
//
// Files are written in the newest layout only. Files of older versions lack fields; those keep what a
// new record holds. Never change what stands here: add to the end of a record, behind the next version. A
// new field of the level itself that changes runs also goes into MakeCourse in CourseHash.cpp.
#pragma once

#include <concepts>
#include <type_traits>

#include "src/shared/level/LevelData.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/level/scripts/RavuScriptActions.h"

namespace Brastel {

template <class T, class... Records>
concept Is = (std::same_as<std::remove_const_t<T>, Records> || ...);

// Everything that has its layout below.
template <class T>
concept LevelRecord =
    Is<T, StoredLevelData, LocalLevel, GenericTileData, ObjectTileData, GameScript, RavuObjectData, RavuLayer,
       RavuUserPrefab, RavuBrush, RavuBrushPart, RavuPattern, RavuValue, RavuVariable, RavuScriptParameter,
       RavuScriptActivation, RavuScript>;

// Dates are ticks with their kind in the two highest bits.
inline constexpr int DATE_KIND_SHIFT = 62;

// Tile levels.

void Layout(auto& file, Is<GenericTileData> auto& tile) { file(tile.tileId); }

void Layout(auto& file, Is<ObjectTileData> auto& tile) {
    file(tile.tileId, tile.entityId, tile.offset, tile.properties);
}

void Layout(auto& file, Is<GameScript> auto& script) {
    file(script.name, script.creationDate, script.actions);
}

// Object levels.

void Layout(auto& file, Is<RavuObjectData> auto& object) {
    file(object.id, object.prefabId);
    if (file.version >= 12) file(object.userPrefabId, object.userPrefabObjectId);
    file(object.pos, object.scale, object.rotation);
    if (file.version >= 13) file(object.tag);
    file(object.properties, object.layerId, object.parentId, object.childrenIds);
}

void Layout(auto& file, Is<RavuLayer> auto& layer) {
    file(layer.id, layer.name, layer.active, layer.hidden, layer.locked, layer.sortingLayer);
    if (file.version >= 12) file(layer.parallaxFactor, layer.parallaxFixedSize);
    file(layer.objectIds);
}

void Layout(auto& file, Is<RavuUserPrefab> auto& prefab) {
    file(prefab.id, prefab.thumbnail, prefab.objectDatas);
}

void Layout(auto& file, Is<RavuBrush> auto& brush) {
    file(brush.id, brush.spreadX, brush.spreadY, brush.frequency, brush.gridX, brush.gridY, brush.parts);
}

void Layout(auto& file, Is<RavuBrushPart> auto& part) {
    file(part.prefabId, part.userPrefabId, part.weight, part.scale, part.rotation, part.flipX, part.flipY);
}

void Layout(auto& file, Is<RavuPattern> auto& pattern) { file(pattern.id, pattern.textureDatas); }

// Scripts of object levels.

void Layout(auto& file, Is<RavuValue> auto& value) {
    [[maybe_unused]] const auto nesting = file.Nest();
    file(
        value.type, value.boolValue, value.intValue, value.floatValue, value.stringValue, value.colorValue,
        value.vectorValue, value.intListValue, value.subValues);
}

void Layout(auto& file, Is<RavuVariable> auto& variable) {
    file(variable.id, variable.name, variable.type, variable.initialValue);
}

void Layout(auto& file, Is<RavuScriptParameter> auto& parameter) {
    file(parameter.id, parameter.name, parameter.type, parameter.defaultValue);
}

void Layout(auto& file, Is<RavuScriptActivation> auto& activation) {
    file(activation.type, activation.values);
}

void Layout(auto& file, Is<RavuScript> auto& script) {
    file(script.name);
    if (file.version >= 14) file(script.function);
    file(script.maxActivationCount, script.condition, script.activations);
    if (file.version >= 14) file(script.parameters);
    file(script.variables, script.actions);
}

// The action's type stands before this.
template <Is<RavuScriptAction> Action>
void Layout(auto& file, Action& action) {
    const auto as = [&]<class Kind>(Kind*) {
        return dynamic_cast<std::conditional_t<std::is_const_v<Action>, const Kind, Kind>*>(&action);
    };
    [[maybe_unused]] const auto nesting = file.Nest();
    file(action.collapsed, action.wait);

    if (auto* block = as((ContainerRavuScriptAction*)nullptr)) {
        const bool late = action.type == RavuScriptActionType::REPEAT_FOR_EACH_OBJECT;
        if (!late || file.version >= 15) file(block->actions);
    }
    if (auto* block = as((ConditionBlockRavuScriptAction*)nullptr)) file(block->elseActions);
    if (auto* change = as((VariableRavuScriptAction*)nullptr)) file(change->variableId);
    if (auto* change = as((SetVariableRavuScriptAction*)nullptr)) file.Optional(change->value);
    if (auto* call = as((RunFunctionRavuScriptAction*)nullptr)) file(call->scriptId, call->parameterValues);
    for (RavuScriptAction::Property* property : action.properties) {
        if (file.version >= property->firstVersion) file(property->value);
    }
}

// The whole level.

void Layout(auto& file, Is<StoredLevelData> auto& level) {
    file(level.id, level.version, level.ravuLevel);
    file(
        level.underDecorationTiles, level.backgroundDecorationTiles, level.terrainTiles,
        level.floatingZoneTiles, level.objectTiles, level.foregroundDecorationTiles);
    file.Records(level.objects);
    file(level.layers);
    if (file.version >= 12) file(level.userPrefabs, level.brushes, level.patterns);
    if (file.version >= 17) file(level.colorPalette);

    file(
        level.authorTime, *level.authorLapTimes, level.silverMedalTime, level.goldMedalTime, level.laps,
        level.centerCamera);
    file(level.scripts);
    if (file.version >= 13) {
        file(level.ravuScripts);
        file.Records(level.variables);
    }

    file(level.theme, level.customBackgroundColor);
    if (file.version >= 12) {
        file(
            level.customTerrainFillMode, level.customTerrainPatternId, level.customTerrainPatternTiling,
            level.customTerrainPatternOffset);
    }
    file(level.customTerrainColor);
    if (file.version >= 12) file(level.customTerrainSecondaryColor, level.customTerrainBlendMode);
    if (file.version >= 11) {
        file(
            level.customTerrainBorderColor, level.customTerrainBorderThickness,
            level.customTerrainCornerRadius);
    }
    if (file.version >= 12) {
        file(
            level.customTerrainRoundReflexAngles, level.customTerrainRoundCollider,
            level.customTerrainFriction);
    }

    file(
        level.defaultMusic, level.musicIds, level.allowDirectionChange, level.disableReplays,
        level.disableRevivePads);
    if (file.version >= 13) file(level.disableStartAnimation);
    file(level.gravity);
}

// The entry of the player's library, as share files carry it.
void Layout(auto& file, Is<LocalLevel> auto& level) {
    file(
        level.id, level.version, level.name, level.thumbnail, level.creationDate, level.updateDate,
        level.authorTime, *level.authorLapTimes, level.silverMedalTime, level.goldMedalTime, level.laps,
        level.privateLevel, level.ravuLevel);
}

}
