// A tree of objects described in an XML file, read once and copied as often as needed.
//
//     <Object component="SawEntity, SawEntityView">
//         <Object id="blade" position="1 2" rotation="90" scale="1.5">
//             <SpriteRenderer sprite="saw" order="3"/>
//         </Object>
//         <Object template="objects/warning" position="0 1" sign.color="#ff004a"/>
//         <Button text="stop" onClick="OnClickStop"/>
//     </Object>
//
// Elements
//   Object           a child object. Its attributes: id (which becomes its name), position, rotation, scale,
//                    active, tag, layer (of physics); template: what it is a copy of; component: types to
//                    add.
//   a component type a component of the object around it, or a change of the one that its template gave it.
//                    Its attributes set described fields, or `enabled`; fields that hold records are written
//                    as child elements, one for each record.
//   another name     a shorthand from content/shorthands.xml: an Object with attributes of its own.
// Any other attribute of an Object goes to an attribute that its template offers, else to the first of its
// components with such a field. "label.text" reaches inside: to the element with that id in its template, or
// to a component type of the object itself.
//
// References: the id of an element, "button.label" for one inside a template, or nothing at all. A described
// Ref that nobody set takes the element whose id is the field's name; one that shall stay empty says ref="".
// Events: onClick="Handler", onClick="Handler(3)" with a fixed argument, or onClick="id.Handler". The handler
// is a described method of the nearest component from there upwards that has it.
//
// A template for others to build on may say, in its root element, abstract="true": what it leaves open is
// then filled where it is used. <Attribute name="icon" sets="icon.sprite, icon.active=true"/> below its root
// offers an attribute, and the children that its users write go into the element with slot="true".
#pragma once

#include <memory>
#include <string>

#include "engine/object/Object.h"

namespace Brastel {

class Template {
public:
    // `holder` is a detached object with the template as its only child.
    Template(std::string address, std::unique_ptr<Object> holder)
        : address(std::move(address)), holder(std::move(holder)) {}

    // A copy as the parent's last child. Its creation hooks have run when this returns.
    Object* Instantiate(Object& parent) const { return Source().Clone(parent); }
    // The same, left inactive, so that it can be filled before its hooks run.
    Object* InstantiateInactive(Object& parent) const { return Source().CloneInactive(parent); }

    // What is copied: for reading the fields of its components, never to be changed.
    const Object& Source() const { return *holder->Children().front(); }

    const std::string address;

private:
    std::unique_ptr<Object> holder;
};

}
