/*
 * Turns the XML of a template into a tree of objects, in passes. MakeObject makes the objects and
 * components and queues their elements, SetAttributes works through that queue, Wire fills
 * references that are still empty, and Bind connects events to handlers. The order matters: an
 * attribute may name an id that comes later in the file, and a later element may override an
 * earlier one. Each use of a template file opens a Scope with its own ids, linked to the scope
 * that uses it. Mistakes are collected in `problems` and don't stop the build.
 */
#include "engine/content/TemplateBuilder.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/content/Placeholders.h"
#include "engine/object/PhysicsLayer.h"

namespace Brastel {

namespace {

// Attributes of an element that say what it is made of; they are read while objects are made.
constexpr std::string_view STRUCTURE[] = {"id", "template", "component", "slot", "abstract"};

std::string Quoted(std::string_view text) { return "\"" + std::string(text) + "\""; }

// False: the text is not a value for that attribute. Unknown names are `known` = false.
bool SetObjectAttribute(Object& object, std::string_view name, std::string_view text, bool& known) {
    known = true;
    Vector3 vector;
    if (name == "active") {
        bool active = true;
        if (!ParseField(text, active)) return false;
        object.SetActive(active);
    } else if (name == "position") {
        if (!ParseField(text, vector)) return false;
        object.SetLocalPosition(vector);
    } else if (name == "rotation") {
        // A single number is the angle around z: "90" becomes (0, 0, 90). Otherwise the text has
        // to fit a whole vector.
        if (!ParseField(text, vector.z) && !ParseField(text, vector)) return false;
        object.SetLocalEuler(vector);
    } else if (name == "scale") {
        Vector2 flat;
        // Two numbers are tried first and leave the depth at 1: "2 3" becomes (2, 3, 1).
        if (ParseField(text, flat)) {
            vector = Vector3(flat, 1);
        } else if (!ParseField(text, vector)) {
            return false;
        }
        object.SetLocalScale(vector);
    } else if (name == "tag") {
        object.tag = text;
    } else if (name == "layer") {
        int layer = 0;
        if (!FindPhysicsLayer(text, layer)) return false;
        object.SetPhysicsLayer(layer);
    } else {
        known = false;
    }
    return true;
}

// Splits at the first dot: "a.b.c" gives "a" and "b.c". Without a dot the second part is empty,
// which callers take as the end of the path.
std::pair<std::string_view, std::string_view> SplitAtDot(std::string_view path) {
    size_t dot = path.find('.');
    if (dot == std::string_view::npos) return {path, {}};
    return {path.substr(0, dot), path.substr(dot + 1)};
}

}

// --- What fields see of an element ------------------------------------------------------------------------

class TemplateBuilder::Source : public FieldSource {
public:
    Source(TemplateBuilder& builder, const Element& element) : builder(builder), element(element) {}

