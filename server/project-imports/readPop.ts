import type { ImportPop } from '../../src/core/contracts/importModel.ts';
import { foldPopReviews, madePopKey, type PopDecisions } from './foldPopReviews.ts';
import type { ImportChange } from './ImportRecord.ts';
import type { Reading, Row } from './Reading.ts';

/** The project's one POP: from the sheet, or made by the service, with what an administrator decided about it. */
export interface PopReading {
  readonly pops: readonly ImportPop[];
  readonly isAutoCreated: boolean;
  /** The key of the POP that a cable or an EVS names by this id. One that nobody has linked yet names no POP. */
  readonly keyOf: (popId: string) => string;
  readonly reviewedCableKeys: ReadonlySet<string>;
  readonly reviewedEvsKeys: ReadonlySet<string>;
}

const size = { evsCount: 0, cassettesPerEvs: 3, positionsPerCassette: 2 } as const;

export function readPop(reading: Reading, changes: readonly ImportChange[]): PopReading {
  const decisions = foldPopReviews(changes);
  const rows = reading.rows('PoP');
  const isAutoCreated = rows.length === 0;
  for (const row of rows.slice(1)) {
    reading.report({ severity: 'ERROR', code: 'MULTIPLE_POP_NOT_SUPPORTED', row });
  }
  return {
    pops: isAutoCreated ? [makePop(decisions)] : rows.map((row) => readRow(reading, row)),
    isAutoCreated,
    keyOf: (popId) => decisions.links.get(`pop:${popId}`) ?? `pop:${popId}`,
    reviewedCableKeys: decisions.cableKeys,
    reviewedEvsKeys: decisions.evsKeys,
  };
}

function readRow(reading: Reading, row: Row<'PoP'>): ImportPop {
  const key = `pop:${row.text('PopId')}`;
  return {
    key,
    designation: row.text('PopNumber'),
    physicalType: row.text('PhysicalType') === 'MFG' ? 'MFG' : 'POP',
    address: [row.text('Address'), row.text('City')].filter(Boolean).join(', '),
    recognitionStatus: 'SOURCE_IDENTIFIED',
    ...size,
    note: row.text('Note') || null,
    lineage: reading.lineage(row, key),
  };
}

function makePop({ designation, address, physicalType, isConfirmed }: PopDecisions): ImportPop {
  return {
    key: madePopKey,
    ...{ designation, address, physicalType },
    recognitionStatus: isConfirmed ? 'ADMIN_CONFIRMED' : 'AUTO_CREATED_REVIEW_REQUIRED',
    ...size,
    note: null,
    lineage: { sourceType: 'ADMIN_CREATED', sourceKey: madePopKey, corrections: [] },
  };
}
