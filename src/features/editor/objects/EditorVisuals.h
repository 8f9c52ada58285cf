// What is seen of objects only while they are edited: starts, frames of texts, areas, points, links.
#pragma once

#include <cstdint>
#include <string_view>

namespace Brastel {

class RavuEditorScreen;
struct RavuObjectData;
struct RavuObjectRef;

class EditorVisuals {
public:
    explicit EditorVisuals(RavuEditorScreen& editor) : editor(editor) {}

    void ShowEditorInfo();  // of all objects
    void HideEditorInfo();
    // `create`: right after the object was made.
    void ShowEditorInfo(const RavuObjectData& objectData, bool create);
    void HideEditorInfo(const RavuObjectData& objectData);
    void ShowEditorInfo(RavuObjectRef& objectRef, bool create);
    void HideEditorInfo(RavuObjectRef& objectRef);
    void ShowEditorInfoRecursive(int32_t objectId, bool create);  // with all below it

    // The lines of the buttons that open a door end at it: after it came, moved or went.
    void ShowLinksTo(int32_t doorId);

    // Of the particle systems in the selection.
    void PlayParticleSystem();
    void StopParticleSystem();

private:
    template <class T>
    T& FindMark(RavuObjectRef& object, std::string_view address);
    void RemoveMark(RavuObjectRef& object);
    void ShowArea(RavuObjectRef& object);
    template <class Call>
    void ForSelectedParticles(Call&& call);
    RavuObjectRef* FindOrTell(const RavuObjectData& objectData) const;

    RavuEditorScreen& editor;
};

}