    void VisitAttributes(const std::function<void(std::string_view, std::string_view)>& visit) override {
        for (pugi::xml_attribute attribute : element.node.attributes()) {
            visit(attribute.name(), attribute.value());
            // Attributes of a record are checked under the name of its element, so label="x" in
            // <options> is checked as "options.label".
            builder.CheckText(
                element, element.node.name() + std::string(".") + attribute.name(), attribute.value());
        }
    }
    void VisitChildren(const std::function<void(std::string_view, FieldSource&)>& visit) override {
        for (pugi::xml_node child : element.node.children()) {
            if (child.type() != pugi::node_element) continue;
            // The copy keeps scope and component, so ids inside a record are looked up in the same
            // file and its texts are checked against the same component type.
            Element inner = element;
            inner.node = child;
            Source source(builder, inner);
            visit(child.name(), source);
        }
    }
    Object* FindObject(std::string_view id) override {
        Object* found = builder.FindById(*element.scope, id);
        if (!found) Report("there is no element with the id " + Quoted(id));
        return found;
    }
    std::shared_ptr<void> FindAsset(const std::type_info& pointerType, std::string_view address) override {
        // The asset is asked for even after the report, so the field gets whatever the content
        // answers for an address that it lacks.
        if (!builder.content.HasAsset(pointerType, address)) Report("there is nothing at " + Quoted(address));
        return builder.content.GetAsset(pointerType, address);
    }
    void Report(std::string problem) override { builder.Report(element, problem); }

private:
    TemplateBuilder& builder;
    Element element;
};

// --- Objects and components -------------------------------------------------------------------------------

TemplateBuilder::TemplateBuilder(Content& content, TemplateTextCheck check)
    : content(content), check(std::move(check)) {
    // The table is optional; without it `shorthands` stays null and ShorthandOf finds nothing.
    if (content.Has<TemplateFile>(SHORTHANDS)) shorthands = content.Get<TemplateFile>(SHORTHANDS);
}

std::unique_ptr<Object> TemplateBuilder::Build(std::shared_ptr<const TemplateFile> file) {
    std::unique_ptr<Object> holder = Object::MakeDetached("template");
    // This is about the file being built, not the templates it uses. It silences problems that a
    // user of the file can still solve.
    isAbstract = file->Root().attribute("abstract").as_bool();
    // Elements and inner scopes keep pointers to this one, so `scopes` has to leave it in place
    // while more are added.
    Scope& scope = scopes.emplace_back(Scope{file, nullptr, {}, {}, {}});
    MakeObject(file->Root(), *holder, scope);
    // The queue has the elements of a template before the element that uses it, so what the user
    // writes comes last and wins.
    for (const Element& element : elements) SetAttributes(element);
    // A component is in `made` once, however many elements change it. Its references can be judged
    // only now that the attributes have been set.
    for (const Element& component : made) Wire(component);
    for (const BoundEvent& event : events) Bind(event);
    return holder;
}

pugi::xml_node TemplateBuilder::ShorthandOf(pugi::xml_node node) const {
    return shorthands ? shorthands->Root().child(node.name()) : pugi::xml_node();
}

Object* TemplateBuilder::MakeObject(pugi::xml_node node, Object& parent, Scope& scope) {
    pugi::xml_node shorthand = ShorthandOf(node);
    if (!shorthand && std::string_view(node.name()) != "Object") {
        Report({node, &scope}, "there is no element " + Quoted(node.name()));
    }
    // The element's own template comes before the one of its shorthand.
    const char* address = node.attribute("template").as_string(shorthand.attribute("template").value());
    Object* object = *address ? MakeFromTemplate(address, node, parent, scope) : Object::Make(parent);
    // The id belongs to the file in which the element is written. It also replaces the name that
    // the root of a used template gave the object; without an id that name stays.
    if (const char* id = node.attribute("id").value(); *id) {
        object->name = id;
        scope.ids.emplace_back(id, object);
    }
    if (node.attribute("slot").as_bool()) scope.slot = object;

    // The components of the shorthand come first, then the element's own. Both get `node` as their
    // element, so problems point to the use and not to the table.
    AddComponents(node, shorthand, *object, scope);
    AddComponents(node, node, *object, scope);
    // Queued before the element itself, so that its attributes override those of the shorthand.
    // The scope is that of the use: ids in a shorthand are looked up in the file that uses it.
    if (shorthand) elements.push_back({shorthand, &scope, object, nullptr});
    elements.push_back({node, &scope, object, nullptr});

    // Child objects go into the slot of the nearest template that has one, starting with the
    // template that the element names. Component elements still belong to the object itself.
    Object* slot = object;
    for (const Scope* used : TemplatesOf(*object)) {
        if (used->slot) slot = used->slot;
        if (used->slot) break;
    }
    for (pugi::xml_node child : node.children()) {
        if (child.type() != pugi::node_element) continue;
        std::string_view name = child.name();
        // A shorthand hides a component type of the same name. An unknown name is skipped if
        // SkipsUnknownParts is set; otherwise MakeObject reports it and makes a plain object, so
        // that its children are built and checked too.
        const ComponentType* type = ComponentType::Find(name);
        if (name == "Attribute" && node == scope.file->Root()) {
            scope.offered.emplace_back(child.attribute("name").value(), child.attribute("sets").value());
        } else if (type && !ShorthandOf(child)) {
            MakeComponent(child, *type, *object, scope);
        } else if (!Content::SkipsUnknownParts || name == "Object" || ShorthandOf(child)) {
            MakeObject(child, *slot, scope);
        }
    }
    return object;
}

Object* TemplateBuilder::MakeFromTemplate(
    const char* address, pugi::xml_node node, Object& parent, Scope& scope) {
    std::shared_ptr<const TemplateFile> file;
    if (content.Has<TemplateFile>(address)) file = content.Get<TemplateFile>(address);
    bool isInside = false;
    // Goes up through the files in use. If A uses B and B uses A, the second A is found here,
    // before the two could make each other without end.
    for (const Scope* user = &scope; file && user; user = user->user) {
        isInside |= user->file->Name() == file->Name();
    }
    if (!file || isInside) {
        Report(
            {node, &scope},
            isInside ? "the template contains itself" : "there is no template " + Quoted(address));
        // A placeholder keeps the build going. It gets no entry in `templates`, so a path into it
        // finds nothing.
        return Placeholders::MakeTemplate(address)->Instantiate(parent);
    }
    Scope& inner = scopes.emplace_back(Scope{file, &scope, node, {}, {}});
    Object* object = MakeObject(file->Root(), parent, inner);
    // The root of a template may come from a template itself, and that one is entered first. If A
    // is built on B, inserting at the front gives A, B: searches ask the template closest to the
    // user first.
    auto& chain = templates[object];
    chain.insert(chain.begin(), &inner);
    return object;
}

void TemplateBuilder::AddComponents(pugi::xml_node node, pugi::xml_node names, Object& object, Scope& scope) {
    for (std::string_view name : SplitFieldList(names.attribute("component").value())) {
        const ComponentType* type = ComponentType::Find(name);
        if (!type || !type->make) {
            Report({node, &scope}, "there is no component type " + Quoted(name));
        } else {
            made.push_back({node, &scope, &object, object.Add(*type)});
        }
    }
}

void TemplateBuilder::MakeComponent(
    pugi::xml_node node, const ComponentType& type, Object& object, Scope& scope) {
    if (!type.make) return Report({node, &scope}, "is an abstract component type");
    Element element{node, &scope, &object, nullptr};
    // On an object from a template, the element changes the first component of exactly this type,
    // if there is one. Elsewhere it adds a component each time, so writing it twice gives two.
    if (!TemplatesOf(object).empty()) {
        auto hasType = [&](const auto& component) { return &component->Type() == &type; };
        auto found = std::ranges::find_if(object.Components(), hasType);
        if (found != object.Components().end()) element.component = found->get();
    }
    if (!element.component) {
        element.component = object.Add(type);
        // A component that was there before is in `made` already, with the element and scope that
        // made it; those are the ones Wire needs.
        made.push_back(element);
    }
    elements.push_back(element);
}

// --- Attributes -------------------------------------------------------------------------------------------

void TemplateBuilder::SetAttributes(const Element& element) {
    for (pugi::xml_attribute attribute : element.node.attributes()) {
        std::string_view name = attribute.name();
        if (element.component) {
            SetField(element, name, attribute.value());
        } else if (std::ranges::find(STRUCTURE, name) == std::end(STRUCTURE)) {
            SetOnObject(element, name, attribute.value());
        }
    }
    if (!element.component) return;
    // Child elements of a component are records. Those of an object were handled by MakeObject.
    Source(*this, element).VisitChildren([&](std::string_view name, FieldSource& child) {
        const FieldAccess* field = element.component->Type().FindField(name);
        if (!field || !field->readChild || !field->readChild(*element.component, child)) {
            child.Report(element.component->Type().name + " has no records " + Quoted(name));
        }
    });
}

// Attributes that a template offers come before those of the object. With sets="icon.sprite,
// icon.active=true", icon="saw" sets icon.sprite to "saw" and icon.active to "true", and the
// search ends there.
void TemplateBuilder::SetOnObject(const Element& element, std::string_view name, std::string_view text) {
    for (const Scope* used : TemplatesOf(*element.object)) {
        for (const auto& [offered, targets] : used->offered) {
            if (offered != name) continue;
            for (std::string_view target : SplitFieldList(targets)) {
                size_t equals = target.find('=');
                bool hasValue = equals != std::string_view::npos;
                // This goes past the offers of this object, so an offer may set an attribute of
                // its own name without coming back to itself.
                SetDirectly(element, target.substr(0, equals), hasValue ? target.substr(equals + 1) : text);
            }
            return;
        }
    }
    SetDirectly(element, name, text);
}

void TemplateBuilder::SetDirectly(const Element& element, std::string_view name, std::string_view text) {
    // Object or component change below, but node and scope stay those of the writer: ids in the
    // text are looked up, and problems reported, where the attribute is written.
    Element target = element;
    if (auto [head, rest] = SplitAtDot(name); !rest.empty()) {
        // An id inside comes before a component type of the same name. The rest of the path goes
        // through SetOnObject again, so the inner object's own offers count.
        if (Object* inner = FindInside(*element.object, head)) {
            target.object = inner;
            return SetOnObject(target, rest, text);
        }
        for (const auto& component : element.object->Components()) {
            if (component->Type().name != head) continue;
            target.component = component.get();
            return SetField(target, rest, text);
        }
        return Report(element, "there is nothing called " + Quoted(head) + " inside");
    }
    bool known = false;
    if (!SetObjectAttribute(*element.object, name, text, known)) {
        return Report(element, std::string(name) + "=" + Quoted(text) + " doesn't fit");
    }
    if (known) return;
    // Only the first component with such a field is set. To reach another one, the attribute has
    // to name its type, as in "Type.field".
    for (const auto& component : element.object->Components()) {
        if (!component->Type().FindField(name)) continue;
        target.component = component.get();
        return SetField(target, name, text);
    }
    Report(element, "there is no attribute " + Quoted(name));
}

void TemplateBuilder::SetField(const Element& element, std::string_view name, std::string_view text) {
    Component& component = *element.component;
    const ComponentType& type = component.Type();
    if (name == "enabled") {
        bool enabled = true;
        if (!ParseField(text, enabled)) Report(element, "enabled=" + Quoted(text) + " doesn't fit");
        return component.SetEnabled(enabled);
    }
    const FieldAccess* field = type.FindField(name);
    if (!field) return Report(element, type.name + " has no field " + Quoted(name));
    if (field->event) {
        // A later handler replaces the one from the template, and an empty text removes it. That
        // is why binding waits until the attributes are through.
        std::erase_if(events, [&](const BoundEvent& event) {
            return event.element.component == &component && event.field == field;
        });
        if (!text.empty()) events.push_back({element, field, text});
        return;
    }
    if (!field->read)
        return Report(element, type.name + "." + std::string(name) + " is written as child elements");
    // Remembers that the reference is empty on purpose, or Wire would fill it with an element that
    // has the field's name.
    if (field->isEmptyReference && text.empty()) leftEmpty.insert({&component, field});
    Source source(*this, element);
    if (!field->read(component, text, source)) {
        return Report(element, type.name + "." + std::string(name) + " can't be " + Quoted(text));
    }
    // Reached only when the field has accepted the text, so a mistake isn't reported twice.
    CheckText(element, name, text);
}

void TemplateBuilder::CheckText(const Element& element, std::string_view field, std::string_view text) {
    std::string problem = check ? check(element.component->Type(), field, text) : "";
    if (!problem.empty()) Report(element, problem);
}

// --- References and events --------------------------------------------------------------------------------

const std::vector<TemplateBuilder::Scope*>& TemplateBuilder::TemplatesOf(const Object& object) const {
    static const std::vector<Scope*> NONE;
    auto found = templates.find(&object);
    return found == templates.end() ? NONE : found->second;
}

// Looks at ids from the object's templates, not at those of children that the using file gave it;
// these are in the scope of that file.
Object* TemplateBuilder::FindInside(const Object& object, std::string_view id) const {
    for (const Scope* used : TemplatesOf(object)) {
        if (Object* found = FindById(*used, id)) return found;
    }
    return nullptr;
}

// The first part is an id of this scope, the rest is looked up inside that object: "button.label"
// finds "button" here and "label" in its template. Of two equal ids the first counts.
Object* TemplateBuilder::FindById(const Scope& scope, std::string_view id) const {
    auto [head, rest] = SplitAtDot(id);
    for (const auto& [name, object] : scope.ids) {
        if (name == head) return rest.empty() ? object : FindInside(*object, rest);
    }
    return nullptr;
}

void TemplateBuilder::Wire(const Element& element) {
    for (const FieldAccess& field : element.component->Type().fields) {
        if (!field.isEmptyReference || !field.isEmptyReference(*element.component)) continue;
        // The abstract case is asked last, so an abstract template still gets the references that
        // can be filled; only the report is left out.
        if (leftEmpty.contains({element.component, &field}) || WireReference(element, field) || isAbstract)
            continue;
        ReportToUser(
            element, element.component->Type().name + "." + std::string(field.name) +
                         " is empty: no element that fits has this id");
    }
}

// Searches from near to far: elements inside the component's object, the rest of its file, the
// templates of its object, then the files that use this one, going outwards. If a file has two
// elements "label", a component thus prefers the one inside its own object. An object that
// setReference refuses doesn't end the search.
bool TemplateBuilder::WireReference(const Element& element, const FieldAccess& field) const {
    auto wireIn = [&](const Scope& scope, bool nearOnly) {
        for (const auto& [id, object] : scope.ids) {
            if (id != field.name || (nearOnly && !object->IsInside(*element.object))) continue;
            if (field.setReference(*element.component, *object)) return true;
        }
        return false;
    };
    if (wireIn(*element.scope, true) || wireIn(*element.scope, false)) return true;
    for (const Scope* used : TemplatesOf(*element.object)) {
        if (wireIn(*used, false)) return true;
    }
    for (const Scope* user = element.scope->user; user; user = user->user) {
        if (wireIn(*user, false)) return true;
    }
    return false;
}

void TemplateBuilder::Bind(const BoundEvent& bound) {
    const Element& element = bound.element;
    EventBase::Binding binding;
    std::string_view name = bound.handler;
    // For "OnPick(3)" the bracket is at 6 and the length is 9, so the argument is the 1 character
    // from 7 on, and "OnPick" remains. Done before the search for a dot, as an argument may
    // contain one.
    if (size_t open = name.find('('); open != std::string_view::npos && name.ends_with(')')) {
        binding.hasArgument = true;
        binding.argument = name.substr(open + 1, name.size() - open - 2);
        name = name.substr(0, open);
    }
    const Object* from = element.component->object;
    // The last dot separates the handler: "row.button.OnClick" starts at the element "row.button"
    // and looks for "OnClick". Without a dot the search starts at the component's own object.
    if (size_t dot = name.rfind('.'); dot != std::string_view::npos) {
        from = FindById(*element.scope, name.substr(0, dot));
        if (!from) return Report(element, "there is no element with the id " + Quoted(name.substr(0, dot)));
        name = name.substr(dot + 1);
    }

    const HandlerAccess* handler = nullptr;
    // Goes up from object to object and stops at the first component that has the handler, so a
    // nearer one hides those further up.
    for (const Object* object = from; object && !handler; object = object->Parent()) {
        for (const auto& component : object->Components()) {
            handler = component->Type().FindHandler(name);
            if (!handler) continue;
            binding.target = component.get();
            break;
        }
    }
    if (!handler) {
        if (!isAbstract) ReportToUser(element, "there is no handler " + Quoted(name));
        return;
    }
    binding.handler = name;
    // For such a handler the argument is an id and not a value, looked up in the file of the
    // element that set the event.
    if (binding.hasArgument && handler->takesObject) {
        binding.object = FindById(*element.scope, binding.argument);
        if (!binding.object)
            return Report(element, "there is no element with the id " + Quoted(binding.argument));
    }
    EventBase& event = bound.field->event(*element.component);
    // The handler refuses when it can't take what the event passes; the event's list of bindings
    // is then left as it was.
    if (!handler->bind(*binding.target, event, binding)) {
        return Report(
            element, binding.target->Type().name + "." + std::string(name) + " doesn't take what " +
                         std::string(bound.field->name) + " gives it");
    }
    // Replaces the list, so an event set in XML ends up with exactly one binding.
    event.bindings = {std::move(binding)};
}

// What an abstract template leaves open is a mistake of its user. The report moves out to the
// element that uses the template, and further while that file is abstract too; it stops at the
// outermost file, which has no user.
void TemplateBuilder::ReportToUser(const Element& element, const std::string& problem) {
    Element user = element;
    while (user.scope->user && user.scope->file->Root().attribute("abstract").as_bool()) {
        user.node = user.scope->use;
        user.scope = user.scope->user;
    }
    Report(user, problem);
}

void TemplateBuilder::Report(const Element& element, const std::string& problem) {
    if (Content::SkipsUnknownParts) return;
    // Elements of the table of shorthands have their own file.
    bool isShorthand = shorthands && element.node.root() == shorthands->Root().root();
    const TemplateFile& file = isShorthand ? *shorthands : *element.scope->file;
    problems.push_back(file.Place(element.node) + ": <" + element.node.name() + "> " + problem);
}

}
