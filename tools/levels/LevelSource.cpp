/*
 * Turns the text of a level into LevelData, for levels of tiles and of objects alike. Source goes
 * over the lines twice: NameThings numbers what can be referred to, then ReadLine builds the parts
 * and looks those numbers up. Entities on maps are counted again in the second pass, so both
 * passes must walk the maps in the same order. The item's place is held back until everything else
 * stands. An error gets its line number in At and the file name in ReadLevelSource.
 */
#include "tools/levels/LevelSource.h"

#include <algorithm>
#include <map>

#include "engine/geometry/Path.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/scripts/GameScriptActions.h"
#include "src/shared/level/scripts/RavuScriptActions.h"
#include "src/shared/texts/ValueText.h"
#include "tools/levels/MapLetters.h"
#include "tools/levels/SourceLines.h"
#include "tools/levels/ValueSource.h"

namespace Brastel {

namespace {

// The catalogue goes by id and the source by name, hence the search. An unknown name throws, so
// callers can use the result without a check.
const Tile& FindTile(std::string_view name) {
    for (const auto& [id, tile] : GetLevelCatalogue().tiles) {
        if (tile->name == name) return *tile;
    }
    throw FormatError("there is no tile " + std::string(name));
}

const RavuPrefab& FindPrefab(std::string_view name) {
    for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
        if (prefab->name == name) return *prefab;
    }
    throw FormatError("there is no object " + std::string(name));
}

// Takes off one pair of quotes. Text with a quote at one end only stays as it is, and so does a
// single quote mark.
std::string Unquoted(std::string_view text) {
    if (text.size() >= 2 && text.front() == '"' && text.back() == '"') text = text.substr(1, text.size() - 2);
    return std::string(text);
}

// "key=value"; both are empty for a word without "=".
std::pair<std::string_view, std::string> Setting(std::string_view word) {
    size_t mark = word.find('=');
    // A word that starts with a quote is no setting, even with = inside. The test for npos comes
    // first, so front() isn't called on an empty word.
    if (mark == std::string_view::npos || word.front() == '"') return {};
    return {word.substr(0, mark), Unquoted(word.substr(mark + 1))};
}

// The name of a kind at the start of a line, up to the first word that says more about it.
std::string TakeKind(std::vector<std::string_view>& words) {
    std::string kind;
    while (!words.empty() && words[0] != "at" && words[0] != "as" && words[0] != "scale" &&
           words[0] != "turn" && Setting(words[0]).first.empty()) {
        kind += (kind.empty() ? "" : " ") + std::string(words[0]);
        words.erase(words.begin());
    }
    return kind;
}

// Good for a single Read: the numbers, the counts and the corner of the last map build up on the
// way and are never set back.
class Source {
public:
    explicit Source(std::string_view text) : lines(ReadLines(text)) {}

    std::shared_ptr<LevelData> Read() {
        for (const SourceLine& line : lines) At(line, [&] { NameThings(line); });
        for (const SourceLine& line : lines) At(line, [&] { ReadLine(line); });
        // Comes last because it needs to know which cells are taken, and because its number must
        // follow those that NameEntities has counted.
        if (itemSpawn) PlaceItem(*itemSpawn);
        return level;
    }

private:
    template <class Work>
    void At(const SourceLine& line, Work&& work) {
        try {
            work();
        } catch (const FormatError& error) {
            std::string message = error.what();
            bool hasPlace =
                !message.empty() && message.find(": ") != std::string::npos && std::isdigit(message[0]);
            throw FormatError(hasPlace ? message : std::to_string(line.number) + ": " + message);
        }
    }

    // --- First what can be referred to, so that the order doesn't matter

