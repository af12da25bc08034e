#pragma once

#include "nimbrel/schema/nimbrel_info.pb.h"
#include "tools/source/Rgba.h"

// The colours, curves and bursts of module particles, from the texts that assets/README.md describes.
namespace tools {

NimbrelInfo::Color3 toColor3(const Rgba& color);
NimbrelInfo::Color4 toColor4(const Rgba& color);

NimbrelInfo::MinMaxCurveData toParticleCurve(const std::string& text);
NimbrelInfo::MinMaxGradientData toParticleColor(const std::string& text);
NimbrelInfo::EmissionData toBursts(const std::string& text);

} // namespace tools
