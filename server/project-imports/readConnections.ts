import type { ConnectionType } from '../../src/core/contracts/enumerations.ts';
import type { ImportCableEnd } from '../../src/core/contracts/importModel.ts';
import type { Reading, Row } from './Reading.ts';
import { needsReview, readChoice } from './readCells.ts';
import type { PopReading } from './readPop.ts';
import { keyOf, type RecordSheet } from './recordKeys.ts';

export interface Connection {
  /** The end closer to the POP. */
  readonly endA: ImportCableEnd;
  readonly endB: ImportCableEnd;
  readonly type: ConnectionType;
  /** Whether neither end had to be guessed. */
  readonly isCertain: boolean;
  readonly row?: Row<'Connections'>;
}

export interface ConnectionReading {
  readonly byCable: ReadonlyMap<string, Connection>;
  /** Whether a row doesn't identify a cable of its own, so that it may belong to a cable without a connection. */
  readonly hasStray: boolean;
}

type Route = `${ImportCableEnd['kind']},${ImportCableEnd['kind']}`;

/** The routes that a cable can take from the POP to the houses, with their names in the sheet. */
const routes: Partial<Record<Route, { readonly type: ConnectionType; readonly word: string }>> = {
  'POP,MUFFE': { type: 'MUFFE_TO_POP', word: 'TRUNK' },
  'POP,KVZ': { type: 'POP_TO_KVZ', word: 'DIRECT' },
  'MUFFE,MUFFE': { type: 'MUFFE_TO_MUFFE', word: 'TRANSIT' },
  'MUFFE,KVZ': { type: 'MUFFE_TO_KVZ', word: 'BRANCH' },
  'KVZ,KVZ': { type: 'KVZ_TO_KVZ', word: 'LOOP' },
};

export function readConnections(reading: Reading, pop: PopReading): ConnectionReading {
  const byCable = new Map<string, Connection>();
  let hasStray = false;
  for (const row of reading.rows('Connections')) {
    const cableKey = reading.refer(row, 'CableId', 'Cables');
    const objectKey = cableKey ?? undefined;
    if (needsReview(row)) {
      const code = 'SOURCE_CONNECTION_REVIEW_REQUIRED';
      reading.report({ severity: 'ERROR', code, row, column: 'ReviewStatus', objectKey });
    }
    const isTaken = cableKey !== null && byCable.has(cableKey);
    if (isTaken) {
      const code = 'AMBIGUOUS_CABLE_CONNECTION';
      reading.report({ severity: 'ERROR', code, row, column: 'CableId', objectKey });
    }
    // An exact copy of a row can't mean another cable.
    if (cableKey === null) hasStray = true;
    else if (isTaken) hasStray ||= !hasSameEnds(row, byCable.get(cableKey)?.row);
    else byCable.set(cableKey, readConnection(reading, row, cableKey, pop));
  }
  return { byCable, hasStray };
}

function hasSameEnds(row: Row<'Connections'>, other: Row<'Connections'> | undefined): boolean {
  const columns = ['FromType', 'FromId', 'ToType', 'ToId'] as const;
  return columns.every((column) => row.text(column) === other?.text(column));
}

function readConnection(
  reading: Reading,
  row: Row<'Connections'>,
  objectKey: string,
  pop: PopReading,
): Connection {
  const from = readEnd(reading, row, { type: 'FromType', id: 'FromId' }, objectKey, pop);
  const to = readEnd(reading, row, { type: 'ToType', id: 'ToId' }, objectKey, pop);
  const endA = from ?? unknownEnd;
  const endB = to ?? unknownEnd;
  const route = routes[`${endA.kind},${endB.kind}`];
  const wayBack = routes[`${endB.kind},${endA.kind}`];
  const type = (route ?? wayBack)?.type ?? 'MUFFE_TO_POP';
  const connection = { row, endA, endB, type, isCertain: true };
  if (from === null || to === null) return { ...connection, isCertain: false };

  const place = { severity: 'ERROR', row, objectKey } as const;
  if (from.key === to.key || (route ?? wayBack) === undefined) {
    reading.report({ ...place, code: 'INVALID_CONNECTION_ORIENTATION', column: 'ToId' });
    return { ...connection, isCertain: false };
  }
  if (route === undefined) {
    reading.report({ ...place, code: 'REVERSED_CONNECTION_ORIENTATION', column: 'FromId' });
    return { ...connection, endA: endB, endB: endA };
  }
  const word = row.text('ConnectionType').toUpperCase();
  if (word !== '' && word !== route.word) {
    const values = { expected: route.word };
    reading.report({ ...place, code: 'CONNECTION_TYPE_MISMATCH', column: 'ConnectionType', values });
  }
  return connection;
}

/** Placeholder for an end that the sheet doesn't contain. */
const unknownEnd: ImportCableEnd = { kind: 'MUFFE', key: keyOf('Muffe', '—') };

export const unknownConnection: Connection = {
  endA: unknownEnd,
  endB: unknownEnd,
  type: 'MUFFE_TO_MUFFE',
  isCertain: false,
};

type EndColumns =
  { readonly type: 'FromType'; readonly id: 'FromId' } | { readonly type: 'ToType'; readonly id: 'ToId' };

function readEnd(
  reading: Reading,
  row: Row<'Connections'>,
  columns: EndColumns,
  objectKey: string,
  pop: PopReading,
): ImportCableEnd | null {
  const reportMissing = (column: 'FromType' | 'FromId' | 'ToType' | 'ToId') =>
    reading.report({ severity: 'ERROR', code: 'INVALID_CABLE_ENDPOINTS', row, column, objectKey });
  if (row.text(columns.type) === '') {
    reportMissing(columns.type);
    return findEnd(reading, row.text(columns.id), pop);
  }
  const type = readChoice(reading, { row, column: columns.type, objectKey }, ['PoP', 'Muffe', 'KVz', 'MFG']);
  if (type === null) return findEnd(reading, row.text(columns.id), pop);
  const hasId = row.text(columns.id) !== '';
  if (type === 'Muffe' || type === 'KVz') {
    if (!hasId) {
      reportMissing(columns.id);
      return null;
    }
    const key = reading.refer(row, columns.id, type, objectKey);
    return key === null ? null : { kind: type === 'KVz' ? 'KVZ' : 'MUFFE', key };
  }
  const key = pop.keyOf(row.text(columns.id));
  const isKnown = pop.pops.some((node) => node.key === key);
  // An unknown id is reported, but still counts as a POP, since an administrator can link it to one later.
  if (!isKnown && hasId) reading.refer(row, columns.id, 'PoP', objectKey);
  if (!isKnown && !hasId) reportMissing(columns.id);
  // The id can't be linked if it belongs to a closure or a cabinet: then either the id or the type is wrong.
  const isOther = !isKnown && findEnd(reading, row.text(columns.id), pop) !== null;
  return isOther ? null : { kind: 'POP', key };
}

/**
 * Finds the only object that an end without a valid type can mean, so that the user doesn't have to select it
 * again.
 */
function findEnd(reading: Reading, id: string, pop: PopReading): ImportCableEnd | null {
  const ends: readonly (readonly [RecordSheet, ImportCableEnd])[] = [
    ['PoP', { kind: 'POP', key: pop.keyOf(id) }],
    ['Muffe', { kind: 'MUFFE', key: keyOf('Muffe', id) }],
    ['KVz', { kind: 'KVZ', key: keyOf('KVz', id) }],
  ];
  const [known, ...others] = ends.filter(([sheet]) => reading.hasRecord(sheet, id));
  return known && others.length === 0 ? known[1] : null;
}
