// Draws only the depth of baked skeletons, before anything is coloured.
#pragma queue 2000
#pragma keywords _ANIM_VERTEXT _ANIM_BONE _VERTEX_COLOR_ANIM _UV_ANIM _BLEND
#pragma pass DepthOnly color=off
#pragma include ./Skeleton
