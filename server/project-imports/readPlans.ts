/*
 * Turns the rows of the two splice sheets into the plans of the closures and the POP. Both sheets
 * are first read into lines, which TubeRoutes joins so that a tube can be followed in either
 * direction across closures. The lines are then grouped by place, and each describe function picks
 * the kind of line it handles and returns an empty list for the others, so that flatMap drops
 * them. The shared reading supplies the lineage of each entry.
 */
import type {
  ImportCable,
  ImportModel,
  ImportMuffeAssignment,
  ImportMuffePlan,
  ImportPopAssignment,
  ImportPopPlan,
  ImportReserve,
  UnresolvedPopAssignment,
} from '../../src/core/contracts/importModel.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { joinKind } from '../../src/core/display/joinKind.ts';
import { addKvzGroups } from './addKvzGroups.ts';
import { labelPlaces } from './labelPlaces.ts';
import { listSpliceRows } from './listSpliceRows.ts';
import { joinNotes, noteOfHouse } from './noteOf.ts';
import type { Reading } from './Reading.ts';
import { type EvsLine, readEvsSpliceMap } from './readEvsSpliceMap.ts';
import type { NetworkReading } from './readNetwork.ts';
import type { PopReading } from './readPop.ts';
import { readSpliceMap, type SpliceLine } from './readSpliceMap.ts';
import { keyOf } from './recordKeys.ts';
import { TubeRoutes } from './TubeRoutes.ts';

/**
 * The cables in this result are those of the network after addKvzGroups, so they, not
 * network.cables, carry the groups of the cabinets.
 */
type PlanReading = Pick<ImportModel, 'cables' | 'muffePlans' | 'popPlans' | 'spliceMapRows'>;

/**
 * Reads the splice plans of the closures and the POP. Adds to the cables what these plans mean for the cabinets.
 */
export function readPlans(reading: Reading, pop: PopReading, network: NetworkReading): PlanReading {
  // Both sheets must be read before the routes are made, because a route crosses from the rows of
  // the closures to those of the POP.
  const spliceLines = readSpliceMap(reading, network);
  const evsLines = readEvsSpliceMap(reading, pop, network);
  const routes = new TubeRoutes(network.kvzs, spliceLines, evsLines);
  const labelOf = labelPlaces({ pops: [...pop.pops], ...network });
  const linesByMuffe = groupBy(spliceLines, ({ muffe }) => muffe.key);
  const linesByPop = groupBy(evsLines, (line) => line.pop.key);
  // One map by start serves closures and POPs alike, because the keys name the kind of place as
  // well, as in "pop:P-1".
  const cablesByStart = groupBy(network.cables, ({ endA }) => endA.key);
  const cablesByEnd = groupBy(network.cables, ({ endB }) => endB.key);
  const kvzNames = new Map(network.kvzs.map(({ key, number }) => [key, joinKind('KVz', number)]));

  return {
    cables: addKvzGroups(network.cables, spliceLines, routes),
    muffePlans: network.muffes.map(({ key, schachtNumber, designation, role }): ImportMuffePlan => {
      // A closure without any readable row still gets a plan, with its cables but with empty
      // assignments and reserves.
      const lines = linesByMuffe.get(key) ?? [];
      return {
        muffeKey: key,
        schachtNumber,
        muffeDesignation: designation,
        role,
        targetPlanStatus: 'DRAFT',
        cables: [
          ...(cablesByEnd.get(key) ?? []).map((cable) => ({
            cableKey: cable.key,
            role: 'INCOMING' as const,
          })),
          ...(cablesByStart.get(key) ?? []).map((cable) => ({
            cableKey: cable.key,
            role: 'OUTGOING' as const,
          })),
        ],
        assignments: lines.flatMap((line) => describeSplice(reading, line, routes, labelOf)),
        reserves: lines.flatMap((line) => describeReserves(reading, line, routes, kvzNames)),
      };
    }),
    popPlans: pop.pops.map(({ key }): ImportPopPlan => {
      // The cables of a POP are those that start there, and they get the role INCOMING. At a
      // closure, the same end of a cable makes it OUTGOING. Each line lands in at most one of the
      // three lists below, because each of the functions accepts a different kind.
      const lines = linesByPop.get(key) ?? [];
      return {
        popKey: key,
        targetPlanStatus: 'DRAFT',
        cables: (cablesByStart.get(key) ?? []).map((cable) => ({ cableKey: cable.key, role: 'INCOMING' })),
        assignments: lines.flatMap((line) => describePopSplice(reading, line, routes)),
        unresolvedAssignments: lines.flatMap((line) => describeOpenSplice(reading, line, routes)),
        reserves: lines.flatMap((line) => describePopReserve(reading, line)),
      };
    }),
    spliceMapRows: listSpliceRows(reading, network, spliceLines, evsLines, routes),
  };
}

