import type { ObjectSnapshot, OfflinePackage, PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { WorkComment } from '../../core/contracts/work.ts';
import type { StoredPackage } from '../offlineTypes.ts';
import { measureJson } from '../vault/writeJson.ts';
import { cableObjectIds } from './cableObjectIds.ts';

export interface PackageAnswer {
  readonly offlinePackage: OfflinePackage;
  /** The objects it was asked for: those that it leaves out exist no more. */
  readonly askedIds?: readonly string[];
}

/** The entries of both lists by `id`: an entry of the second replaces its like where that stands. */
export function mergeById<Entry extends { readonly id: string }>(
  first: readonly Entry[],
  second: readonly Entry[],
): Entry[] {
  return [...new Map([...first, ...second].map((entry) => [entry.id, entry])).values()];
}

/** Lays packages for some objects into the stored one, one after another. Whatever was issued later wins. */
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
  // An answer holds all comments of its objects: what is missing there was deleted.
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

/** A whole download replaces the stored package, except for objects that the server issued later on their own. */
export function replacePackage(base: StoredPackage | undefined, incoming: StoredPackage): StoredPackage {
  const merged = keepNewer(base, incoming);
  return merged === incoming ? incoming : complete(merged, merged.objects.length);
}

/** The whole project as it came, with the objects and cables that the stored package holds in a newer state. */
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
 * Leaves out cables that no longer exist. After a pass over the objects, each cable of theirs was in an answer and
 * carries its time; one that is older than the whole pass was in none.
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

/** Counts and times follow from the content: a package is as old, and lasts as long, as its oldest snapshot. */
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

function earliest(times: readonly (string | undefined)[]): string | undefined {
  const known = times.map((time) => Date.parse(time ?? '')).filter((time) => !Number.isNaN(time));
  return known.length === 0 ? undefined : new Date(Math.min(...known)).toISOString();
}

function isLater(time: string | undefined, other: string | undefined): boolean {
  return Date.parse(time ?? '') > Date.parse(other ?? '');
}
