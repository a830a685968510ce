/*
 * Reads the sheet SpliceMap into lines that say which tube leads where in a closure. For each row,
 * readLine claims the tubes and decides the kind of line, and checkTarget then compares the named
 * cabinet with the network. One SheetTubes serves the whole sheet, so it can notice a tube used
 * twice and, after the last row, tubes without a row. Rows that can't be carried out are reported
 * and left out.
 */
import type { ImportCable, ImportMuffe } from '../../src/core/contracts/importModel.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { joinMuffe } from '../../src/core/display/joinMuffe.ts';
import type { Reading, Row } from './Reading.ts';
import { needsReview, readChoice, readCount, readNote, readText } from './readCells.ts';
import type { NetworkReading } from './readNetwork.ts';
import { keyOf } from './recordKeys.ts';
import { SheetTubes } from './SheetTubes.ts';
import type { Tube } from './Tube.ts';

/** What a row of the sheet SpliceMap does with the tubes that it names. */
export type SpliceLine = {
  /**
   * Made from the row number, as in "splice:2", so it is unique within the sheet.
   */
  readonly key: string;
  readonly row: Row<'SpliceMap'>;
  readonly muffe: ImportMuffe;
  readonly note: string | null;
} & (
  | { readonly kind: 'SPLICE'; readonly source: Tube; readonly target: Tube; readonly isTransit: boolean }
  | { readonly kind: 'HOUSE_DROP'; readonly source: Tube; readonly target: null }
  | {
      readonly kind: 'RESERVE';
      /**
       * Either side of a reserve may be null, depending on which cable the row names.
       */
      readonly source: Tube | null;
      readonly target: Tube | null;
      readonly referenceEvsNumber: number | null;
    }
);

const spliceTypes = ['SPLICE', 'TRANSIT', 'RESERVE', 'HOUSE_DROP'] as const;

/** Returns the rows that can be carried out. Reports mistakes in the others, and tubes without a row. */
export function readSpliceMap(reading: Reading, network: NetworkReading): SpliceLine[] {
  const muffes = new Map(network.muffes.map((muffe) => [muffe.key, muffe]));
  const sheetTubes = new SheetTubes<'SpliceMap'>(reading, network);
  const leadsTo = findWays(network);
  const lines = reading.rows('SpliceMap').flatMap((row) => {
    // Without a known closure, the row is still read, so that its other mistakes are reported in
    // the same run.
    const muffe = muffes.get(reading.refer(row, 'MuffeId', 'Muffe') ?? '');
    // A row marked for review gets an error but isn't skipped. Otherwise its tubes would also be
    // reported as having no row.
    if (needsReview(row)) {
      const finding = { severity: 'ERROR', code: 'SOURCE_SPLICE_REVIEW_REQUIRED' } as const;
      const details = { use: row.text('SpliceType').toUpperCase() };
      reading.report({ ...finding, row, column: 'ReviewStatus', objectKey: muffe?.key, details });
    }
    const line = readLine(reading, row, muffe, sheetTubes);
    if (line) checkTarget(reading, line, leadsTo);
    return line ?? [];
  });
  // Has to wait until all rows have claimed their tubes. A cable between two closures is checked
  // at both, because its tubes need a row at each end.
  for (const cable of network.cables) {
    for (const { key } of [cable.endA, cable.endB]) {
      const muffe = muffes.get(key);
      if (muffe) sheetTubes.reportMissing(placeOf(muffe), cable, 'MUFFE');
    }
  }
  return lines;
}

