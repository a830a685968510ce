import type { OfflinePackage, PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { StoredPackage } from '../offlineTypes.ts';
import { cableObjectIds } from './cableObjectIds.ts';

/** Whether an answer for some objects says anything that the stored package doesn't: to write a large one takes time. */
export function hasNews(stored: StoredPackage, incoming: OfflinePackage): boolean {
  const { objects, snapshots, cables, comments, cableDrums, project } = incoming;
  return (
    contentOf([project, cableDrums]) !== contentOf([stored.project, stored.cableDrums]) ||
    hasOthers(stored.objects, objects) ||
    hasOthers(stored.snapshots, snapshots) ||
    hasOthers(stored.cables, cables) ||
    hasOthers(stored.comments, comments)
  );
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
