/*
 * Draws meshes through the renderer and reads single pixels back to check lights, depth, culling,
 * vertex attributes and joints. The fixture provides one square with its buffers; stateOf() binds
 * its layout to a program and add() queues a command for it. Tests queue their commands inside
 * draw() or from a node's own draw method, then compare colours at points chosen to lie inside or
 * outside the shifted squares.
 */
#include "engine/renderer/queue/MeshCommand.h"

#include "engine/content2d/transitions/MovingTransitions.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/IndexBuffer.h"
#include "engine/renderer/gl/VertexBuffer.h"
#include "engine/renderer/gl/gl.h"
#include "engine/scene/core/AmbientLight.h"
#include "engine/scene/core/DirectionLight.h"
#include "engine/scene/core/PointLight.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/core/SpotLight.h"
#include "tests/renderer/queue/QueueTest.h"

using namespace engine;

namespace {

// A square of 200 points around the middle of the window, facing the camera.
class MeshCommandTest : public QueueTest {
 protected:
  // Each vertex is a position and a normal towards the viewer, six floats or 24 bytes. Both
  // triangles run counter-clockwise, which makes this the front side for the culling tests. The
  // buffers already exist here, as member initializers run before this body.
  MeshCommandTest() {
    const float values[] = {140, 60, 0, 0, 0, 1, 340, 60, 0, 0, 0, 1, 140, 260, 0, 0, 0, 1, 340, 260, 0, 0, 0, 1};
    const std::uint16_t corners[] = {0, 1, 2, 3, 2, 1};
    vertices->updateVertices(values, 4, 0);
    indices->updateIndices(corners, 6, 0);
  }

  // The stride of 24 and the normal's offset of 12 must match the layout written in the
  // constructor.
  RefPtr<GLProgramState> stateOf(const std::string& program) {
    auto state = GLProgramState::create(GLProgramCache::getInstance()->getGLProgram(program));
    state->setVertexAttribPointer("a_position", 3, GL_FLOAT, false, 24, nullptr);
    state->setVertexAttribPointer("a_normal", 3, GL_FLOAT, false, 24, reinterpret_cast<void*>(12));
    return state;
  }

  // The renderer is given the address of the command, so the command must live until the frame has
  // been drawn.
  void add(MeshCommand& command, GLProgramState* state, const Mat4& transform = Mat4::IDENTITY) {
    command.init(0, texture, state, BlendFunc::DISABLE, vertices->getVBO(), indices->getVBO(), GL_TRIANGLES,
                 GL_UNSIGNED_SHORT, 6, transform);
    renderer->addCommand(&command);
  }

