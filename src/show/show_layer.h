#pragma once

namespace client {

// Says which show actions this layer shows, each part of it its own. The application calls ShowLayer::Start
// once, after the show queue's Init.
namespace ShowLayer {

void Start();
void HandleSceneActions();
void HandleObjectActions();
void HandleCameraActions();
void HandleEffectActions();
void HandleSoundActions();

} // namespace ShowLayer

} // namespace client
