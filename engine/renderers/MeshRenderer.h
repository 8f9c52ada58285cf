// Shows a mesh in the world. Copies of the object get a copy of the mesh.
#pragma once

#include "engine/draw/Mesh.h"
#include "engine/renderers/Renderer.h"

namespace Brastel {

class MeshRenderer final : public Renderer {
public:
    ~MeshRenderer() override;

    const std::shared_ptr<Mesh>& GetMesh() const { return mesh; }
    void SetMesh(std::shared_ptr<Mesh> value);
    Mesh& GetOrMakeMesh();

    Bounds LocalBounds() const override { return mesh ? mesh->LocalBounds() : Bounds(); }
    void Build(Geometry& geometry) const override;
    void OnEnable() override;
    void OnDisable() override;
    void OnCopied() override;

private:
    DESCRIBED_PRIVATELY(MeshRenderer)
    friend class Mesh;
    void Listen(bool value);

    std::shared_ptr<Mesh> mesh;
    std::shared_ptr<Mesh> heard;  // the mesh that tells this renderer of changes
};
DESCRIBE_DERIVED(MeshRenderer, Renderer, mesh)

}