  unsigned texture = whiteTexture();
  RefPtr<VertexBuffer> vertices = VertexBuffer::create(24, 4);
  RefPtr<IndexBuffer> indices = IndexBuffer::create(IndexBuffer::IndexType::INDEX_TYPE_SHORT_16, 6);
};

// The mesh colour is 1, 0.5, 0, so a light at full strength gives 255, 128, 0. The lamp is 50 away
// with a range of 100, which leaves 1 - 0.5 * 0.5 = 0.75 of it: 191 and 96.
TEST_F(MeshCommandTest, LightsShineOnTheMeshesTheyAreMeantFor) {
  const Color3B white = Color3B::WHITE, half = {128, 128, 128};
  auto ambient = [&] { return AmbientLight::create(half); };
  // Its flag 2 shares no bit with the mesh's mask of 1, so it must not shine on it.
  auto hidden = [&] {
    auto light = DirectionLight::create({0, 0, -1}, white);
    light->setLightFlag(2);
    return light;
  };
  auto off = [&] {
    auto light = AmbientLight::create(white);
    light->setEnabled(false);
    return light;
  };
  struct Case {
    const char* name;
    std::vector<RefPtr<BaseLight>> lights;
    // Without normals only ambient light can count, so directed lights, lamps and spots leave the
    // mesh black.
    Color4B lit, withoutNormals;
  };
  // With two directed lights only the first one, at half strength, takes effect. The spot at the
  // side stands 100 across and 50 in front of the pixel, about 1.1 radians off its axis and far
  // outside its cone of 0.4; its range of 1000 rules out distance as the cause.
  const Case cases[] = {
      {"ambient", {ambient()}, {128, 64, 0, 255}, {128, 64, 0, 255}},
      {"from the front", {DirectionLight::create({0, 0, -1}, white)}, {255, 128, 0, 255}, {0, 0, 0, 255}},
      {"from behind", {DirectionLight::create({0, 0, 1}, white)}, {0, 0, 0, 255}, {0, 0, 0, 255}},
      {"one of a kind more than the program takes",
       {DirectionLight::create({0, 0, -1}, half), DirectionLight::create({0, 0, -1}, white)},
       {128, 64, 0, 255},
       {0, 0, 0, 255}},
      {"a lamp half its range away",
       {PointLight::create({240, 160, 50}, white, 100)},
       {191, 96, 0, 255},
       {0, 0, 0, 255}},
      {"a spot on the middle",
       {SpotLight::create({0, 0, -1}, {240, 160, 50}, white, 0.2f, 0.4f, 100)},
       {191, 96, 0, 255},
       {0, 0, 0, 255}},
      {"a spot beside the middle",
       {SpotLight::create({0, 0, -1}, {340, 160, 50}, white, 0.2f, 0.4f, 1000)},
       {0, 0, 0, 255},
       {0, 0, 0, 255}},
      {"another flag and switched off", {hidden(), off()}, {0, 0, 0, 255}, {0, 0, 0, 255}},
  };
  auto lit = stateOf("Shader3DPositionNormal"), withoutNormals = stateOf("Shader3DPosition");
  for (auto& [name, lights, litColor, plainColor] : cases) {
    SCOPED_TRACE(name);
    for (auto& light : lights) scene->addChild(light);
    for (auto [state, color] : {std::pair{lit, litColor}, std::pair{withoutNormals, plainColor}}) {
      MeshCommand mesh;
      mesh.setDisplayColor({1, 0.5f, 0, 1});
      mesh.setLightMask(1);
      draw([&] { add(mesh, state); });
      EXPECT_COLOR(color, pixel(240, 160));
    }
    // The scene is shared by all cases, so leftover lights would add to the next one.
    for (auto& light : lights) scene->removeChild(light, true);
  }
}

TEST_F(MeshCommandTest, AMeshHasTheLightsOfTheSceneThatItIsDrawnInAlsoDuringATransition) {
  // Queues its command while the scene is being visited, so the command belongs to the scene that
  // is drawn at that moment. Owning the command keeps it alive as long as the node.
  struct Own : Node {
    void draw(Renderer*, const Mat4& transform, unsigned) override { show(command, transform); }
    std::function<void(MeshCommand&, const Mat4&)> show;
    MeshCommand command;
  };
  const auto state = stateOf("Shader3DPositionNormal");
  const RefPtr<Scene> next = Scene::create();
  // The shift of 130 either way puts the squares at 10 to 210 and 270 to 470, so that they do not
  // overlap and each has a pixel of its own at 100 and 400.
  const std::tuple<Scene*, Color3B, float> placed[] = {{scene, Color3B::RED, -130}, {next, Color3B::GREEN, 130}};
  for (const auto& [holder, light, x] : placed) {
    const auto own = RefPtr<Own>::adopt(new Own);
    own->show = [&](MeshCommand& command, const Mat4& transform) { add(command, state, transform); };
    own->setPositionX(x);
    holder->addChild(own);
    holder->addChild(AmbientLight::create(light));
  }
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(100, 160));
  director->replaceScene(TransitionMoveInR::create(100, next));
  frames(2);
  // The transition is still running after this step, so both scenes are drawn in one frame. Each
  // mesh must then show the light of its own scene, not a mix or that of the running scene.
  frame(90);
  EXPECT_COLOR(Color4B::RED, pixel(100, 160));
  EXPECT_COLOR(Color4B::GREEN, pixel(400, 160));
  frames(3, 10);
  EXPECT_COLOR(Color4B::GREEN, pixel(400, 160));
}

TEST_F(MeshCommandTest, LightsAreSentAgainOnlyWhenTheyChange) {
  auto state = stateOf("Shader3DPositionNormal");
  auto light = AmbientLight::create(Color3B::RED);
  scene->addChild(light);
  MeshCommand mesh;
  // The first draw sends the red light, so that the next one has nothing new to send.
  draw([&] { add(mesh, state); });
  GLProgram* program = state->getGLProgram();
  program->use();
  // Changes the value behind the renderer's back. Green in the next frame proves that the light
  // was not sent again; a renewed upload would bring back red. The program must be in use, since
  // glUniform acts on the current one.
  glUniform3f(program->getUniform("u_AmbientLightSourceColor")->location, 0, 1, 0);  // stays until it is sent again
  draw([&] { add(mesh, state); });
  EXPECT_COLOR(Color4B::GREEN, pixel(240, 160));
  light->setColor(Color3B::BLUE);
  draw([&] { add(mesh, state); });
  EXPECT_COLOR(Color4B::BLUE, pixel(240, 160));
}

// The far square is queued after the near one, so only the depth test can keep it from covering
// the middle. Shifted by 60, it reaches beyond the near one's edge at 340 and shows at 345.
TEST_F(MeshCommandTest, MeshesHideWhatIsBehindThemAndLeaveNothingSwitchedOn) {
  auto state = stateOf("Shader3DPosition");
  MeshCommand near, far, turnedAway;
  near.setDisplayColor({0, 1, 0, 1});
  far.setDisplayColor({1, 0, 0, 1});
  near.setDepthTestEnabled(true);
  far.setDepthTestEnabled(true);
  turnedAway.setCullFaceEnabled(true);
  Mat4 behind, turned;
  behind.translate(60, 0, -50);
  turned.translate(480, 0, 10);
  // Mirrors the square onto its own place, as x becomes 480 - x, and reverses its winding. Lying
  // in front of the others, it would cover them in white if it were not culled.
  turned.scale({-1, 1, 1});
  draw([&] {
    add(near, state);
    add(far, state, behind);
    add(turnedAway, state, turned);
  });
  EXPECT_EQ(renderer->getBatchCount(), 3);
  EXPECT_COLOR(Color4B::GREEN, pixel(240, 160));
  EXPECT_COLOR(Color4B::RED, pixel(345, 160));
  EXPECT_FALSE(glIsEnabled(GL_DEPTH_TEST) || glIsEnabled(GL_CULL_FACE));
}

