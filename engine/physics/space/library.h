// The rigid-body library, for the sources of engine/physics only. Its structures are read and written directly: each
// of its setters checks the whole body, and ends the process over a number that it does not like.
#pragma once
#include <chipmunk/chipmunk.h>
#include <chipmunk/chipmunk_structs.h>

#include <span>
#include <vector>

#include "engine/foundation/math/Vec2.h"

namespace engine {

inline cpVect widened(const Vec2& v) { return {v.x, v.y}; }
inline Vec2 narrowed(const cpVect& v) { return {float(v.x), float(v.y)}; }
std::vector<cpVect> widened(std::span<const Vec2> points);

cpSpace* newSilentSpace();

// Told of each contact, with the normal that points at the partner, and the partner's shape.
template <class Function>
void forEachContact(const cpBody* raw, const Function& tell) {
  for (cpArbiter* pair = raw->arbiterList; pair;) {
    const bool first = pair->body_a == raw;
    tell(*pair, first ? pair->n : -pair->n, first ? pair->b : pair->a);
    pair = first ? pair->thread_a.next : pair->thread_b.next;
  }
}

}  // namespace engine
