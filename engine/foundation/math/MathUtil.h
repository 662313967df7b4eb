// The arithmetic of Mat4 and Vec3 for callers that hold plain arrays: 16 floats column by column, vectors of 3 or 4.
// An output may be one of the inputs.
#pragma once

namespace engine::MathUtil {

void multiplyMatrix(const float* matrix, float scalar, float* out);
void multiplyMatrix(const float* a, const float* b, float* out);
void transposeMatrix(const float* matrix, float* out);
void transformVec4(const float* matrix, float x, float y, float z, float w, float* out);  // three floats
void transformVec4(const float* matrix, const float* vector, float* out);                 // four floats
void crossVec3(const float* a, const float* b, float* out);

}  // namespace engine::MathUtil
