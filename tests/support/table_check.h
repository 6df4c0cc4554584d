#pragma once

// Reads every designer table and logs an error with file, row and column for each thing that the game would
// trip over: columns, ids, references, and what the code takes for granted about the rows.
void CheckTables();
