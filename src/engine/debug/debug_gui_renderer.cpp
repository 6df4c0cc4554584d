#include "engine/debug/debug_gui_renderer.h"

#include <imgui.h>

namespace engine {
namespace {

constexpr gpu::Attribute kAttributes[] = {{2, gpu::Attribute::Float, offsetof(ImDrawVert, pos)},
                                          {2, gpu::Attribute::Float, offsetof(ImDrawVert, uv)},
                                          {4, gpu::Attribute::Byte, offsetof(ImDrawVert, col)}};

}  // namespace

DebugGuiRenderer::DebugGuiRenderer() {
  array_.Attach(vertices_, 0, sizeof(ImDrawVert), kAttributes, gpu::VertexArray::Step::PerVertex);
  array_.SetIndices(indices_);
}

void DebugGuiRenderer::Draw(const ImDrawData& data, bool atlasChanged) {
  if (atlasChanged || !atlas_) {
    unsigned char* texels = nullptr;
    glm::ivec2 size{};
    ImGui::GetIO().Fonts->GetTexDataAsAlpha8(&texels, &size.x, &size.y);
    atlas_.emplace(gpu::Format::R8, size, texels);
  }
  gpu::SetBlend(gpu::Blend::Alpha);
  gpu::SetDepth(gpu::Depth::Off);
  gpu::SetCull(gpu::Cull::Off);
  program_.Use();
  program_.Set("uPixels", glm::vec2(data.DisplaySize.x, data.DisplaySize.y));
  atlas_->Bind(0);

  // ImGui has already cut off texts that are too long for their control. So clipping isn't needed here, and
  // each list takes only one draw call.
  for (int i = 0; i < data.CmdListsCount; ++i) {
    const ImDrawList* list = data.CmdLists[i];
    wideIndices_.assign(list->IdxBuffer.begin(), list->IdxBuffer.end());
    vertices_.Upload(list->VtxBuffer.Data, list->VtxBuffer.size_in_bytes());
    indices_.Upload(wideIndices_);
    array_.DrawIndexed(0, list->IdxBuffer.Size, list->VtxBuffer.Size);
  }
}

}  // namespace engine
