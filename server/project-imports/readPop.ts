import type { ImportPop } from '../../src/core/contracts/importModel.ts';
import type { ImportChange } from './ImportRecord.ts';
import type { Reading } from './Reading.ts';

/** The project's one POP: from the sheet, or made by the service, with what an administrator decided about it. */
export interface PopReading {
  readonly pops: readonly ImportPop[];
  readonly isAutoCreated: boolean;
  /** The key of the POP that a cable or an EVS names by this id. One that nobody has linked yet names no POP. */
  readonly keyOf: (popId: string) => string;
  readonly reviewedCableKeys: ReadonlySet<string>;
  readonly reviewedEvsKeys: ReadonlySet<string>;
}

export function readPop(reading: Reading, _changes: readonly ImportChange[]): PopReading {
  const pops = reading.rows('PoP').map((row): ImportPop => {
    const key = `pop:${row.text('PopId')}`;
    return {
      key,
      designation: row.text('PopNumber'),
      physicalType: row.text('PhysicalType') === 'MFG' ? 'MFG' : 'POP',
      address: [row.text('Address'), row.text('City')].filter(Boolean).join(', '),
      recognitionStatus: 'SOURCE_IDENTIFIED',
      evsCount: 0,
      cassettesPerEvs: 3,
      positionsPerCassette: 2,
      note: row.text('Note') || null,
      lineage: reading.lineage(row, key),
    };
  });
  return {
    pops,
    isAutoCreated: false,
    keyOf: (popId) => `pop:${popId}`,
    reviewedCableKeys: new Set(),
    reviewedEvsKeys: new Set(),
  };
}
