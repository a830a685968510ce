import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { BundleLayout, BundleLayoutCable } from '../../core/contracts/routeTrace.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { naturalCompare } from '../../core/display/naturalCompare.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { listCablesAt } from './cableEnds.ts';
import { type Network, readNetwork, type TubeReserve, type TubeUse } from './indexNetwork.ts';

/**
 * Describes how the tubes of a cabinet's cables are used. Returns null if the package doesn't contain the cabinet.
 */
export function buildBundleLayout(
  offlinePackage: StoredPackage | null | undefined,
  kvzId: string,
  operations: readonly QueuedOperation[] = [],
): BundleLayout | null {
  const network = readNetwork(offlinePackage, operations);
  const kvz = network?.findObject(kvzId);
  if (!network || kvz?.kind !== 'Kvz') return null;
  const cables = listCablesAt(network.cables.values(), kvzId)
    .map((cable) => layOutCable(network, cable))
    .sort((a, b) => naturalCompare(a.cableLabel, b.cableLabel));
  const sum = (count: 'workingCount' | 'reserveCount' | 'totalCount') =>
    cables.reduce((total, cable) => total + cable[count], 0);
  return {
    kvzId,
    kvzNumber: cleanLabel(kvz.label, kvzId),
    kvzAddress: kvz.address ?? null,
    cables,
    totals: {
      cables: cables.length,
      workingCount: sum('workingCount'),
      reserveCount: sum('reserveCount'),
      totalCount: sum('totalCount'),
      needsProjectCheck: cables.some(({ needsProjectCheck }) => needsProjectCheck),
    },
  };
}

/**
 * Whether the device has too little of the project to tell how the cabinet's tubes are used. Their splices are
 * planned at the far end of each cable.
 */
export function lacksFarEnd(offlinePackage: StoredPackage | null | undefined, kvzId: string): boolean {
  if (offlinePackage?.preparation?.complete !== false) return false;
  const objectIds = new Set(offlinePackage.objects.map(({ id }) => id));
  return listCablesAt(offlinePackage.cables, kvzId).some((cable) => {
    const farEnd = farEndOf(cable);
    return farEnd !== null && !objectIds.has(farEnd);
  });
}

function farEndOf({ muffeAId, muffeBId, popId }: PackageCable): string | null {
  return muffeAId || muffeBId || popId || null;
}

function layOutCable(network: Network, cable: PackageCable): BundleLayoutCable {
  const { id, label, cableColor = null, rezizCount = null } = cable;
  const uses = network.tubes.get(id);
  const numbers = listTubeNumbers(cable, uses);
  const workingBds: BundleLayoutCable['workingBds'] = [];
  const reserveBds: BundleLayoutCable['reserveBds'] = [];
  const ambiguousBds: BundleLayoutCable['ambiguousBds'] = [];
  for (const number of numbers) {
    const { splices = [], reserves: [reserve] = [] } = uses?.get(number) ?? {};
    if (splices.length > 1 || (splices.length === 1 && reserve)) {
      ambiguousBds.push({ number, reason: 'CONFLICT_BRANCH' });
    } else if (splices.length === 1) workingBds.push({ number });
    else if (reserve) reserveBds.push(describeReserve(number, reserve));
    else ambiguousBds.push({ number, reason: 'UNPLANNED' });
  }

  const farEnd = farEndOf(cable);
  const reasons = [
    ambiguousBds.some(({ reason }) => reason === 'CONFLICT_BRANCH') && 'CONFLICT_BRANCH',
    numbers.length === 0 && 'NO_TUBES',
    farEnd && !network.findSnapshot(farEnd)?.fieldPlan && 'PLAN_MISSING',
    ambiguousBds.some(({ reason }) => reason === 'UNPLANNED') && 'UNPLANNED_BD',
  ].filter((reason) => typeof reason === 'string');
  return {
    cableId: id,
    cableLabel: label || id,
    cableColor,
    rezizCount,
    workingBds,
    reserveBds,
    ambiguousBds,
    workingCount: workingBds.length,
    reserveCount: reserveBds.length,
    totalCount: numbers.length,
    needsProjectCheck: reasons.length > 0,
    reasons,
  };
}

/** Returns the cable's tubes, or if it lists none, those that the plans mention. */
function listTubeNumbers({ tubes }: PackageCable, uses: ReadonlyMap<number, TubeUse> | undefined): number[] {
  const numbers = tubes?.length ? tubes.map(({ number }) => number) : [...(uses?.keys() ?? [])];
  return numbers.filter(Number.isInteger).sort((a, b) => a - b);
}

function describeReserve(
  number: number,
  { details: { reserveStatus, referenceEvsNumber = null, note = null } }: TubeReserve,
): BundleLayoutCable['reserveBds'][number] {
  return { number, reserveStatus: reserveStatus || 'STANDARD_RESERVE', referenceEvsNumber, note };
}
