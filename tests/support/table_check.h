#pragma once

struct TableRules {
  // The rules for day 3 and for the repeated days need every kind of work to be playable.
  bool allKindsOfWork = false;
};

// Reads every designer table and logs an error with file, row and column for each thing that the game would
// trip over: columns, ids, references, and what the code takes for granted about the rows.
void CheckTables(TableRules rules = {});
