import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { Reading } from './Reading.ts';

interface ProjectInfo {
  readonly project: ImportModel['project'];
  readonly documentVersion: string | null;
  readonly customer: string | null;
  readonly designer: string | null;
}

export function readProjectInfo(reading: Reading): ProjectInfo {
  const [row] = reading.rows('ProjectInfo');
  return {
    project: {
      name: row?.text('ProjectName') || '—',
      locality: row?.text('Locality') || '—',
      description: row?.text('Description') || null,
      lineage: reading.lineage(row ?? { sheet: 'ProjectInfo', number: 2 }, 'project'),
    },
    documentVersion: row?.text('ConceptVersion') || null,
    customer: row?.text('Customer') || null,
    designer: row?.text('Designer') || null,
  };
}
