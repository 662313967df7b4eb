// Makes the node of a bone's display from its description, and lets the one that is shown follow the bone.
// A display that can't be made (no such frame, armature or particle file) is logged and stays empty.
#pragma once
#include "engine/editor/studio/armature/DisplayManager.h"

namespace studio::DisplayFactory {

// ---- The entry takes a copy of the description, and gets its node ----
void addDisplay(Bone* bone, DecorativeDisplay* entry, const DisplayData* data);
void addSpriteDisplay(Bone* bone, DecorativeDisplay* entry, const DisplayData* data);
void addArmatureDisplay(Bone* bone, DecorativeDisplay* entry, const DisplayData* data);
void addParticleDisplay(Bone* bone, DecorativeDisplay* entry, const DisplayData* data);

// ---- The entry gets the node for the description that it has ----
void createDisplay(Bone* bone, DecorativeDisplay* entry);
void createSpriteDisplay(Bone* bone, DecorativeDisplay* entry);
void createArmatureDisplay(Bone* bone, DecorativeDisplay* entry);
void createParticleDisplay(Bone* bone, DecorativeDisplay* entry);

// ---- For nodes that exist ----
// The pivot and the contours that are known for the picture of that name.
void initSpriteDisplay(Bone* bone, DecorativeDisplay* entry, const std::string& displayName, Skin* skin);
void adoptParticles(Bone* bone, engine::Node* particles);

// ---- In every frame; `dirty` says that the bone or its armature has moved ----
void updateDisplay(Bone* bone, float delta, bool dirty);
void updateParticleDisplay(Bone* bone, engine::Node* particles, float delta);

}  // namespace studio::DisplayFactory