    void NameThings(const SourceLine& line) {
        std::vector<std::string_view> words = Words(line.text);
        if (words[0] == "layer") {
            // Set in the first pass because ReadLine picks the kind of script by it, also for a
            // script that stands above the first layer.
            level->ravuLevel = true;
            // The size is taken before the new key is added, so numbers start at 1. Variables are
            // counted in the same way, and scripts and functions together in one series.
            names.layers[std::string(words.at(1))] = int32_t(names.layers.size()) + 1;
            NameObjects(line.below);
        } else if (words[0] == "variable") {
            names.variables[std::string(words.at(2))] = int32_t(names.variables.size()) + 1;
        } else if (words[0] == "script" || words[0] == "function") {
            // The name is the whole rest of the line and may contain spaces. ReadScript cuts it
            // out in the same way to find its number.
            names.scripts[std::string(line.text.substr(words[0].size() + 1))] =
                int32_t(names.scripts.size()) + 1;
        } else if (words[0] == "letters") {
            // The first character is the letter, the rest its meaning. NameEntities looks letters
            // up in this same pass, so they have to stand above the maps that use them.
            for (const SourceLine& letter : line.below) letters[letter.text[0]] = letter.text.substr(1);
        } else if (words[0] == "map" || words[0] == "under" || words[0] == "behind" || words[0] == "front") {
            NameEntities(line);
        }
    }

    // Numbers the objects from 1, each before its children, and keeps the numbers by the address
    // of the line. ReadObject finds them by that address, so the lines must not move between the
    // passes.
    void NameObjects(const std::vector<SourceLine>& below) {
        for (const SourceLine& line : below) {
            ids[&line] = ++lastObjectId;
            std::vector<std::string_view> words = Words(line.text);
            auto as = std::ranges::find(words, "as");
            if (as != words.end() && as + 1 != words.end()) names.objects[std::string(as[1])] = lastObjectId;
            NameObjects(line.below);
        }
    }

    // The level's own letters come before the usual ones, so a level can give a usual letter
    // another meaning.
    std::string LetterOf(char letter) const {
        if (auto own = letters.find(letter); own != letters.end()) return std::string(own->second);
        auto usual = USUAL_LETTERS.find(letter);
        if (usual == USUAL_LETTERS.end()) throw FormatError(std::string("unknown map letter ") + letter);
        return std::string(usual->second);
    }

    // Counts just as ReadMap and ReadDecoration will number the entities: rows from the top,
    // letters from the left, only tiles with a prefab. If one of them counted differently, links
    // would lead to the wrong entities. In a row "a b" of two entities, a is 1 and b is 2.
    void NameEntities(const SourceLine& map) {
        for (std::string_view row : map.raw) {
            for (char letter : row) {
                if (letter == ' ') continue;
                std::string meaning = LetterOf(letter);
                std::vector<std::string_view> words = Words(meaning);
                if (FindTile(TakeKind(words)).prefab.empty()) continue;
                ++namedEntities;
                for (std::string_view word : words) {
                    auto [key, value] = Setting(word);
                    // A letter that stands on the map three times puts three entities under its
                    // name, and a link to that name means all three.
                    if (key == "name") entityIds[value].push_back(namedEntities);
                }
            }
        }
    }

    // --- Then what they are

    void ReadLine(const SourceLine& line) {
        std::vector<std::string_view> words = Words(line.text);
        std::string_view first = words[0];
        if (first == "letters") return;
        if (first == "map") return ReadMap(line);
        if (first == "under") return ReadDecoration(line, level->underDecorationTiles);
        if (first == "behind") return ReadDecoration(line, level->backgroundDecorationTiles);
        if (first == "front") return ReadDecoration(line, level->foregroundDecorationTiles);
        if (first == "layer") return ReadLayer(line, words);
        if (first == "variable") return ReadVariable(line, words);
        if (first == "script" || first == "function") {
            return level->ravuLevel ? ReadScript(line, words) : ReadTileScript(line);
        }
        // A line may be a name alone. For "theme" the value would start at 6 with a length of 5,
        // which substr answers with an exception; min makes it 5 and the value empty.
        ReadSetting(first, line.text.substr(std::min(first.size() + 1, line.text.size())));
    }

