import type { ImportPop } from '../../src/core/contracts/importModel.ts';
import type { ImportChange } from '../records/projectImports.ts';
import { foldPopReviews, madePopKey, type PopDecisions } from './foldPopReviews.ts';
import { joinTown } from './joinTown.ts';
import type { Reading, Row } from './Reading.ts';
import { needsReview, readChoice, readNote, readOptional, readStreet, readText } from './readCells.ts';
import { keyOf } from './recordKeys.ts';

/** The project's POP from the sheet, or the automatically created one with an administrator's decisions. */
export interface PopReading {
  readonly pops: readonly ImportPop[];
  readonly isAutoCreated: boolean;
  /** Returns the key of the POP to which a cable refers by this id. Until the id is linked, no POP has this key. */
  readonly keyOf: (popId: string) => string;
  readonly reviewedCableKeys: ReadonlySet<string>;
  readonly reviewedEvsKeys: ReadonlySet<string>;
}

const size = { evsCount: 0, cassettesPerEvs: 3, positionsPerCassette: 2 } as const;

export function readPop(reading: Reading, changes: readonly ImportChange[]): PopReading {
  const decisions = foldPopReviews(changes);
  const records = reading.records('PoP');
  const isAutoCreated = records.length === 0;
  for (const { row, key } of records.slice(1)) {
    const code = 'MULTIPLE_POP_NOT_SUPPORTED';
    reading.report({ severity: 'ERROR', code, row, column: 'PopId', objectKey: key });
  }
  const known = new Set(isAutoCreated ? [madePopKey] : records.map(({ key }) => key));
  return {
    pops: isAutoCreated ? [makePop(decisions)] : records.map(({ row, key }) => readRow(reading, row, key)),
    isAutoCreated,
    // The missing POP may have been added to the sheet after the link was made. In that case, the id itself counts.
    keyOf: (popId) => {
      const key = keyOf('PoP', popId);
      const linked = decisions.links.get(key) ?? key;
      return known.has(linked) && !known.has(key) ? linked : key;
    },
    reviewedCableKeys: decisions.cableKeys,
    reviewedEvsKeys: decisions.evsKeys,
  };
}

function readRow(reading: Reading, row: Row<'PoP'>, key: string): ImportPop {
  const cell = { row, objectKey: key };
  if (needsReview(row)) {
    const code = 'SOURCE_POP_REVIEW_REQUIRED';
    reading.report({ severity: 'ERROR', code, column: 'ReviewStatus', ...cell });
  }
  const street = readStreet(reading, row, key);
  const city = readOptional(reading, { column: 'City', ...cell }, { longest: 150 });
  const isTypeGiven = row.text('PhysicalType') !== '';
  return {
    key,
    designation: readText(reading, { column: 'PopNumber', ...cell }, { longest: 200 }),
    physicalType:
      (isTypeGiven && readChoice(reading, { column: 'PhysicalType', ...cell }, ['POP', 'MFG'])) || 'POP',
    address: joinTown(street, city ?? ''),
    recognitionStatus: 'SOURCE_IDENTIFIED',
    ...size,
    note: readNote(reading, row, key),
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
