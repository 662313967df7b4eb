// Holds several layers and shows one of them.
#pragma once
#include "engine/scene/layer/Layer.h"

namespace engine {

class LayerMultiplex : public Layer {
 public:
  static LayerMultiplex* create();
  static LayerMultiplex* createWithArray(const Vector<Layer*>& layers);  // null without a layer
  LayerMultiplex();
  ~LayerMultiplex() override;
  bool init() override;
  bool initWithArray(const Vector<Layer*>& layers);  // shows the first one
  std::string getDescription() const override;

  void addLayer(Layer* layer);  // not shown yet
  // These change nothing when there is no such layer (any more).
  void switchTo(int index);
  void switchToAndReleaseMe(int index);  // lets go of the one that was shown

 private:
  bool canSwitchTo(int index) const;
  void replace(RefPtr<Layer> shown, int index);

  int enabledLayer = 0;
  std::vector<RefPtr<Layer>> layers;  // null where one was let go of
};

}  // namespace engine
