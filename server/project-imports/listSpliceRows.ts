/*
 * Turns the lines read from the closures and from the POP into one flat table in which both have
 * the same fields. A closure's line is completed through `routes`, which follows its source tube
 * to the destination and to the line at the POP; a direct line already has its tube and position.
 * Both kinds share the helpers for source and position, so equal situations get equal values, and
 * a field that doesn't apply is null.
 */
import type { ImportKvz, SpliceMapCategory, SpliceMapRow } from '../../src/core/contracts/importModel.ts';
import type { Reading } from './Reading.ts';
import type { EvsLine } from './readEvsSpliceMap.ts';
import type { NetworkReading } from './readNetwork.ts';
import type { SpliceLine } from './readSpliceMap.ts';
import type { Tube } from './Tube.ts';
import type { TubeRoutes } from './TubeRoutes.ts';

type Fields = Omit<SpliceMapRow, 'rowIndex'>;

/** Lists the rows of the closures, then those of the cables that lead from the POP straight to a cabinet. */
export function listSpliceRows(
  reading: Reading,
  { schachts, kvzs }: NetworkReading,
  spliceLines: readonly SpliceLine[],
  evsLines: readonly EvsLine[],
  routes: TubeRoutes,
): SpliceMapRow[] {
  const addresses = new Map(schachts.map(({ key, address }) => [key, address]));
  const kvzsByKey = new Map(kvzs.map((kvz) => [kvz.key, kvz]));
  const rows = [
    ...spliceLines.map((line) => {
      // A closure whose shaft isn't among the records still gets its row, with an empty address.
      const nodeAddress = addresses.get(line.muffe.schachtKey) ?? '';
      return describeAtMuffe(reading, line, nodeAddress, routes);
    }),
    ...evsLines.flatMap((line) => {
      const kvz = kvzsByKey.get(line.tube.cable.endB.key);
      // Lines whose cable doesn't end at a known cabinet are left out here.
      return kvz ? [describeDirect(reading, line, kvz)] : [];
    }),
  ];
  // Numbers start at 1 and run through both groups, so they depend on the order in which the
  // groups are listed.
  return rows.map((row, index) => ({ rowIndex: index + 1, ...row }));
}

function describeAtMuffe(
  reading: Reading,
  line: SpliceLine,
  nodeAddress: string,
  routes: TubeRoutes,
): Fields {
  const { key, row, muffe, source, target } = line;
  // The label and address of the end come from following the source tube, while the target fields
  // come from the line itself. Without a source there is neither a destination nor a line at the
  // POP, and the address falls back to the note.
  const destination = source && routes.destinationOf(source);
  const evsLine = source && routes.evsLineOf(source);
  const referenceEvsNumber = line.kind === 'RESERVE' ? line.referenceEvsNumber : null;
  return {
    category: categoryAtMuffe(line, evsLine?.kind === 'SPLICE'),
    rawStatus: row.text('SpliceType'),
    nodeKind: 'MUFFE',
    schachtNumber: muffe.schachtNumber,
    muffeDesignation: muffe.designation,
    nodeAddress,
    ...describeSource(source),
    targetCableDesignation: target?.cable.cableDesignation ?? null,
    targetTubeNumber: target?.number ?? null,
    targetDuctSpec: target?.cable.microduct.rawSpec ?? null,
    targetLabel: destination?.label ?? null,
    endNodeLabel: destination?.label ?? '',
    endNodeAddressOrNote: destination?.kvz?.address ?? line.note,
    ...describePosition(evsLine ?? null, referenceEvsNumber),
    isReserve: line.kind === 'RESERVE',
    isTransit: line.kind === 'SPLICE' && line.isTransit,
    lineage: reading.lineage(row, key),
  };
}

function categoryAtMuffe(line: SpliceLine, isWired: boolean): SpliceMapCategory {
  if (line.kind === 'HOUSE_DROP') return 'HOUSE_DROP';
  if (line.kind === 'SPLICE') return line.isTransit ? 'MUFFE_TRANSIT' : 'MUFFE_SPLICE_TO_KVZ';
  // Only reserves get this far. One without a source but with a target tube towards a cabinet is a
  // reserve of that cabinet. It has to be checked before `isWired`, which is always false without
  // a source.
  if (line.source === null && line.target?.cable.endB.kind === 'KVZ') return 'KVZ_RESERVE_NOT_WIRED';
  return isWired ? 'MUFFE_RESERVE_WITH_EVS' : 'MUFFE_RESERVE_NOT_WIRED';
}

function describeDirect(reading: Reading, line: EvsLine, kvz: ImportKvz): Fields {
  const { key, row, pop, tube, isReserve } = line;
  // Used only if the line is a reserve. A reserve can be spliced at the POP all the same, and then
  // counts as one with EVS.
  const reserve = line.kind === 'SPLICE' ? 'KVZ_RESERVE_WITH_EVS' : 'KVZ_RESERVE_NOT_WIRED';
  return {
    category: isReserve ? reserve : 'POP_DIRECT_TO_KVZ',
    rawStatus: row.text('ReserveStatus') || 'ACTIVE',
    nodeKind: 'POP_DIRECT',
    schachtNumber: null,
    muffeDesignation: null,
    nodeAddress: pop.address,
    ...describeSource(tube),
    targetCableDesignation: null,
    targetTubeNumber: null,
    targetDuctSpec: null,
    targetLabel: kvz.number,
    endNodeLabel: kvz.number,
    endNodeAddressOrNote: kvz.address,
    ...describePosition(line, line.kind === 'RESERVE' ? line.referenceEvsNumber : null),
    isReserve,
    isTransit: false,
    lineage: reading.lineage(row, key),
  };
}

function describeSource(source: Tube | null) {
  return {
    sourceCableDesignation: source?.cable.cableDesignation ?? null,
    sourceTubeNumber: source?.number ?? null,
    sourceDuctSpec: source?.cable.microduct.rawSpec ?? null,
  };
}

/** Describes the position of the fibres at the POP. */
function describePosition(evsLine: EvsLine | null, referenceEvsNumber: number | null) {
  // Only a spliced line has a position. The reference number is passed on beside it and doesn't
  // replace the unit's own number.
  if (evsLine?.kind === 'SPLICE') {
    const { unit, cassetteNumber, positionCode } = evsLine.position;
    return {
      evsNumber: unit.number,
      panelNumber: unit.panelNumber ?? null,
      referenceEvsNumber,
      cassetteNumber,
      positionCode,
      evsPositionStatus: 'CONFIRMED' as const,
      spliceRequiredAtPop: true,
    };
  }
  // An open line needs a splice at the POP although its position isn't known yet.
  const isOpen = evsLine?.kind === 'OPEN';
  // Applies only if the line isn't open. A closure's reserve with reference number 4 is a
  // confirmed reserve if its source has no line at the POP, but unresolved if that line is open;
  // the 4 is kept in both cases.
  const reserveStatus = referenceEvsNumber === null ? 'NOT_APPLICABLE' : 'OWNER_CONFIRMED_RESERVE';
  return {
    evsNumber: null,
    panelNumber: null,
    referenceEvsNumber,
    cassetteNumber: null,
    positionCode: null,
    evsPositionStatus: isOpen
      ? ('EVS_POSITION_UNRESOLVED' as const)
      : (reserveStatus as typeof reserveStatus),
    spliceRequiredAtPop: isOpen,
  };
}
