/*
 * Draws a shared mesh and keeps this renderer in that mesh's users list while it is active and
 * enabled. SetMesh, OnEnable, OnDisable and the destructor all leave this to Listen, which
 * compares the mesh wanted now with the one in `heard`.
 */
#include "engine/renderers/MeshRenderer.h"

#include <algorithm>

#include "engine/draw/Geometry.h"

namespace Brastel {

REGISTER_COMPONENT(MeshRenderer)

MeshRenderer::~MeshRenderer() { Listen(false); }

void MeshRenderer::Listen(bool value) {
    std::shared_ptr<Mesh> wanted = value ? mesh : nullptr;
    if (heard == wanted) return;
    // The old mesh is left before the new one is entered, and equal ones returned above, so Listen
    // never enters this renderer twice.
    if (heard) std::erase(heard->users, this);
    heard = std::move(wanted);
    if (heard) heard->users.push_back(this);
}

void MeshRenderer::SetMesh(std::shared_ptr<Mesh> value) {
    if (mesh == value) return;
    mesh = std::move(value);
    Listen(IsActiveAndEnabled());
    MarkChanged();
}

Mesh& MeshRenderer::GetOrMakeMesh() {
    if (!mesh) SetMesh(std::make_shared<Mesh>());
    return *mesh;
}

void MeshRenderer::Build(Geometry& geometry) const {
    if (!mesh) return;
    geometry.SetPaint(MakePaint());
    geometry.AddMesh(mesh->Vertices(), mesh->Colors(), mesh->TexturePlaces(), mesh->Triangles());
}

void MeshRenderer::OnEnable() {
    Listen(true);
    Renderer::OnEnable();
}

void MeshRenderer::OnDisable() {
    Listen(false);
    Renderer::OnDisable();
}

void MeshRenderer::OnCopied() {
    if (!mesh) return;
    auto own = std::make_shared<Mesh>();
    own->Set(mesh->Vertices(), mesh->Colors(), mesh->TexturePlaces(), mesh->Triangles());
    mesh = std::move(own);
}

}