/**
 * Describes a splice or a house drop as a single assignment. Reserves yield nothing here, because
 * describeReserves handles the same lines.
 */
function describeSplice(
  reading: Reading,
  line: SpliceLine,
  routes: TubeRoutes,
  labelOf: ReturnType<typeof labelPlaces>,
): ImportMuffeAssignment[] {
  if (line.kind === 'RESERVE') return [];
  const { key, row, muffe, source } = line;
  // These fields are common to both kinds. The text of HouseDrop is kept for a splice into a cable
  // too, and an empty cell becomes null.
  const splice = {
    key,
    sourceCableKey: source.cable.key,
    sourceTube: source.number,
    houseDropDescription: row.text('HouseDrop') || null,
    schachtNumber: muffe.schachtNumber,
    muffeDesignation: muffe.designation,
    note: line.note,
    lineage: reading.lineage(row, key),
  };
  if (line.kind === 'HOUSE_DROP') {
    const target = { targetKind: 'HOUSE_DROP', targetCableKey: null, targetTube: null } as const;
    return [{ ...splice, ...target, targetLabel: null, isTransit: false }];
  }
  // The label names the far end of the next cable, whereas targetKvzKey follows the route to its
  // end. At S-101, a tube that passes into HK 2 is labelled with S-102, even if a later closure
  // leads it to a cabinet.
  const { target, isTransit } = line;
  return [
    {
      ...splice,
      targetKind: 'TUBE',
      targetCableKey: target.cable.key,
      targetTube: target.number,
      targetLabel: labelOf(target.cable.endB),
      targetKvzKey: routes.destinationOf(target)?.kvz?.key ?? null,
      isTransit,
    },
  ];
}

/**
 * Describes a reserve row, which may name a tube on either side of the closure or on both. Each
 * named tube becomes an entry of its own.
 */
function describeReserves(
  reading: Reading,
  line: SpliceLine,
  routes: TubeRoutes,
  kvzNames: ReadonlyMap<string, string>,
): ImportReserve[] {
  if (line.kind !== 'RESERVE') return [];
  const { row, source, target, referenceEvsNumber } = line;
  const kvzKey = keyOf('KVz', row.text('TargetKvzId'));
  // The source must stay first, because the first tube keeps the key of the row.
  const tubes = [source, target].filter((tube) => tube !== null);
  return tubes.map((tube, index) => {
    // Only the source tube comes from the direction of the POP, so only it can be wired there. The
    // target tube starts at this closure and counts as unwired.
    const isWired = tube === source && routes.evsLineOf(tube)?.kind === 'SPLICE';
    // Wiring outweighs a reference. A row that names EVS 1 gives a confirmed reserve if its tube
    // is unwired, but a standard reserve if the tube is spliced at the POP.
    const isOwnerConfirmed = referenceEvsNumber !== null && !isWired;
    // Keeps the keys of one row distinct: with two tubes, row 8 yields "splice:8" and
    // "splice:8:2".
    const key = index === 0 ? line.key : `${line.key}:${index + 1}`;
    return {
      key,
      cableKey: tube.cable.key,
      tube: tube.number,
      isEvsWiredAtPop: isWired,
      reserveStatus: isOwnerConfirmed ? 'OWNER_CONFIRMED_RESERVE' : 'STANDARD_RESERVE',
      referenceEvsNumber,
      spliceRequiredAtPop: isWired,
      reason: isOwnerConfirmed ? 'OWNER_CONFIRMED_RESERVE' : reasonAtMuffe(tube.cable, isWired),
      note: joinNotes([
        // If the tube's own cable ends at this cabinet, the note needn't name it.
        tube.cable.endB.key === kvzKey ? null : kvzNames.get(kvzKey),
        noteOfHouse(row.text('HouseDrop'), line.note),
      ]),
      lineage: reading.lineage(row, key),
    };
  });
}

/**
 * The order of the checks loses nothing: a wired tube is the source, whose cable ends at the
 * closure, so a cable that ends at a cabinet is never wired here.
 */
