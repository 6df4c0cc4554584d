/*
 * Turns the callbacks of a probe into lines of the shared trace and runs a test's reactions to
 * them.
 */
#include "support/probe.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"

void Probe::Describe(Type<Probe>& type) {
  type.Fields<&Probe::tracesFrames, &Probe::number, &Probe::node, &Probe::others, &Probe::spawns>();
}
DESCRIBED(Probe);

void Probe::Note(const char* what, bool traced) {
  const std::string line = Object()->name + " " + what;
  // An untraced line can still have a reaction.
  if (traced) trace->push_back(line);
  if (const auto reaction = reactions->Get(line)) reaction(this);
}
