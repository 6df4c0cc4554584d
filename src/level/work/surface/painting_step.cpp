/*
 * Passes the step's callbacks on to the painters in m_rolePaintDic. Frame, physics and AI calls go
 * to every painter in the table, trigger calls only to the painter of the role concerned, and
 * arrow calls only to the player's. A role without a painter is skipped.
 */
#include "level/work/surface/painting_step.h"

#include "level/roles/src_player_control.h"

void PaintingStep::SelfUpdate() {
  for (const auto& [role, painter] : m_rolePaintDic) {
    if (painter) painter->SelfUpdate();
  }
}

void PaintingStep::SelfFixedUpdate() {
  for (const auto& [role, painter] : m_rolePaintDic) {
    if (painter) painter->SelfFixedUpdate();
  }
}

void PaintingStep::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  if (PaintingRole* painter = m_rolePaintDic.Get(role)) painter->SelfOnTriggerEnter(other);
}

void PaintingStep::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  if (PaintingRole* painter = m_rolePaintDic.Get(role)) painter->SelfOnTriggerExit(other);
}

void PaintingStep::ArrowUpdate() {
  if (PaintingRole* painter = m_rolePaintDic.Get(player.Get())) painter->ArrowUpdate();
}

void PaintingStep::AIUpdate() {
  for (const auto& [role, painter] : m_rolePaintDic) {
    if (painter) painter->AIUpdate();
  }
}
