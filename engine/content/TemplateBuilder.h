// Builds the objects of a template from its XML (Template.h tells the grammar). Only the content room
// includes this.
//
// First all objects and components are made, templates within templates included, then attributes are set,
// those of the innermost template first, so that its users change them; last, references that are still empty
// are wired and events are bound, as both look around in the whole tree.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/ContentCheck.h"
#include "engine/content/TemplateFile.h"
#include "engine/object/Object.h"

namespace Brastel {

class Content;

class TemplateBuilder {
public:
    static constexpr std::string_view SHORTHANDS = "shorthands";  // the address of their table

    explicit TemplateBuilder(Content& content, TemplateTextCheck check = nullptr);

    // A detached object with the template as its only child.
    std::unique_ptr<Object> Build(std::shared_ptr<const TemplateFile> file);

    // "views/shop.xml:12: Label has no field \"txt\""
    std::vector<std::string> problems;

private:
    // What one use of a template file knows. Ids are known only in the file that gives them.
    struct Scope {
        std::shared_ptr<const TemplateFile> file;
        Scope* user;         // the scope that builds on this template; null for the outermost
        pugi::xml_node use;  // the element there that names it
        std::vector<std::pair<std::string_view, Object*>> ids;
        std::vector<std::pair<std::string_view, std::string_view>> offered;  // attributes, and what they set
        Object* slot = nullptr;
    };
    // An element that is still to be worked on: one of a component, or of the object itself.
    struct Element {
        pugi::xml_node node;
        Scope* scope;
        Object* object;
        Component* component;
    };
    struct BoundEvent {
        Element element;
        const FieldAccess* field;
        std::string_view handler;
    };
    class Source;

    Object* MakeObject(pugi::xml_node node, Object& parent, Scope& scope);
    Object* MakeFromTemplate(const char* address, pugi::xml_node node, Object& parent, Scope& scope);
    void AddComponents(pugi::xml_node node, pugi::xml_node names, Object& object, Scope& scope);
    void MakeComponent(pugi::xml_node node, const ComponentType& type, Object& object, Scope& scope);

    void SetAttributes(const Element& element);
    void SetOnObject(const Element& element, std::string_view name, std::string_view text);
    void SetDirectly(const Element& element, std::string_view name, std::string_view text);
    void SetField(const Element& element, std::string_view name, std::string_view text);

    void CheckText(const Element& element, std::string_view field, std::string_view text);

    void Wire(const Element& made);
    bool WireReference(const Element& made, const FieldAccess& field) const;
    void Bind(const BoundEvent& event);

    Object* FindById(const Scope& scope, std::string_view id) const;
    Object* FindInside(const Object& object, std::string_view id) const;
    const std::vector<Scope*>& TemplatesOf(const Object& object) const;
    pugi::xml_node ShorthandOf(pugi::xml_node node) const;
    void Report(const Element& element, const std::string& problem);
    // For what a template leaves open: the mistake is where the template is used.
    void ReportToUser(const Element& element, const std::string& problem);

    Content& content;
    TemplateTextCheck check;
    std::shared_ptr<const TemplateFile> shorthands;
    std::deque<Scope> scopes;
    std::vector<Element> elements;  // whose attributes are to be set
    std::vector<Element> made;      // one for each component
    std::vector<BoundEvent> events;
    std::map<const Object*, std::vector<Scope*>> templates;  // that an object is made of, the outermost first
    std::set<std::pair<const Component*, const FieldAccess*>> leftEmpty;  // on purpose
    bool isAbstract = false;
};

}
