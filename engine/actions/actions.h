// All actions.
#pragma once
#include "engine/actions/ActionTween.h"
#include "engine/actions/Animate.h"
#include "engine/actions/AppearanceActions.h"
#include "engine/actions/CameraActions.h"
#include "engine/actions/CompositeActions.h"
#include "engine/actions/EaseActions.h"
#include "engine/actions/Follow.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Speed.h"
#include "engine/actions/SplineActions.h"
#include "engine/actions/TransformActions.h"
