/*
 * Reads the facts about the project from the first row of ProjectInfo. Further rows are reported
 * as errors and otherwise ignored. The version, customer and designer are returned beside the
 * project, not as part of it.
 */
import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import { sheetColumns } from '../records/sheets.ts';
import type { Reading, Row } from './Reading.ts';
import { readOptional, readText } from './readCells.ts';

interface ProjectInfo {
  readonly project: ImportModel['project'];
  readonly documentVersion: string | null;
  readonly customer: string | null;
  readonly designer: string | null;
}

/**
 * Leaves space for version, customer and designer, which are added to the project's description of 4000 characters.
 */
const LONGEST_DESCRIPTION = 3300;

/** Replaces a missing first row, so that the required names are reported for it. */
const emptyRow: Row<'ProjectInfo'> = { sheet: 'ProjectInfo', number: 2, text: () => '' };

export function readProjectInfo(reading: Reading): ProjectInfo {
  // An empty sheet yields emptyRow, so the code below needs no case of its own for it.
  const [row = emptyRow, ...others] = reading.rows('ProjectInfo');
  const cell = { row, objectKey: 'project' };
  // These three facts are optional, and each may have up to 200 characters.
  const readFact = (column: 'ConceptVersion' | 'Customer' | 'Designer') =>
    readOptional(reading, { column, ...cell }, { longest: 200 });
  for (const other of others) {
    // Points the report at the first filled cell of the extra row. The column stays undefined if
    // none of the known columns is filled.
    const column = sheetColumns.ProjectInfo.find((name) => other.text(name) !== '');
    // Names the row that was used, so that the message can refer to it.
    const finding = { severity: 'ERROR', code: 'PROJECT_REPEATED', values: { first: row.number } } as const;
    reading.report({ ...finding, row: other, column, objectKey: 'project', cause: 'project' });
  }
  return {
    project: {
      name: readText(reading, { column: 'ProjectName', ...cell }, { longest: 200 }),
      locality: readText(reading, { column: 'Locality', ...cell }, { longest: 200 }),
      description: readOptional(
        reading,
        { column: 'Description', ...cell },
        { longest: LONGEST_DESCRIPTION },
      ),
      lineage: reading.lineage(row, 'project'),
    },
    documentVersion: readFact('ConceptVersion'),
    customer: readFact('Customer'),
    designer: readFact('Designer'),
  };
}
