/*
 * Checks vertex and index buffers and then draws a primitive made from them through the renderer's
 * queue. The buffers feed a VertexData, which says where positions and colours lie; a Primitive
 * adds the range to draw and a command adds program, blending and transform. Two triangles share
 * the buffer, and the range picks the green one, so a red pixel would betray a wrong start.
 */
#include "engine/renderer/gl/Primitive.h"

#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/IndexBuffer.h"
#include "engine/renderer/gl/VertexBuffer.h"
#include "engine/renderer/gl/VertexData.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/PrimitiveCommand.h"
#include "tests/renderer/queue/QueueTest.h"

using namespace engine;

namespace {

TEST_F(QueueTest, BuffersWithoutRoomAreNotMadeAndUpdatesStayInside) {
  EXPECT_FALSE(VertexBuffer::create(24, 0));
  EXPECT_FALSE(IndexBuffer::create(IndexBuffer::IndexType::INDEX_TYPE_SHORT_16, 0));
  EXPECT_FALSE(Primitive::create(nullptr, nullptr, GL_TRIANGLES));
  const float values[20] = {};
  auto buffer = VertexBuffer::create(8, 100);
  // Ten vertices from 95 on would end at 105 of 100, the next call starts before the buffer and
  // the third right at its end. They return true, but GL must not see a range outside the buffer,
  // which would raise an error.
  EXPECT_TRUE(buffer->updateVertices(values, 10, 95));
  EXPECT_TRUE(buffer->updateVertices(values, 10, -1));
  EXPECT_TRUE(buffer->updateVertices(values, 10, 100));
  EXPECT_FALSE(buffer->updateVertices(nullptr, 10, 0));
  EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}

TEST_F(QueueTest, APrimitiveDrawsItsRangeWithAndWithoutIndices) {
  const Color4B red = Color4B::RED, green = Color4B::GREEN;
  const Position2DColorTexVertex corners[] = {{{0, 0}, red, {}},     {{100, 0}, red, {}},   {{0, 100}, red, {}},
                                              {{200, 0}, green, {}}, {{300, 0}, green, {}}, {{200, 100}, green, {}}};
  const std::uint32_t order[] = {0, 1, 2, 3, 4, 5};
  RefPtr<VertexBuffer> buffer = VertexBuffer::create(20, 6), replaced = VertexBuffer::create(20, 6);
  buffer->updateVertices(corners, 6, 0);
  RefPtr<IndexBuffer> indices = IndexBuffer::create(IndexBuffer::IndexType::INDEX_TYPE_UINT_32, 6);
  indices->updateIndices(order, 6, 0);
  RefPtr<VertexData> data = VertexData::create();
  data->setStream(replaced, {.semantic = VERTEX_ATTRIB_POSITION, .type = GL_FLOAT, .size = 2});
  // Takes the place of the stream above for the same semantic; the buffer named there was not
  // given any vertices.
  data->setStream(buffer, {.semantic = VERTEX_ATTRIB_POSITION, .type = GL_FLOAT, .size = 2});
  // The colour follows two floats of 4 bytes, hence offset 8, and normalizing turns 255 into 1.0.
  data->setStream(
      buffer, {.normalize = true, .offset = 8, .semantic = VERTEX_ATTRIB_COLOR, .type = GL_UNSIGNED_BYTE, .size = 4});
  EXPECT_EQ(replaced->getReferenceCount(), 2u);

  // Null draws without indices. As the indices count straight up, both ways give vertices 3 to 5.
  for (IndexBuffer* used : {indices.get(), static_cast<IndexBuffer*>(nullptr)}) {
    auto primitive = Primitive::create(data, used, GL_TRIANGLES);
    primitive->setStart(3);
    primitive->setCount(3);
    PrimitiveCommand command;
    draw([&] {
      command.init(0, 0, GLProgramState::getOrCreateWithGLProgramName("ShaderPositionColor"), BlendFunc::DISABLE,
                   primitive, Mat4::IDENTITY);
      renderer->addCommand(&command);
    });
    EXPECT_EQ(renderer->getVertexCount(), 3);
    EXPECT_COLOR(Color4B::GREEN, pixel(220, 20));
    EXPECT_COLOR(Color4B(0, 0, 0, 255), pixel(20, 20));
  }
}

}  // namespace