    void ReadSetting(std::string_view name, std::string_view value) {
        std::vector<std::string_view> words = Words(value);
        if (name == "theme") {
            level->theme = value;
        } else if (name == "laps") {
            level->laps = Parse<int32_t>(value);
        } else if (name == "gravity") {
            level->gravity = {Parse<float>(words.at(0)), Parse<float>(words.at(1))};
        } else if (name == "music") {
            // Any music line turns the default off, even one that lists nothing.
            level->defaultMusic = false;
            level->musicIds.assign(words.begin(), words.end());
        } else if (name == "centerCamera") {
            level->centerCamera = Parse<bool>(value);
        } else if (name == "allowDirectionChange") {
            level->allowDirectionChange = Parse<bool>(value);
        } else if (name == "backgroundColor") {
            level->customBackgroundColor = Parse<Color>(value);
        } else if (name == "terrainColor") {
            level->customTerrainColor = Parse<Color>(value);
        } else if (name == "terrainBorderColor") {
            level->customTerrainBorderColor = Parse<Color>(value);
        } else if (name == "itemSpawn") {
            itemSpawn = ReadPoint(value);
        } else {
            throw FormatError("levels have no " + std::string(name));
        }
    }

    // Levels of objects have it too, as the only thing in their map.
    void PlaceItem(Vector2 position) {
        // Floor instead of a plain cast, which would round towards zero: -0.5 belongs to cell -1,
        // not to cell 0.
        const Vector2Int cell{int32_t(std::floor(position.x)), int32_t(std::floor(position.y))};
        if (level->objectTiles.Has(cell)) throw FormatError("something else is where itemSpawn should be");
        auto point = MakeEntity(FindTile("Point"), ++entityCount, {"tag=itemSpawn"});
        // The offset is measured from the middle of the cell: 3.2 7.5 lies in cell 3, 7 and gives
        // -0.3, 0.
        point->offset = position - Vector2(float(cell.x) + 0.5f, float(cell.y) + 0.5f);
        level->objectTiles.Set(cell, point);
    }

    // --- Tiles

    // Calls `read` with each letter and its cell.
    template <class Read>
    void ForLetters(const SourceLine& map, Read&& read) const {
        // Text runs downwards and y upwards: three rows above origin.y 0 have a top of 3 and get y
        // 2, 1 and 0. Decorations use the top of the map before them, so their first row meets its
        // first row, however many rows they have.
        int32_t y = top;
        for (std::string_view row : map.raw) {
            --y;
            for (int32_t x = 0; x < int32_t(row.size()); ++x) {
                if (row[size_t(x)] != ' ') read(row[size_t(x)], Vector2Int{origin.x + x, y});
            }
        }
    }

    // Maps stand side by side, each a number of cells higher than the first if it says so: `map 4`.
    void ReadMap(const SourceLine& map) {
        std::vector<std::string_view> title = Words(map.text);
        // The column is taken before nextColumn moves on by the longest row of this map. After
        // maps of 20 and 15 columns, the third starts at column 35.
        origin = {nextColumn, title.size() > 1 ? Parse<int32_t>(title[1]) : 0};
        for (std::string_view row : map.raw)
            nextColumn = std::max(nextColumn, origin.x + int32_t(row.size()));
        top = origin.y + int32_t(map.raw.size());
        ForLetters(map, [&](char letter, Vector2Int cell) {
            std::string meaning = LetterOf(letter);
            std::vector<std::string_view> words = Words(meaning);
            const Tile& tile = FindTile(TakeKind(words));
            if (!tile.prefab.empty()) {
                level->objectTiles.Set(cell, MakeEntity(tile, ++entityCount, words));
            } else {
                // Tiles without a prefab have no number and no properties. Those that name a
                // floatingZoneTile go to the zones, the others are terrain.
                auto& layer = tile.floatingZoneTile.empty() ? level->terrainTiles : level->floatingZoneTiles;
                layer.Set(cell, GenericTileData(tile));
            }
        });
    }