function reasonAtMuffe({ endB }: ImportCable, isWired: boolean) {
  if (endB.kind === 'KVZ') return 'KVZ_CABLE_RESERVE_UNWIRED';
  return isWired ? 'MUFFE_TRUNK_RESERVE_EVS' : 'MUFFE_TRUNK_RESERVE_UNWIRED';
}

/**
 * Describes a tube that has a complete position in an EVS. Lines of the other two kinds go to
 * describeOpenSplice and describePopReserve.
 */
function describePopSplice(reading: Reading, line: EvsLine, routes: TubeRoutes): ImportPopAssignment[] {
  if (line.kind !== 'SPLICE') return [];
  const { key, row, tube, position } = line;
  // The route may have no known destination, in which case the label is null. The splice counts as
  // reserve if its own row says so or if the route ends in one, as for tube 5 of HK 1 in the test,
  // which ends among the reserves of S-103.
  const destination = routes.destinationOf(tube);
  return [
    {
      key,
      sourceCableKey: tube.cable.key,
      sourceTube: tube.number,
      evsKey: position.unit.key,
      evsNumber: position.unit.number,
      panelNumber: position.unit.panelNumber ?? null,
      cassetteNumber: position.cassetteNumber,
      positionCode: position.positionCode,
      isReserveDownstream: line.isReserve || destination?.isReserve === true,
      downstreamLabel: destination?.label ?? null,
      note: line.note,
      lineage: reading.lineage(row, key),
    },
  ];
}

/**
 * Describes a tube that should be spliced at the POP but lacks a usable position. It must be
 * resolved before the import is applied, so the entry keeps what is known: the EVS may be null,
 * and the original text is the id or, if that is empty, the number.
 */
function describeOpenSplice(reading: Reading, line: EvsLine, routes: TubeRoutes): UnresolvedPopAssignment[] {
  if (line.kind !== 'OPEN') return [];
  const { key, row, pop, tube, position } = line;
  return [
    {
      key,
      ownerKind: 'POP',
      ownerKey: pop.key,
      sourceCableKey: tube.cable.key,
      sourceCableDesignation: tube.cable.cableDesignation,
      sourceTube: tube.number,
      targetEvsKey: position.unit?.key ?? null,
      targetEvsNumber: position.unit?.number ?? null,
      panelNumber: position.unit?.panelNumber ?? null,
      originalEvsText: row.text('EvsId') || row.text('EvsNumber'),
      cassetteNumber: position.cassetteNumber,
      positionCode: position.positionCode,
      status: 'EVS_POSITION_UNRESOLVED',
      requiresResolutionBeforeApply: true,
      isReserveDownstream: line.isReserve || routes.destinationOf(tube)?.isReserve === true,
      reason: 'EVS_POSITION_UNRESOLVED',
      clarificationNeeded: 'EVS_POSITION',
      lineage: reading.lineage(row, key),
    },
  ];
}

/**
 * Describes a tube that the POP leaves unwired. No wiring check is needed as in describeReserves,
 * because a reserve with a position arrives as a splice with isReserve set.
 */
function describePopReserve(reading: Reading, line: EvsLine): ImportReserve[] {
  if (line.kind !== 'RESERVE') return [];
  const { key, row, tube, referenceEvsNumber } = line;
  // The number is a mere reference to an EVS. Without it, the reason depends on where the cable
  // ends.
  const isOwnerConfirmed = referenceEvsNumber !== null;
  return [
    {
      key,
      cableKey: tube.cable.key,
      tube: tube.number,
      isEvsWiredAtPop: false,
      reserveStatus: isOwnerConfirmed ? 'OWNER_CONFIRMED_RESERVE' : 'STANDARD_RESERVE',
      referenceEvsNumber,
      spliceRequiredAtPop: false,
      reason: isOwnerConfirmed ? 'OWNER_CONFIRMED_RESERVE' : reasonAtPop(tube.cable),
      note: line.note,
      lineage: reading.lineage(row, key),
    },
  ];
}

/**
 * A cable from the POP that ends at a cabinet has no closure between them, so it is told apart
 * from a trunk cable.
 */
function reasonAtPop({ endB }: ImportCable) {
  return endB.kind === 'KVZ' ? 'POP_DIRECT_CABLE_RESERVE_UNWIRED' : 'POP_TRUNK_RESERVE_UNWIRED';
}
