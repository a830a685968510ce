import type { OfflinePackage, PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { StoredPackage } from '../offlineTypes.ts';
import { cableObjectIds } from './cableObjectIds.ts';

/** Whether an answer for some objects says anything that the stored package doesn't: to write a large one takes time. */
export function hasNews(stored: StoredPackage, incoming: OfflinePackage): boolean {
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

/** What every answer says of the project as a whole, but for its latest activity: that is no reason to write anew. */
function projectOf({ project, progress, cableDrums }: OfflinePackage) {
  return [project, progress, cableDrums];
}

/** The asked objects that are new or gone, and those that a cable joined which their answer doesn't name any more. */
export function findComeAndGone(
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

/** Without the times that each download brings. */
function contentOf(entry: unknown): string | undefined {
  return JSON.stringify(entry, (name, value) =>
    name === 'issuedAt' || name === 'expiresAt' ? undefined : value,
  );
}

interface Identified {
  readonly id: string;
}
