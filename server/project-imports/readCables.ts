import type { ImportCable } from '../../src/core/contracts/importModel.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { checkLoops, turnUpstream } from './checkRoutes.ts';
import { isDate } from './isDate.ts';
import { joinNotes } from './noteOf.ts';
import type { Reading, RecordRow, Row } from './Reading.ts';
import { checkUnique, readMeasure, readNote, readOptional, readText } from './readCells.ts';
import { type Connection, readConnections, unknownConnection } from './readConnections.ts';
import { readColor, readMicroduct } from './readMicroduct.ts';
import type { PopReading } from './readPop.ts';
import { toSameId } from './recordKeys.ts';
import { nameTubesOf } from './Tube.ts';

export interface CableReading {
  readonly cables: ImportCable[];
  /** Cables whose ends or number of tubes had to be guessed. Contradictions to these guesses aren't reported. */
  readonly withoutEnds: ReadonlySet<string>;
  readonly withoutTubes: ReadonlySet<string>;
  /** Whether all connections are known, so that a cabinet without a cable really has none. */
  readonly isWhole: boolean;
}

export const FIBERS_PER_TUBE = 12;
/**
 * Limits a cable to 2048 × 12 = 24576 fibres, as a list entry is created for every tube and a
 * mistyped number could otherwise create thousands more.
 */
const MOST_TUBES = 2048;

export function readCables(reading: Reading, pop: PopReading): CableReading {
  const records = reading.records('Cables');
  checkUnique(reading, records, 'Designation');
  const { connections, isWhole } = connectCables(reading, pop, records);
  const connectionOf = (key: string) => connections.get(key) ?? unknownConnection;
  const withoutTubes = new Set<string>();
  const byId = groupBy(records, ({ row }) => toSameId(row.text('CableId')));

  const cables = records.map(({ row, key }): ImportCable => {
    const { endA, endB, type, row: connection } = connectionOf(key);
    const rezizCount = readRezizCount(reading, row, key);
    // If two cables share an id, it is unclear which one is meant, and therefore how many tubes it has.
    const isTwofold = (byId.get(toSameId(row.text('CableId')))?.length ?? 0) > 1;
    if (rezizCount === null || isTwofold) withoutTubes.add(key);
    // Always a whole number, since readRezizCount only returns multiples of twelve: 144 fibres
    // give 12 tubes. An unreadable count gives a single tube.
    const tubeCount = (rezizCount ?? FIBERS_PER_TUBE) / FIBERS_PER_TUBE;
    // Tubes count from 1 and their fibres run on through the cable, so tube 3 has fibres 25 to 36.
    const numbers = Array.from({ length: tubeCount }, (_, index) => index + 1);
    const idLimit = { longest: 100, tooLong: 'CABLE_IDENTIFIER_TOO_LONG' } as const;
    const ownId = readOptional(reading, { row, column: 'CableId', objectKey: key }, idLimit) ?? '—';
    const name = readText(reading, { row, column: 'Designation', objectKey: key }, { longest: 200 });
    // The project shows this id to users, to whom a date would mean nothing.
    const id = isDate(ownId) ? name : ownId;
    return {
      key,
      cableDesignation: name,
      lineIdentifier: id,
      logicalGroup: row.text('CableType') || id,
      connectionType: type,
      origin: endA.kind === 'POP' ? 'POP' : 'DISTRIBUTION',
      endA,
      endB,
      rezizCount: tubeCount * FIBERS_PER_TUBE,
      fibersPerTube: FIBERS_PER_TUBE,
      tubeCount,
      tubes: numbers.map((number) => ({
        number,
        rezizStart: (number - 1) * FIBERS_PER_TUBE + 1,
        rezizEnd: number * FIBERS_PER_TUBE,
        designation: nameTubesOf({ endA, endB }, number),
      })),
      cableColor: readColor(reading, row, 'CableColor', key),
      microduct: readMicroduct(reading, row, key),
      designLengthMeters: Math.round(
        readMeasure(reading, { row, column: 'DesignLengthMeters', objectKey: key }, 'm') ?? 0,
      ),
      kvzActiveGroups: [],
      kvzReserveWiredGroups: [],
      kvzReserveUnwiredGroups: [],
      loopUpstreamCableKey: null,
      note: joinNotes([row, connection].map((told) => told && readNote(reading, told, key))),
      lineage: reading.lineage(row, key),
    };
  });
  // A loop starts at a cabinet, its endA, and is fed by whatever cable ends there. That cable may
  // stand further down in the sheet, hence the second pass.
  return {
    cables: cables.map((cable) => ({
      ...cable,
      loopUpstreamCableKey:
        cable.connectionType === 'KVZ_TO_KVZ' ? (feedOf(cables, cable.endA.key)?.key ?? null) : null,
    })),
    withoutEnds: new Set(cables.flatMap(({ key }) => (connectionOf(key).isCertain ? [] : [key]))),
    withoutTubes,
    isWhole,
  };
}

/** Returns the cable that feeds a cabinet. A cable from another cabinet only counts if there is no other. */
export function feedOf(cables: readonly ImportCable[], kvzKey: string): ImportCable | undefined {
  const feeds = cables.filter(({ endB }) => endB.key === kvzKey);
  // If a cabinet is reached by a branch and by a loop, the branch wins, wherever it stands. Among
  // several of the same rank the first in the list counts.
  return feeds.find(({ connectionType }) => connectionType !== 'KVZ_TO_KVZ') ?? feeds[0];
}

function connectCables(
  reading: Reading,
  pop: PopReading,
  records: readonly RecordRow<'Cables'>[],
): { readonly connections: ReadonlyMap<string, Connection>; readonly isWhole: boolean } {
  const { byCable, hasStray } = readConnections(reading, pop);
  const lonely = records.filter(({ key, hasOwnId }) => hasOwnId && !byCable.has(key));
  // With a stray row, nothing is reported here: the row may be the connection of one of these
  // cables, and its own mistake is what the user has to correct.
  for (const { row, key } of hasStray ? [] : lonely) {
    reading.report({
      severity: 'ERROR',
      code: 'INVALID_CABLE_ENDPOINTS',
      row,
      column: 'CableId',
      lackingSheet: 'Connections',
      objectKey: key,
    });
  }
  // Complete means that no connection is missing; whole also requires that no end was guessed.
  // Directions are only turned in a complete network, otherwise the connections stay as they were
  // read.
  const isComplete = !hasStray && lonely.length === 0;
  const isWhole = isComplete && [...byCable.values()].every(({ isCertain }) => isCertain);
  const connections = isComplete ? turnUpstream(reading, byCable) : byCable;
  checkLoops(reading, connections, isWhole);
  return { connections, isWhole };
}

/**
 * Returns the number of fibres, which fill tubes of twelve. Null if the cell doesn't contain it, which is reported.
 */
function readRezizCount(reading: Reading, row: Row<'Cables'>, objectKey: string): number | null {
  const text = row.text('RezizCount');
  // Anything but one to five digits becomes 0 and fails the next check, as does a count of 0. A
  // count of 100 gives 8.33 tubes and is refused too, while 96 gives 8.
  const tubes = /^\d{1,5}$/.test(text) ? Number(text) / FIBERS_PER_TUBE : 0;
  if (Number.isInteger(tubes) && tubes >= 1 && tubes <= MOST_TUBES) return tubes * FIBERS_PER_TUBE;
  const code = text === '' ? 'VALUE_MISSING' : 'REZIZ_COUNT_UNREADABLE';
  reading.report({ severity: 'ERROR', code, row, column: 'RezizCount', objectKey });
  return null;
}
