#pragma once

#include <memory>

#include "drawing/Texture.h"
#include "objects/Template.h"

// The direction of the camera, in degrees.
struct ModelView {
  float pitch;
  float yaw;
};

// Draws a model by day, as large as possible in a square picture. Uses no graphics card, because there may be none when
// content is packed. If `zoom` is above 1 and the model has an object "Head", the picture shows the face.
std::shared_ptr<Ostra::Texture> drawModel(const Ostra::Template& model, ModelView view, int size, float zoom);

// Draws only the head of a person, with its headgear, for pictures with another body.
std::shared_ptr<Ostra::Texture> drawHead(const Ostra::Template& person, ModelView view, int size, float zoom);
