import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { StoredPackage } from '../offlineTypes.ts';

/** Whether an answer for some objects says anything that the stored package doesn't: to write a large one takes time. */
export function hasNews(
  stored: StoredPackage,
  incoming: OfflinePackage,
  askedIds: readonly string[],
): boolean {
  const { objects, snapshots, cables, comments, cableDrums, project } = incoming;
  const answeredIds = new Set(objects.map(({ id }) => id));
  return (
    stored.objects.some(({ id }) => askedIds.includes(id) && !answeredIds.has(id)) ||
    contentOf([project, cableDrums]) !== contentOf([stored.project, stored.cableDrums]) ||
    hasOthers(stored.objects, objects) ||
    hasOthers(stored.snapshots, snapshots) ||
    hasOthers(stored.cables, cables) ||
    hasOthers(stored.comments, comments)
  );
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
