// A sprite that turns its face to the camera that draws it, about its anchor point: trees, sparks, name tags. It keeps
// its size and its roll; its children do not turn with it. It counts as transparent: billboards are drawn after all
// that is not, from back to front, and are hidden by the models before them.
#pragma once
#include "engine/scene/sprite/Sprite.h"

namespace engine {

class BillBoard : public Sprite {
 public:
  enum class Mode { FACE_CAMERA_POSITION, FACE_VIEW_PLANE };  // billboards that face the view plane are all parallel

  // Null when the file or the texture isn't there.
  static BillBoard* create(Mode mode = Mode::FACE_CAMERA_POSITION);
  static BillBoard* create(const std::string& filename, Mode mode = Mode::FACE_CAMERA_POSITION);
  static BillBoard* create(const std::string& filename, const Rect& rect, Mode mode = Mode::FACE_CAMERA_POSITION);
  static BillBoard* createWithTexture(Texture2D* texture, Mode mode = Mode::FACE_CAMERA_POSITION);

  void setMode(Mode mode);
  Mode getMode() const { return mode; }

  using Sprite::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 private:
  float getRoll() const;  // radians, counter-clockwise
  Mat4 facing(const Mat4& cameraPlace, const Mat4& transform) const;

  Mode mode = Mode::FACE_CAMERA_POSITION;
  bool modeDirty = true;
  Mat4 lastCameraPlace, lastTransform;  // from which the next two were worked out
  Mat4 billboardTransform;
  float depth = 0;
};

}  // namespace engine