// Both commands show their back at the same place. The first is culled, and the second appears
// only if culling has been switched off again in between.
TEST_F(MeshCommandTest, AMeshShowsBothSidesAlsoBehindOneThatDoesNot) {
  auto state = stateOf("Shader3DPosition");
  MeshCommand oneSided, bothSided;
  oneSided.setCullFaceEnabled(true);
  Mat4 turned;
  turned.translate(480, 0, 0);
  turned.scale({-1, 1, 1});
  draw([&] {
    add(oneSided, state, turned);
    add(bothSided, state, turned);
  });
  EXPECT_COLOR(Color4B::WHITE, pixel(240, 160));
  EXPECT_FALSE(glIsEnabled(GL_CULL_FACE));
}

TEST_F(MeshCommandTest, ADepthTestThatWasOnStaysOn) {
  auto state = stateOf("Shader3DPosition");
  // The wall fills the middle and the glass stands aside, so the pixel in the middle shows whether
  // the red mesh behind the wall comes through. It must not, with the director's depth test off or
  // on, and afterwards that setting must be as it was.
  MeshCommand wall, glass, hidden;
  wall.setDepthTestEnabled(true);
  glass.setDepthTestEnabled(true);
  glass.setTransparent(true);
  hidden.setTransparent(true);  // it relies on the test of that pass, as billboards do
  hidden.setDisplayColor({1, 0, 0, 1});
  Mat4 aside, behind;
  aside.translate(300, 0, 0);
  behind.translate(0, 0, -50);
  for (bool tested : {false, true}) {
    director->setDepthTest(tested);
    draw([&] {
      add(wall, state);
      add(glass, state, aside);
      add(hidden, stateOf("Shader3DPosition"), behind);
    });
    EXPECT_COLOR(Color4B::WHITE, pixel(240, 160));
    EXPECT_EQ(tested, bool(glIsEnabled(GL_DEPTH_TEST)));
  }
}

// The positions in the state lie 100 further right than those in the buffer, from 240 to 440.
// White at 400 and black at 200 show that they replace the buffer's, while the indices still come
// from the buffer.
TEST_F(MeshCommandTest, AttributesMayComeFromTheStateWhileOthersComeFromTheBuffer) {
  auto state = stateOf("Shader3DPosition");
  const float right = 100;
  state->setVertexAttribValues("a_position", 3, GL_FLOAT, false, 0,
                               {140 + right, 60, 0, 340 + right, 60, 0, 140 + right, 260, 0, 340 + right, 260, 0});
  MeshCommand mesh, tooShort, tooFar;
  auto shortState = stateOf("Shader3DPosition"), farState = stateOf("Shader3DPosition");
  // One float cannot serve four vertices of three, and an offset of 2000000000 lies far outside
  // the 96 bytes of the buffer. Neither command may draw anything or disturb the mesh queued after
  // them.
  shortState->setVertexAttribValues("a_position", 3, GL_FLOAT, false, 0, {1});
  farState->setVertexAttribPointer("a_position", 3, GL_FLOAT, false, 24, reinterpret_cast<void*>(2000000000));
  draw([&] {
    add(tooShort, shortState);
    add(tooFar, farState);
    add(mesh, state);
  });
  EXPECT_COLOR(Color4B::WHITE, pixel(400, 160));
  EXPECT_COLOR(Color4B(0, 0, 0, 255), pixel(200, 160));
}

TEST_F(MeshCommandTest, ThePaletteMovesTheVerticesOfAJoint) {
  auto state = stateOf("Shader3DSkinPositionTexture");
  // Joint 0 stays, joint 1 goes 100 to the right; all vertices hang on joint 1.
  const float rows[] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 1, 0, 0, 100, 0, 1, 0, 0, 0, 0, 1, 0};
  auto program = state->getGLProgram();
  // The buffer holds no weights or joint numbers, so GL uses these constant values for every
  // vertex: full weight on the first joint listed, which is joint 1.
  glVertexAttrib4f(program->getVertexAttrib("a_blendWeight")->index, 1, 0, 0, 0);
  glVertexAttrib4f(program->getVertexAttrib("a_blendIndex")->index, 1, 0, 0, 0);
  MeshCommand mesh;
  // The count is in rows of four floats, three to a joint, so 6 rows make two joints. The square
  // then moves from 140 to 340 to 240 to 440.
  mesh.setMatrixPalette(rows, 6);
  draw([&] { add(mesh, state); });
  EXPECT_COLOR(Color4B::WHITE, pixel(400, 160));
  EXPECT_COLOR(Color4B(0, 0, 0, 255), pixel(200, 160));
}

}  // namespace
