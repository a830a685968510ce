import type { ObjectSnapshot, OfflinePackage, PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { WorkComment } from '../../core/contracts/work.ts';
import type { StoredPackage } from '../offlineTypes.ts';
import { measureJson } from '../vault/writeJson.ts';
import { cableObjectIds } from './cableObjectIds.ts';

export interface PackageAnswer {
  readonly offlinePackage: OfflinePackage;
  /** The requested objects. Those missing in the answer no longer exist. */
  readonly askedIds?: readonly string[];
}

/** Merges two lists by `id`. An entry of the second list replaces its counterpart in place. */
export function mergeById<Entry extends { readonly id: string }>(
  first: readonly Entry[],
  second: readonly Entry[],
): Entry[] {
  return [...new Map([...first, ...second].map((entry) => [entry.id, entry])).values()];
}

/**
 * Merges answers for some objects into the stored package. Of two states of an object or cable, the one issued
 * later wins.
 */
export function mergePackages(
  base: StoredPackage | undefined,
  answers: readonly [PackageAnswer, ...PackageAnswer[]],
  totalObjects: number,
): StoredPackage {
  const [first, ...further] = answers;
  return complete(further.reduce(layIn, layIn(base, first)), totalObjects);
}

function layIn(base: StoredPackage | undefined, { offlinePackage: incoming, askedIds = [] }: PackageAnswer) {
  const known = stampSnapshots(base);
  const newerIds = new Set(
    known.filter(({ issuedAt }) => isLater(issuedAt, incoming.issuedAt)).map(({ id }) => id),
  );
  const detailedIds = new Set(incoming.snapshots.map(({ id }) => id));
  const answeredIds = new Set([...detailedIds, ...incoming.objects.map(({ id }) => id)]);
  const goneIds = new Set(askedIds.filter((id) => !answeredIds.has(id) && !newerIds.has(id)));
  const isKept = ({ id }: { readonly id: string }) => !goneIds.has(id);
  const isAccepted = ({ id }: { readonly id: string }) => detailedIds.has(id) && !newerIds.has(id);
  // An answer contains all comments of its objects, so missing ones have been deleted.
  const isOutdated = ({ objectId }: WorkComment) =>
    goneIds.has(objectId ?? '') || isAccepted({ id: objectId ?? '' });

  const progressAt = base?.serverProgressAt ?? base?.issuedAt;
  const keepsProgress = base !== undefined && isLater(progressAt, incoming.issuedAt);
  const merged: StoredPackage = {
    ...incoming,
    objects: mergeById((base?.objects ?? []).filter(isKept), incoming.objects.filter(isAccepted)),
    snapshots: mergeById(known.filter(isKept), stampSnapshots(incoming).filter(isAccepted)),
    cables: mergeCables(base, incoming),
    comments: mergeById(
      (base?.comments ?? []).filter((comment) => !isOutdated(comment)),
      incoming.comments.filter(({ objectId }) => !newerIds.has(objectId ?? '')),
    ),
    progress: keepsProgress ? base.progress : incoming.progress,
    serverProgressAt: (keepsProgress && progressAt) || incoming.issuedAt,
  };
  return merged;
}

/** Replaces the stored package with a full download, but keeps stored objects that were issued later. */
export function replacePackage(base: StoredPackage | undefined, incoming: StoredPackage): StoredPackage {
  const merged = keepNewer(base, incoming);
  return merged === incoming ? incoming : complete(merged, merged.objects.length);
}

/** The full download, with those objects and cables that the stored package has in a newer state. */
export function keepNewer<Whole extends OfflinePackage>(
  base: StoredPackage | undefined,
  incoming: Whole,
): Whole {
  const newerSnapshots = stampSnapshots(base).filter(({ issuedAt }) => isLater(issuedAt, incoming.issuedAt));
  if (!base || newerSnapshots.length === 0) return incoming;
  const newerIds = new Set(newerSnapshots.map(({ id }) => id));
  const newerCables = base.cables.filter(({ issuedAt }) => isLater(issuedAt, incoming.issuedAt));
  const objects = mergeById(
    incoming.objects,
    base.objects.filter(({ id }) => newerIds.has(id)),
  );
  const snapshots = mergeById(stampSnapshots(incoming), newerSnapshots);
  const cables = mergeById(stampCables(incoming), newerCables);
  const isOfNewer = ({ objectId }: WorkComment) => newerIds.has(objectId ?? '');
  const comments = [
    ...incoming.comments.filter((comment) => !isOfNewer(comment)),
    ...base.comments.filter(isOfNewer),
  ];
  return { ...incoming, objects, snapshots, cables, comments };
}

/**
 * Removes cables that no longer exist. If all objects of a cable have been requested, an existing cable was in one
 * of the answers and got its issue time; a deleted cable is still older than the first answer.
 */
export function dropLostCables(
  stored: StoredPackage,
  askedIds: ReadonlySet<string>,
  passStartedAt: string,
): StoredPackage {
  const isLost = (cable: PackageCable) => {
    const objectIds = cableObjectIds(cable);
    const wasAsked = objectIds.length > 0 && objectIds.every((id) => askedIds.has(id));
    return wasAsked && isLater(passStartedAt, cable.issuedAt ?? stored.issuedAt);
  };
  const cables = stored.cables.filter((cable) => !isLost(cable));
  return cables.length === stored.cables.length ? stored : measure({ ...stored, cables });
}

function mergeCables(base: StoredPackage | undefined, incoming: OfflinePackage): PackageCable[] {
  const known = stampCables(base);
  const newerIds = new Set(
    known.filter(({ issuedAt }) => isLater(issuedAt, incoming.issuedAt)).map(({ id }) => id),
  );
  return mergeById(
    known,
    stampCables(incoming).filter(({ id }) => !newerIds.has(id)),
  );
}

function stampSnapshots(source: OfflinePackage | undefined): ObjectSnapshot[] {
  return (source?.snapshots ?? []).map((snapshot) =>
    snapshot.issuedAt && snapshot.expiresAt
      ? snapshot
      : {
          ...snapshot,
          issuedAt: snapshot.issuedAt ?? source?.issuedAt,
          expiresAt: snapshot.expiresAt ?? source?.expiresAt,
        },
  );
}

function stampCables(source: OfflinePackage | undefined): PackageCable[] {
  return (source?.cables ?? []).map((cable) =>
    cable.issuedAt ? cable : { ...cable, issuedAt: source?.issuedAt },
  );
}

/** Derives counts and times from the content: a package has the earliest issue and expiry time of its snapshots. */
function complete(merged: StoredPackage, totalObjects: number): StoredPackage {
  const { objects, snapshots } = merged;
  const assignmentIds = objects.flatMap(({ assignments = [] }) => assignments.map(({ id }) => id));
  return measure({
    ...merged,
    issuedAt: earliest(snapshots.map(({ issuedAt }) => issuedAt)) ?? merged.issuedAt,
    expiresAt: earliest(snapshots.map(({ expiresAt }) => expiresAt)) ?? merged.expiresAt,
    objectCount: objects.length,
    assignmentCount: new Set(assignmentIds).size,
    preparation: {
      totalObjects,
      loadedObjects: objects.length,
      complete: objects.length === totalObjects,
    },
  });
}

function measure(merged: StoredPackage): StoredPackage {
  return { ...merged, bytes: measureJson({ ...merged, bytes: 0 }) };
}

/** Returns the earliest of the known times, in UTC. They may have different UTC offsets and numbers of decimals. */
export function earliest(times: readonly (string | undefined)[]): string | undefined {
  const known = times.map((time) => Date.parse(time ?? '')).filter((time) => !Number.isNaN(time));
  return known.length === 0 ? undefined : new Date(Math.min(...known)).toISOString();
}

function isLater(time: string | undefined, other: string | undefined): boolean {
  return Date.parse(time ?? '') > Date.parse(other ?? '');
}