    std::shared_ptr<ObjectTileData> MakeEntity(
        const Tile& tile, int32_t id, const std::vector<std::string_view>& words) const {
        auto data = std::make_shared<ObjectTileData>(tile, id, Vector2());
        for (std::string_view word : words) {
            auto [key, value] = Setting(word);
            // NameEntities has taken the name in for links, and the level itself doesn't keep it.
            if (key == "name") continue;
            if (key == "x") {
                data->offset.x = Parse<float>(value);
                continue;
            }
            if (key == "y") {
                data->offset.y = Parse<float>(value);
                continue;
            }
            const TileProperty* property = tile.FindProperty(key);
            if (!property) throw FormatError(tile.name + " has no " + std::string(key));
            // Properties are set as text, so names turn into ids here: those of entities for a
            // link, that of a script for a script.
            if (property->type == TilePropertyType::LINK) value = Links(value);
            if (property->type == TilePropertyType::SCRIPT) value = TileScriptId(value);
            data->properties.Set(property->name, value);
        }
        return data;
    }

    // Gives the ids in the order of the names. If a stands for 3 and 7 and b for 5, then "a,b"
    // gives 3, 7 and 5. A name that no entity has is an error.
    std::string Links(std::string_view text) const {
        std::vector<int32_t> found;
        for (std::string_view name : Split(text, ',')) {
            auto ids = entityIds.find(name);
            if (ids == entityIds.end()) throw FormatError("nothing is named " + std::string(name));
            found.insert(found.end(), ids->second.begin(), ids->second.end());
        }
        return ToText(found);
    }

    // Lies on the map before it. Images, which may be of any size, come after all that the level had: what
    // was there keeps its number, and so do the runs that name it.
    void ReadDecoration(const SourceLine& map, TileLayer& layer) {
        ForLetters(map, [&](char letter, Vector2Int cell) {
            std::string meaning = LetterOf(letter);
            std::vector<std::string_view> words = Words(meaning);
            const Tile& tile = FindTile(TakeKind(words));
            if (tile.prefab.empty()) return layer.Set(cell, GenericTileData(tile));
            // Images share objectTiles with the entities of the map, so they need a cell that is
            // still free there. Plain tiles have a layer of their own and may lie over anything.
            if (level->objectTiles.Has(cell)) throw FormatError(tile.name + " lies on something else");
            level->objectTiles.Set(cell, MakeEntity(tile, ++entityCount, words));
        });
    }

    // The id follows from the name alone: door becomes "script door". So an entity can refer to a
    // script that is read further down.
    static std::string TileScriptId(std::string_view name) { return "script " + std::string(name); }

    void ReadTileScript(const SourceLine& line) {
        auto script = std::make_shared<GameScript>();
        script->name = line.text.substr(7);
        script->id = TileScriptId(script->name);
        script->creationDate = UNIX_EPOCH;  // the same file from every build
        for (const SourceLine& below : line.below) {
            // Each action has an At of its own, so that an error shows its line and not the one
            // where the script begins.
            At(below, [&] {
                std::vector<std::string_view> words = Words(below.text);
                std::shared_ptr<GameScriptAction> action = Create(Parse<GameScriptActionType>(words[0]));
                for (size_t n = 1; n < words.size(); ++n) {
                    auto [key, value] = Setting(words[n]);
                    if (key == "wait") {
                        action->wait = Parse<bool>(value);
                        continue;
                    }
                    // Names have to become ids before SetProperty gets the value.
                    if (key == "target" || key == "object") value = ActionLinks(value);
                    if (key == "script") value = TileScriptId(value);
                    // Monostate is taken as the sign that the action has no such property, so a
                    // misspelt key stops here.
                    if (std::holds_alternative<std::monostate>(action->GetProperty(key))) {
                        throw FormatError(std::string(words[0]) + " has no " + std::string(key));
                    }
                    action->SetProperty(key, value);
                }
                script->actions.push_back(action);
            });
        }
        level->scripts.Set(script->id, script);
    }

