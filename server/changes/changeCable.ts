/*
 * Changes the cable record itself: construction, names, drum, the groups a KVz uses and the names
 * of tubes. Most edits compare and raise the cable's version. The drum is written without a check,
 * and the KVz plan counts its own version, so choosing groups doesn't make other pending edits of
 * the cable stale.
 */
import type {
  CableConstructionInput,
  CableNamesInput,
  TubeNameInput,
} from '../../src/core/contracts/cables.ts';
import type { ConnectionRenameInput } from '../../src/core/contracts/muffe.ts';
import type { KvzPlanInput } from '../../src/core/contracts/networkPlanning.ts';
import type { Change } from '../Change.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { CableRecord, TubeRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { constructCable } from './createCable.ts';
import { logActivity } from './logActivity.ts';
import { writeFields } from './writeFields.ts';

/** Sets the construction of a cable of which only the line was known. */
export function configureCable(
  project: ProjectRecord,
  cable: CableRecord,
  change: Change,
  { version, rezizCount, fibersPerTube, ...fields }: CableConstructionInput,
): void {
  const next = nextVersion(cable.version, version);
  // A null rezizCount means that the construction is unknown. It can be set only once, because
  // splices may rely on the tubes afterwards.
  if (cable.rezizCount !== null) throw new Refusal(409, 'CABLE_STRUCTURE_IN_USE');
  cable.version = next;
  constructCable(project, change, cable, { rezizCount, fibersPerTube });
  writeFields(cable, change, fields);
  const changes = { rezizCount, fibersPerTube, ...fields };
  logActivity(project, change, 'CABLE_CONFIGURED', 'CableConnection', cable.id, changes);
}

export function renameCable(
  cable: CableRecord,
  change: Change,
  { version, cableDesignation, cableNote }: CableNamesInput,
): void {
  cable.version = nextVersion(cable.version, version);
  // An emptied designation is stored as null, so there is only one value for a cable without a
  // name.
  writeFields(cable, change, { cableDesignation: cableDesignation || null, cableNote });
}

export function renameLine(
  project: ProjectRecord,
  cable: CableRecord,
  change: Change,
  { version, lineIdentifier }: ConnectionRenameInput,
): void {
  const next = nextVersion(cable.version, version);
  // The cable itself is left out, so sending its present identifier again isn't refused as a
  // duplicate.
  const others = [...project.cables.values()].filter((other) => other !== cable);
  if (others.some((other) => other.lineIdentifier === lineIdentifier)) {
    throw new Refusal(409, 'CONNECTION_EXISTS');
  }
  cable.version = next;
  const changes = writeFields(cable, change, { lineIdentifier });
  logActivity(project, change, 'CONNECTION_UPDATED', 'CableConnection', cable.id, changes);
}

/** The last write wins, since the choice of a drum has no version. */
export function chooseDrum(
  project: ProjectRecord,
  cable: CableRecord,
  change: Change,
  cableDrumId: string | null,
): void {
  const changes = writeFields(cable, change, { cableDrumId });
  logActivity(project, change, 'CABLE_END_UPDATED', 'CableConnection', cable.id, changes);
}

/**
 * Sets which tubes the KVz at the cable's end uses. The KVz keeps the others for later. The choice has its own
 * version, which is undefined until the first choice.
 */
export function planKvzGroups(
  project: ProjectRecord,
  cable: CableRecord,
  change: Change,
  { version, cableVersion, activeGroups }: KvzPlanInput,
): void {
  // Only a check: the cable's version isn't raised, although updatedAt is.
  nextVersion(cable.version, cableVersion);
  // A first choice must come without a version. If someone else has chosen meanwhile, undefined no
  // longer matches and the write is refused.
  if (version !== cable.kvzPlan?.version) throw new Refusal(409, 'STALE_WRITE');
  const cabinet = cable.ends.find(({ point }) => point.kind === 'Kvz')?.point;
  if (cabinet === undefined) throw new Refusal(409, 'CONFIRMED_KVZ_CABLE_REQUIRED');
  // Groups are compared with the number of tubes: for a cable with 8 tubes, 8 passes and 9 is
  // refused.
  const isKnown = (group: number) => group <= cable.tubeIds.length;
  if (!activeGroups.every(isKnown)) throw new Refusal(400, 'VALIDATION_ERROR');
  // Repeated groups are stored once, so [2, 2, 5] becomes [2, 5]. The version starts at 0 and then
  // rises by one with each choice.
  cable.kvzPlan = {
    activeGroups: [...new Set(activeGroups)],
    version: version === undefined ? 0 : version + 1,
  };
  cable.updatedAt = change.at;
  const changes = { cableDesignation: cable.cableDesignation, bd: activeGroups.join(', ') };
  logActivity(project, change, 'KVZ_UPDATED', 'Kvz', cabinet.id, changes);
}

/** Increments the cable's version, since tubes have none. */
export function nameTube(
  project: ProjectRecord,
  cable: CableRecord,
  tube: TubeRecord,
  change: Change,
  { version, designation }: TubeNameInput,
): void {
  // Renaming two tubes of one cable from the same state therefore conflicts: the second request
  // must first read the new version.
  cable.version = nextVersion(cable.version, version);
  cable.updatedAt = change.at;
  tube.designation = designation || null;
  const changes = { number: tube.number, designation };
  logActivity(project, change, 'TUBE_UPDATED', 'CableConnection', cable.id, changes);
}
