#pragma once

#include <memory>

#include "drawing/Texture.h"
#include "objects/Template.h"

// From where a model is seen, in degrees.
struct ModelView {
  float pitch;
  float yaw;
};

// The model by day, as large as fits into a square picture. Drawn without a graphics card, since none is there when
// content is packed. A zoom above 1 shows the face of who has an object "Head".
std::shared_ptr<Ostra::Texture> drawModel(const Ostra::Template& model, ModelView view, int size, float zoom);

// Nothing but the head of a person, with what he wears on it: to be set on another body.
std::shared_ptr<Ostra::Texture> drawHead(const Ostra::Template& person, ModelView view, int size, float zoom);