    // The numbers for self and visitor can't be mistaken for entities, which are counted from 1.
    std::string ActionLinks(std::string_view text) const {
        if (text == "self") return "0";
        if (text == "visitor") return "-1";
        return Links(text);
    }

    // --- Objects

    void ReadLayer(const SourceLine& line, const std::vector<std::string_view>& words) {
        auto layer = std::make_shared<RavuLayer>();
        layer->id = names.layers.at(std::string(words.at(1)));
        layer->name = words[1];
        // The list is empty only for the first layer, so that one becomes the active one.
        layer->active = level->layers.empty();
        for (size_t n = 2; n < words.size(); ++n) {
            auto [key, value] = Setting(words[n]);
            if (words[n] == "foreground") {
                layer->sortingLayer = ObjectSortingLayer::FOREGROUND;
            } else if (words[n] == "hidden") {
                layer->hidden = true;
            } else if (key == "parallax") {
                // The two numbers must arrive as one word, so they are written in quotes:
                // parallax="0.5 1". Setting has taken the quotes off by now.
                layer->parallaxFactor = ReadPoint(value);
            } else if (words[n] == "fixedSize") {
                layer->parallaxFixedSize = true;
            } else {
                throw FormatError("layers have no " + std::string(words[n]));
            }
        }
        level->layers.push_back(layer);
        // The layer lists only its outermost objects, whose parent is 0, a number that no object
        // has. The ones below them are listed by their parents.
        for (const SourceLine& below : line.below)
            layer->objectIds.push_back(ReadObject(below, layer->id, 0));
    }

    static Vector2 ReadPoint(std::string_view text) {
        std::vector<std::string_view> words = Words(text);
        if (words.size() != 2) throw FormatError(std::string(text) + " needs two numbers");
        return {Parse<float>(words[0]), Parse<float>(words[1])};
    }

    // Builds an object and, by calling itself, everything below it in the same layer. The id it
    // gives goes into the list of the layer or of the parent.
    int32_t ReadObject(const SourceLine& line, int32_t layerId, int32_t parentId) {
        auto object = std::make_shared<RavuObjectData>();
        At(line, [&] {
            std::vector<std::string_view> words = Words(line.text);
            const RavuPrefab& prefab = FindPrefab(TakeKind(words));
            object->id = ids.at(&line);
            object->prefabId = prefab.id;
            object->layerId = layerId;
            object->parentId = parentId;
            object->scale = {1, 1};
            for (size_t n = 0; n < words.size(); ++n) {
                if (words[n] == "as") {
                    // NameObjects has already taken in the name after "as", so both words are
                    // skipped.
                    ++n;
                } else if (words[n] == "at" || words[n] == "scale") {
                    Vector2& target = words[n] == "at" ? object->pos : object->scale;
                    // For "at 3" at the end of a line, n + 2 is the number of words, and this
                    // throws before anything is read past the end.
                    if (n + 2 >= words.size()) throw FormatError("two numbers are missing");
                    target = {Parse<float>(words[n + 1]), Parse<float>(words[n + 2])};
                    n += 2;
                } else if (words[n] == "turn") {
                    if (n + 1 >= words.size()) throw FormatError("an angle is missing");
                    object->rotation = Parse<float>(words[++n]);
                } else {
                    SetProperty(*object, prefab, words[n]);
                }
            }
            // Entered before its children, so the objects come in the order of their ids.
            level->objects.Set(object->id, object);
            for (const SourceLine& below : line.below) {
                object->childrenIds.push_back(ReadObject(below, layerId, object->id));
            }
        });
        return object->id;
    }

