/*
 * Reads closures, Schacht records and cabinets from their sheets into the import model. Closures
 * come first, because readSchachts derives a flag from their roles, and cabinets come after the
 * cables, because readKvzs looks up the cable that feeds them. Mistakes are reported through the
 * shared Reading while the record is still built, with a fallback in place of a value that can't
 * be used.
 */
import {
  type ImportKvz,
  type ImportMuffe,
  type ImportSchacht,
  MuffeRole,
} from '../../src/core/contracts/importModel.ts';
import { joinTown } from './joinTown.ts';
import type { Reading, Row } from './Reading.ts';
import { type CableReading, feedOf } from './readCables.ts';
import {
  checkUnique,
  readChoice,
  readCount,
  readNote,
  readNumber,
  readOptional,
  readStreet,
  readText,
} from './readCells.ts';
import { keyOf } from './recordKeys.ts';

export function readMuffes(reading: Reading): ImportMuffe[] {
  const records = reading.records('Muffe');
  // Designations are compared within one Schacht. A closure without a SchachtId uses its row
  // number instead, so two such closures aren't compared with each other.
  checkUnique(reading, records, 'Designation', (row) => row.text('SchachtId') || String(row.number));
  // Taken straight from the rows, because readSchachts needs the closures and so can't run before
  // them.
  const schachtNumbers = new Map(
    reading.rows('Schacht').map((row) => [keyOf('Schacht', row.text('SchachtId')), row.text('Number')]),
  );
  return records.map(({ row, key }) => {
    const role = readChoice(reading, { row, column: 'MuffeType', objectKey: key }, MuffeRole.options);
    if (role === 'TRANSIT_1_TO_1') {
      const code = 'TRANSIT_MUFFE_DETECTED';
      reading.report({ severity: 'INFO', code, row, column: 'MuffeType', objectKey: key });
    }
    // For an unknown id such as "S-9", the key is built from a dash. The map normally has no such
    // key, so the number becomes a dash as well.
    const schachtKey = reading.refer(row, 'SchachtId', 'Schacht', key) ?? keyOf('Schacht', '—');
    return {
      key,
      schachtKey,
      schachtNumber: schachtNumbers.get(schachtKey) || '—',
      designation: readText(reading, { row, column: 'Designation', objectKey: key }, { longest: 100 }),
      role: role ?? 'BRANCHING',
      note: readNote(reading, row, key),
      lineage: reading.lineage(row, key),
    };
  });
}

export function readSchachts(reading: Reading, muffes: readonly ImportMuffe[]): ImportSchacht[] {
  const records = reading.records('Schacht');
  checkUnique(reading, records, 'Number');
  return records.map(({ row, key }) => {
    const own = muffes.filter(({ schachtKey }) => schachtKey === key);
    // The length check matters because every returns true for an empty list, which would mark a
    // Schacht without closures as house distribution.
    return {
      key,
      ...readPlace(reading, row, key),
      isHouseDistributionOnly: own.length > 0 && own.every(({ role }) => role === 'HOUSE_DISTRIBUTION'),
      metadata: readHomes(reading, row, key),
      note: readNote(reading, row, key),
      lineage: reading.lineage(row, key),
    };
  });
}

export function readKvzs(reading: Reading, { cables, isWhole }: CableReading): ImportKvz[] {
  const records = reading.records('KVz');
  checkUnique(reading, records, 'Number');
  return records.map(({ row, key, hasOwnId }) => {
    const feed = feedOf(cables, key);
    // Reported only if the cabinet has an id of its own, isWhole holds and no cable starts here. A
    // cabinet that feeds another one but isn't fed itself is left to the loop check, so it doesn't
    // get two errors.
    if (feed === undefined && hasOwnId && isWhole && cables.every(({ endA }) => endA.key !== key)) {
      const place = { row, column: 'KvzId', lackingSheet: 'Connections', objectKey: key } as const;
      reading.report({ severity: 'ERROR', code: 'KVZ_WITHOUT_CABLE', ...place });
    }
    const bundles = readCount(reading, { row, column: 'HeaderBundles', objectKey: key });
    const fibers = readCount(reading, { row, column: 'HeaderFibers', objectKey: key });
    // Without a feed, incomingCableKey is built from a dash and the design length is left out.
    // Unreadable or missing PlannedCassettes count as 1.
    return {
      key,
      ...readPlace(reading, row, key),
      plannedCassettes: readNumber(reading, { row, column: 'PlannedCassettes', objectKey: key }) ?? 1,
      incomingCableKey: feed?.key ?? keyOf('Cables', '—'),
      isDirectFromPop: feed?.connectionType === 'POP_TO_KVZ',
      metadata: {
        ...readHomes(reading, row, key),
        ...(bundles !== null && { activeBundlesCount: bundles }),
        ...(fibers !== null && { activeFibersComputed: fibers }),
        ...(feed && { designLengthMeters: feed.designLengthMeters }),
      },
      note: readNote(reading, row, key),
      lineage: reading.lineage(row, key),
    };
  });
}

type PlaceRow = Row<'Schacht' | 'KVz'>;

function readPlace(reading: Reading, row: PlaceRow, objectKey: string) {
  const street = readStreet(reading, row, objectKey);
  const city = readOptional(reading, { row, column: 'City', objectKey }, { longest: 150 });
  return {
    number: readText(reading, { row, column: 'Number', objectKey }, { longest: 100 }),
    address: joinTown(street, city ?? ''),
  };
}

/** Reads what is known about the homes behind a place. */
function readHomes(reading: Reading, row: PlaceRow, objectKey: string) {
  const haCount = readCount(reading, { row, column: 'HaCount', objectKey });
  const weCount = readCount(reading, { row, column: 'WeCount', objectKey });
  const housingType = row.text('HousingType');
  // Compares with null rather than testing for truth, so a count of 0 is kept and only an absent
  // one is left out.
  return {
    ...(haCount !== null && { haCount }),
    ...(weCount !== null && { weCount }),
    ...(housingType !== '' && { housingType }),
  };
}