function readLine(
  reading: Reading,
  row: Row<'SpliceMap'>,
  muffe: ImportMuffe | undefined,
  sheetTubes: SheetTubes<'SpliceMap'>,
): SpliceLine | null {
  const key = `splice:${row.number}`;
  const place = muffe && placeOf(muffe);
  const type = readChoice(
    reading,
    { row, column: 'SpliceType', objectKey: muffe?.key ?? key },
    spliceTypes,
    'UNKNOWN_SPLICE_STATUS',
  );
  const isPair = type === 'SPLICE' || type === 'TRANSIT';
  const hasIncoming = isPair || type === 'HOUSE_DROP' || reading.isFilled(row, 'IncomingCableId');
  // A reserve may name just one cable. If it names none, the outgoing one is requested, so that
  // the empty cell doesn't pass unnoticed.
  const hasOutgoing = isPair || reading.isFilled(row, 'OutgoingCableId') || !hasIncoming;
  // False means that the row needs no tube on this side, and null that reading it failed. Both
  // sides are read before the function gives up, so that one mistake doesn't hide another.
  const incoming =
    hasIncoming && sheetTubes.take(place, { row, cable: 'IncomingCableId', tube: 'IncomingHkBd' });
  const outgoing =
    hasOutgoing && sheetTubes.take(place, { row, cable: 'OutgoingCableId', tube: 'OutgoingBd' });
  if (muffe === undefined || type === null || incoming === null || outgoing === null) return null;

  const line = { key, row, muffe, note: readNote(reading, row, muffe.key) };
  const tubes = [incoming, outgoing].filter((tube) => tube !== false);
  // The cables determine which tube leads onward, regardless of the order in which the author entered them.
  const [source = null, ...otherSources] = tubes.filter(({ cable }) => cable.endB.key === muffe.key);
  // The cable must touch this closure, so one that doesn't end here leads away from it.
  const [target = null, ...otherTargets] = tubes.filter(({ cable }) => cable.endB.key !== muffe.key);
  // Two tubes on the same side can't be joined to lead onward. This is the case if both cables end
  // at the closure or both start there.
  const hasTwins = otherSources.length + otherTargets.length > 0;
  if (type === 'RESERVE' && !hasTwins) {
    const referenceEvsNumber = readCount(reading, { row, column: 'ReferenceEvs', objectKey: muffe.key }, 1);
    return { ...line, kind: 'RESERVE', source, target, referenceEvsNumber };
  }
  // Also catches a house drop whose only cable leads away from the closure, since nothing would
  // then feed the house.
  if (source === null || hasTwins) {
    const finding = { severity: 'ERROR', code: 'SPLICE_LEADS_NOWHERE', objectKey: muffe.key } as const;
    const cause = `${muffe.key} ${row.text('IncomingCableId')} ${row.text('OutgoingCableId')}`;
    reading.report({ ...finding, row, column: 'IncomingCableId', cause });
    return null;
  }
  // A house drop that names an outgoing cable becomes an ordinary splice here. Past this line, the
  // type can only be HOUSE_DROP, because the other pairs have a target.
  if (target) return { ...line, kind: 'SPLICE', source, target, isTransit: type === 'TRANSIT' };
  // Called for its report of an empty or too long description. The text itself is read again from
  // the row when the plan is made.
  readText(reading, { row, column: 'HouseDrop', objectKey: muffe.key }, { longest: 300 });
  const values = { muffe: joinMuffe(muffe.schachtNumber, muffe.designation) };
  // The closure is the cause, so the house drops of one closure can share a warning, as rows 14–15
  // do in the test.
  const warning = { severity: 'WARNING', code: 'HOUSE_DROP_NO_OUTGOING_CABLE', cause: muffe.key } as const;
  reading.report({ ...warning, row, column: 'OutgoingCableId', objectKey: muffe.key, values });
  return { ...line, kind: 'HOUSE_DROP', source, target };
}

function placeOf({ key, schachtNumber, designation }: ImportMuffe) {
  return { key, label: joinMuffe(schachtNumber, designation) };
}

/** Reports a target cabinet that doesn't exist, or that the tube can't reach. */
function checkTarget(
  reading: Reading,
  { row, muffe, target }: SpliceLine,
  leadsTo: ReturnType<typeof findWays>,
): void {
  if (row.text('TargetKvzId') === '') return;
  const kvzKey = reading.refer(row, 'TargetKvzId', 'KVz', muffe.key);
  // An unknown cabinet has no key to compare, and without a target tube there is no cable to
  // follow.
  if (kvzKey === null || target === null || leadsTo(target.cable, kvzKey)) return;
  // If the cable ends at a cabinet, the message can name the expected one. Its id is what remains
  // of the key after the prefix.
  const { endB } = target.cable;
  reading.report({
    severity: 'ERROR',
    code: 'SPLICE_KVZ_MISMATCH',
    row,
    column: 'TargetKvzId',
    objectKey: muffe.key,
    values: {
      cable: target.cable.cableDesignation,
      ...(endB.kind === 'KVZ' && { expected: endB.key.slice(keyOf('KVz', '').length) }),
    },
    cause: `${target.cable.key} ${kvzKey}`,
  });
}

/**
 * Returns whether a cable leads to a cabinet, directly or through other cables. Assumes so while any end is
 * unknown.
 */
function findWays({ cables, withoutEnds }: NetworkReading) {
  const cablesByEnd = groupBy(cables, ({ endB }) => endB.key);
  const waysByKvz = new Map<string, ReadonlySet<ImportCable>>();
  const findWay = (kvzKey: string) => {
    // Starts with the cables that end at the cabinet and adds those that end where these start.
    // For KVz 203 this gives VK 203, then VK 201, then HK 1. The set ignores cables it already
    // holds, so the loop ends even if the cables form a ring.
    const way = new Set(cablesByEnd.get(kvzKey));
    // The set grows during the loop.
    for (const { endA } of way) for (const cable of cablesByEnd.get(endA.key) ?? []) way.add(cable);
    return way;
  };
  return (cable: ImportCable, kvzKey: string): boolean => {
    if (cable.endB.key === kvzKey || withoutEnds.size > 0) return true;
    // The way to a cabinet is computed once and then kept for further rows that name it.
    const way = waysByKvz.get(kvzKey) ?? findWay(kvzKey);
    waysByKvz.set(kvzKey, way);
    return way.has(cable);
  };
}