    void SetProperty(RavuObjectData& object, const RavuPrefab& prefab, std::string_view word) const {
        auto [key, value] = Setting(word);
        if (key == "tag") {
            object.tag = value;
            return;
        }
        RavuPrefabPropertyId id{};
        if (key == "paths") {
            Paths paths;
            if (!ParseField(value, paths)) throw FormatError("can't read the outlines " + value);
            object.properties.Set(
                RavuPrefabPropertyId::PATHS,
                RavuPropertyValue::VectorLists(std::make_shared<Paths>(std::move(paths))));
            return;
        }
        if (!TryParseEnum(key, id)) throw FormatError("objects have no " + std::string(key));
        if (!prefab.FindProperty(id)) throw FormatError(prefab.name + " has no " + std::string(key));
        // A list of numbers is written as the names that objects got with "as". They were all
        // collected in the first pass, so an object further down can be named too.
        if (GetKind(id) == RavuPropertyKind::INT_LIST) {
            auto list = std::make_shared<std::vector<int32_t>>();
            for (std::string_view name : Split(value, ',')) {
                auto found = names.objects.find(name);
                if (found == names.objects.end()) throw FormatError("nothing is named " + std::string(name));
                list->push_back(found->second);
            }
            object.properties.Set(id, RavuPropertyValue::IntList(std::move(list)));
        } else if (GetKind(id) == RavuPropertyKind::VECTOR) {
            object.properties.Set(id, RavuPropertyValue::Vector(ReadPoint(value)));
        } else {
            object.properties.Set(id, Parse(id, value));
        }
    }

    // --- Scripts of object levels

    void ReadVariable(const SourceLine&, const std::vector<std::string_view>& words) {
        auto variable = std::make_shared<RavuVariable>();
        variable->type = Parse<RavuValueCategory>(words.at(1));
        variable->name = words.at(2);
        variable->id = names.variables.at(variable->name);
        if (words.size() < 5) throw FormatError("a variable starts with = and a value");
        // The type of the variable decides which categories of value may stand here.
        variable->initialValue = ReadValue(words[4], GetCompatibleCategories(variable->type), names);
        level->variables.Set(variable->id, variable);
    }

    void ReadScript(const SourceLine& line, const std::vector<std::string_view>& words) {
        auto script = std::make_shared<RavuScript>();
        script->name = line.text.substr(words[0].size() + 1);
        script->id = names.scripts.at(script->name);
        script->function = words[0] == "function";
        for (const SourceLine& below : line.below) {
            At(below, [&] {
                std::vector<std::string_view> parts = Words(below.text);
                if (parts[0] == "when") {
                    script->activations.push_back(ReadTrigger(parts));
                } else if (parts[0] == "if") {
                    // All that follows "if " goes to ReadValue in one piece, so a condition may
                    // contain spaces. It has to give a bool, and a second "if" replaces the first.
                    script->condition = ReadValue(below.text.substr(3), {RavuValueCategory::BOOL}, names);
                } else if (parts[0] == "once") {
                    script->maxActivationCount = 1;
                } else {
                    // Every other first word must be an action. Actions keep the order of their
                    // lines, while "when", "if" and "once" may stand anywhere between them.
                    script->actions.push_back(ReadAction(below));
                }
            });
        }
        level->ravuScripts.Set(script->id, script);
    }

    // Values go by their position: word 2 is value 0, word 3 is value 1. There may be fewer than
    // the trigger has, and the rest stay as Create made them.
    std::shared_ptr<RavuScriptActivation> ReadTrigger(const std::vector<std::string_view>& words) const {
        std::shared_ptr<RavuScriptActivation> trigger = Create(Parse<RavuScriptActivationType>(words.at(1)));
        const RavuScriptActivationSpec& spec = trigger->GetSpec();
        for (size_t n = 2; n < words.size(); ++n) {
            if (n - 2 >= spec.properties.size()) throw FormatError("the trigger has too many values");
            trigger->values[n - 2] = ReadValue(words[n], spec.properties[n - 2].categories, names);
        }
        return trigger;
    }

