// A node that shows a skeleton: a JSON export of the Spine tool with its atlas. It stands in the setup pose;
// SkeletonAnimation moves it. Slots that follow each other with one page and one blending are one draw call.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/debug/nodeSearch.h"
#include "engine/renderer/queue/RenderCommand.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/core/TextureProtocol.h"
#include "kit/skeleton/Skeleton.h"

namespace spine {

class PolygonBatch;

class SkeletonRenderer : public engine::Node, public engine::BlendProtocol, public engine::Figure {
 public:
  // Null, after a log line, when a file is missing or broken. The scale multiplies all positions and lengths.
  static SkeletonRenderer* createWithFile(const std::string& skeletonFile, const std::string& atlasFile,
                                          float scale = 1);
  SkeletonRenderer();
  ~SkeletonRenderer() override;
  bool initWithFile(const std::string& skeletonFile, const std::string& atlasFile, float scale);  // expected, once

  // ---- Pose and skin ----
  void setToSetupPose();
  void setBonesToSetupPose();             // and the constraints
  void setSlotsToSetupPose();             // what they show, their colours and their drawing order
  bool setSkin(const std::string& name);  // false, and nothing changes, when the file has none of that name
  kit::skeleton::Skeleton* getSkeleton() { return &*skeleton; }
  engine::Rect getBoundingBox() const override;  // of what it shows, without the node's rotation
  engine::Rect getBoxInWorld() const override;

  // ---- Time ----
  void setTimeScale(float scale) { timeScale = scale; }
  float getTimeScale() const { return timeScale; }
  void cleanup() override;
  void update(float delta) override;

  // ---- Outlines ----
  void setDebugSlotsEnabled(bool enabled) { debugSlots = enabled; }
  bool getDebugSlotsEnabled() const { return debugSlots; }
  void setDebugBonesEnabled(bool enabled) { debugBones = enabled; }
  bool getDebugBonesEnabled() const { return debugBones; }

  // ---- Drawing ----
  void setBlendFunc(const engine::BlendFunc& value) override { blendFunc = value; }
  const engine::BlendFunc& getBlendFunc() const override { return blendFunc; }
  void setOpacityModifyRGB(bool value) override { premultipliedAlpha = value; }
  bool isOpacityModifyRGB() const override { return premultipliedAlpha; }
  using Node::draw;
  void draw(engine::Renderer* renderer, const engine::Mat4& transform, unsigned flags) override;
  virtual void drawSkeleton(const engine::Mat4& transform, unsigned flags);                  // at once
  virtual engine::Texture2D* getTexture(const kit::skeleton::Attachment& attachment) const;  // null: not drawn

 private:
  class Command : public engine::RenderCommand {
   public:
    explicit Command(SkeletonRenderer* node) : RenderCommand(Type::CUSTOM), node(node) {}
    void init(float globalOrder, const engine::Mat4& modelView, unsigned transformFlags);
    void execute() override { node->drawSkeleton(transform, flags); }

   protected:
    std::unique_ptr<RenderCommand> copy() const override { return std::make_unique<Command>(*this); }

   private:
    SkeletonRenderer* node;
    engine::Mat4 transform;
    unsigned flags = 0;
  };

  engine::Rect getFigure() const;  // in its own terms
  engine::Color4B colorOf(const kit::skeleton::Slot& slot) const;
  void outlineSlots() const;
  void outlineBones() const;

  std::unique_ptr<const kit::skeleton::SkeletonData> data;
  std::optional<kit::skeleton::Skeleton> skeleton;
  mutable std::vector<kit::skeleton::Point> worldVertices;  // room for those of the largest attachment
  engine::RefPtr<PolygonBatch> batch;
  Command drawCommand{this};
  engine::BlendFunc blendFunc = engine::BlendFunc::ALPHA_PREMULTIPLIED;
  float timeScale = 1;
  bool premultipliedAlpha = true, debugSlots = false, debugBones = false;
};

}  // namespace spine
