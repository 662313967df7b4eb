// Draws the pictures of a view's native controls over the frame that is bound, and keeps a texture for each that shows.
// GL's state and the director's matrices are afterwards as before.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "kit/view.h"

namespace engine {

class EAGLView;
class Texture2D;

class SubviewPainter {
 public:
  SubviewPainter();
  ~SubviewPainter();

  void draw(const EAGLView& surface);

 private:
  struct Layer {
    const kit::ViewPicture* picture = nullptr;  // only during draw
    kit::Rect place;                            // in the surface
    RefPtr<Texture2D> texture;
    std::uint64_t edition = 0;  // of the bitmap that the texture holds
  };
  void collectLayers(const EAGLView& surface);
  static void drawLayer(Layer& layer, double surfaceHeight);

  std::vector<Layer> layers;  // from the lowest
};

}  // namespace engine
