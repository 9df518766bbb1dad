#pragma once

#include <memory>

#include "drawing/Texture.h"
#include "objects/Template.h"

// The direction of the camera, in degrees.
struct CameraAngles {
  float pitch;
  float yaw;
};

// Draws a model by day in a square picture. Uses no graphics card, because there may be none when content is packed.
// `zoom`: up to 1: the picture shows the whole model; above 1: it shows only the face, if the model has one, and a
// higher value enlarges the face.
std::shared_ptr<Ostra::Texture> drawModel(const Ostra::Template& model, CameraAngles view, int size, float zoom);

// Draws only the head of a person, with its headgear. The game can show this picture on another body.
std::shared_ptr<Ostra::Texture> drawHead(const Ostra::Template& person, CameraAngles view, int size, float zoom);
