/*
 * Describes the contact relay to the engine, outside its header.
 */
#include "framework/tessel/src_on_obj_collider_event.h"

#include "engine/assets/describe.h"

DESCRIBED(Tessel::SrcOnObj_ColliderEvent);
