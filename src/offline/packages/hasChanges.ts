import type { OfflinePackage, PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { StoredPackage } from '../offlineTypes.ts';
import { cableObjectIds } from './cableObjectIds.ts';

/** Whether an answer for some objects contains anything new. If not, the slow write of a package is skipped. */
export function hasChanges(stored: StoredPackage, incoming: OfflinePackage): boolean {
  const { objects, snapshots, cables, comments } = incoming;
  const [answeredIds, commentIds] = [idsOf(objects), idsOf(comments)];
  return (
    contentOf(projectOf(incoming)) !== contentOf(projectOf(stored)) ||
    hasOthers(stored.objects, objects) ||
    hasOthers(stored.snapshots, snapshots) ||
    hasOthers(stored.cables, cables) ||
    hasOthers(stored.comments, comments) ||
    stored.comments.some(({ id, objectId }) => answeredIds.has(objectId ?? '') && !commentIds.has(id))
  );
}

/** The project-wide part of an answer, without `activity`: a change there alone isn't worth a write. */
function projectOf({ project, progress, cableDrums }: OfflinePackage) {
  return [project, progress, cableDrums];
}

/** Ids of requested objects that are new or deleted, and of all objects at cables that the answer now lacks. */
export function findAddedOrRemoved(
  stored: StoredPackage,
  incoming: OfflinePackage,
  askedIds: readonly string[],
): string[] {
  const [knownIds, answeredIds] = [idsOf(stored.objects), idsOf(incoming.objects)];
  const namedCableIds = idsOf(incoming.cables);
  const isLost = (cable: PackageCable) =>
    !namedCableIds.has(cable.id) && cableObjectIds(cable).some((id) => askedIds.includes(id));
  return [
    ...askedIds.filter((id) => knownIds.has(id) !== answeredIds.has(id)),
    ...stored.cables.filter(isLost).flatMap(cableObjectIds),
  ];
}

function idsOf(entries: readonly Identified[]): ReadonlySet<string> {
  return new Set(entries.map(({ id }) => id));
}

function hasOthers(known: readonly Identified[], incoming: readonly Identified[]): boolean {
  const knownById = new Map(known.map((entry) => [entry.id, entry]));
  return incoming.some((entry) => contentOf(knownById.get(entry.id)) !== contentOf(entry));
}

/** Ignores issue and expiry times, which change with every download. */
function contentOf(entry: unknown): string | undefined {
  return JSON.stringify(entry, (name, value) =>
    name === 'issuedAt' || name === 'expiresAt' ? undefined : value,
  );
}

interface Identified {
  readonly id: string;
}
