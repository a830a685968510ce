import type { Lineage } from '../../src/core/contracts/importModel.ts';
import type { ImportChange, ImportSource } from './ImportRecord.ts';
import type { Sheets } from './sheets.ts';

interface SampleReading {
  /** The cells that the plan was read into, with what its review has corrected. */
  readonly sheets: Sheets;
  /** The place of a record on the plan's pages. */
  readonly originOf: (key: string) => Partial<Lineage>;
}

export function readSample(
  source: Extract<ImportSource, { kind: 'PDF' }>,
  _changes: readonly ImportChange[],
): SampleReading {
  return { sheets: source.sheets, originOf: () => ({}) };
}
