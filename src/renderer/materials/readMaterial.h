#pragma once

namespace engine {

class Material;
class Properties;

/// Gives a new material what its block in a material file says:
///
///     material glass {
///         // For every technique.
///         renderState {
///             blendSrc = ONE
///         }
///         technique plain {
///             pass {
///                 shader {
///                     vertexShader = glass.vert
///                     fragmentShader = glass.frag
///                     defines = TINTED
///                     // Any other name is a uniform's.
///                     u_strength = 0.5
///                     sampler u_frost {
///                         path = frost.png
///                     }
///                 }
///                 renderState {
///                     cullFace = true
///                 }
///             }
///         }
///     }
///
/// What can't be loaded is left out: a pass without a program, a sampler without a texture.
void readMaterial(Properties& properties, Material& material);

}  // namespace engine
