#pragma once

// Reads every designer table and logs an error with file, row and column for each wrong column, id or
// reference, and for rows that break an assumption of the code.
void CheckTables();