    std::shared_ptr<RavuScriptAction> ReadAction(const SourceLine& line) const {
        std::vector<std::string_view> words = Words(line.text);
        std::shared_ptr<RavuScriptAction> action = Create(Parse<RavuScriptActionType>(words[0]));
        for (size_t n = 1; n < words.size(); ++n) ReadActionValue(*action, words[n]);
        if (line.below.empty()) return action;
        // Only containers may have lines below them; for any other action such lines are an error.
        auto* block = dynamic_cast<ContainerRavuScriptAction*>(action.get());
        if (!block) throw FormatError(std::string(words[0]) + " holds no other actions");
        RavuScriptActionList* list = &block->actions;
        for (const SourceLine& below : line.below) {
            auto* condition = dynamic_cast<ConditionBlockRavuScriptAction*>(action.get());
            // "else" stands among the actions of the block: with A, else and B below it, A goes to
            // actions and B to elseActions. In a block without a condition the word is read as an
            // action like any other.
            if (below.text == "else" && condition) {
                list = &condition->elseActions;
            } else {
                list->push_back(ReadAction(below));
            }
        }
        return action;
    }

    // Splits the word itself, as Setting would take the quotes off the value and ReadValue is to
    // get it as written.
    void ReadActionValue(RavuScriptAction& action, std::string_view word) const {
        size_t mark = word.find('=');
        if (mark == std::string_view::npos) throw FormatError(std::string(word) + " has no value");
        std::string_view key = word.substr(0, mark), value = word.substr(mark + 1);
        if (key == "wait") {
            action.wait = Parse<bool>(value);
            return;
        }
        // Functions and variables are kept as numbers in fields of their own, so these cases come
        // before the search through the properties.
        if (auto* call = dynamic_cast<RunFunctionRavuScriptAction*>(&action); call && key == "function") {
            call->scriptId = names.scripts.at(Unquoted(value));
            return;
        }
        if (auto* set = dynamic_cast<VariableRavuScriptAction*>(&action); set && key == "variable") {
            set->variableId = names.variables.at(std::string(value));
            return;
        }
        if (auto* set = dynamic_cast<SetVariableRavuScriptAction*>(&action); set && key == "value") {
            // The categories that fit depend on the type of the variable, so "variable=" has to
            // come before "value=" in the line. ReadVariable fills level->variables in this same
            // pass, so the line of the variable has to stand above the script.
            for (const auto& [id, variable] : level->variables) {
                if (id == set->variableId)
                    set->value = ReadValue(value, GetCompatibleCategories(variable->type), names);
            }
            if (!set->value) throw FormatError("name the variable before its value");
            return;
        }
        for (const RavuScriptAction::Property* property : action.properties) {
            if (property->name == key) {
                // The categories of the property decide how the text is read.
                action.SetProperty(key, ReadValue(value, property->categories, names));
                return;
            }
        }
        throw FormatError("the action has no " + std::string(key));
    }

    // Not changed after the constructor, since ids holds the addresses of these lines and of those
    // below them.
    std::vector<SourceLine> lines;
    std::shared_ptr<LevelData> level = std::make_shared<LevelData>();
    SourceNames names;
    std::map<const SourceLine*, int32_t> ids;
    int32_t lastObjectId = 0;
    std::optional<Vector2> itemSpawn;
    int32_t namedEntities = 0, entityCount = 0;  // both count them in the order in which they stand
    Vector2Int origin;                           // lower left cell of the last map
    int32_t top = 0;                             // row above it
    // The first column to the right of all maps so far.
    int32_t nextColumn = 0;
    // The meanings are views and not copies, so the text they point into must last as long as this
    // object.
    std::map<char, std::string_view> letters;
    // With std::less<> a string_view can be looked up without making a string of it.
    std::map<std::string, std::vector<int32_t>, std::less<>> entityIds;
};

}

std::shared_ptr<LevelData> ReadLevelSource(std::string_view text, const std::string& fileName) {
    try {
        return Source(text).Read();
    } catch (const std::exception& error) {
        // Every std::exception leaves as a FormatError that names the file. There is no space
        // after the colon, as the line number usually follows: "cave:12: an angle is missing".
        throw FormatError(fileName + ":" + error.what());
    }
}

}
