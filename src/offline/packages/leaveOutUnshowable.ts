import { type WorkObject, WorkObjectKind } from '../../core/contracts/work.ts';
import type { StoredPackage } from '../offlineTypes.ts';

const isShowable = ({ kind }: WorkObject) => WorkObjectKind.safeParse(kind).success;

/** Removes objects of kinds that only newer builds know: a single one would keep every list from rendering. */
export function leaveOutUnshowable(stored: StoredPackage): StoredPackage {
  const { snapshots, objectCount, preparation } = stored;
  const objects = stored.objects.filter(isShowable);
  const leftOut = stored.objects.length - objects.length;
  if (leftOut === 0) return stored;
  const shownIds = new Set(objects.map(({ id }) => id));
  return {
    ...stored,
    objects,
    snapshots: snapshots.filter(({ id }) => shownIds.has(id)),
    objectCount: objectCount - leftOut,
    ...(preparation && {
      preparation: { ...preparation, loadedObjects: objects.length, complete: false },
    }),
  };
}
