import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { Reading, Row } from './Reading.ts';
import { readOptional, readText } from './readCells.ts';

interface ProjectInfo {
  readonly project: ImportModel['project'];
  readonly documentVersion: string | null;
  readonly customer: string | null;
  readonly designer: string | null;
}

/** Where the first row is empty, its names are missing there. */
const emptyRow: Row<'ProjectInfo'> = { sheet: 'ProjectInfo', number: 2, text: () => '' };

export function readProjectInfo(reading: Reading): ProjectInfo {
  const [row = emptyRow] = reading.rows('ProjectInfo');
  const cell = { row, objectKey: 'project' };
  return {
    project: {
      name: readText(reading, { column: 'ProjectName', ...cell }, { longest: 200 }),
      locality: readText(reading, { column: 'Locality', ...cell }, { longest: 200 }),
      description: readOptional(reading, { column: 'Description', ...cell }, { longest: 4000 }),
      lineage: reading.lineage(row, 'project'),
    },
    documentVersion: row.text('ConceptVersion') || null,
    customer: row.text('Customer') || null,
    designer: row.text('Designer') || null,
  };
}
