import type { WorkObject } from '../../core/contracts/work.ts';

// Comparisons between an object as listed by the server and the device's copy of it.

/** Whether both have the same progress. Otherwise the details in the device's copy are outdated. */
export function hasSameProgress(known: WorkObject, listed: WorkObject): boolean {
  return known.status === listed.status && known.progress.percent === listed.progress.percent;
}

/**
 * Whether the device's copy is outdated. In finished work, only `updatedAt` shows that markers, labels or faults
 * have changed.
 */
export function isBehind(known: WorkObject, listed: WorkObject): boolean {
  const isOlder = Date.parse(known.updatedAt ?? '') < Date.parse(listed.updatedAt ?? '');
  return isOlder || listedState(known) !== listedState(listed);
}

interface ListedSplice {
  readonly id: string;
  readonly progress: { readonly completed: boolean };
}

/** An object in a complete list of the server, with the members that the list is about. */
export interface ListedEntry {
  readonly id: string;
  readonly assignee?: { readonly id: string } | null | undefined;
  readonly assignments?: readonly ListedSplice[] | undefined;
}

/**
 * The complete lists of the server that the device can also show without a network. Each function returns what its
 * list shows of an object as text, for comparison, or undefined if the object doesn't belong there.
 */
export const completeLists = {
  objects: () => '',
  ownTasks: ({ assignee }, userId) => (assignee?.id === userId ? '' : undefined),
  splices: ({ assignments = [] }) => listedSplices(assignments) || undefined,
} satisfies Record<string, (object: ListedEntry, userId: string) => string | undefined>;
export type CompleteList = keyof typeof completeLists;

/** An object's listed state as text, for comparison. Doesn't include `updatedAt`. */
export function listedState({ label, address, latitude, longitude, ...object }: WorkObject): string {
  const { status, progress, assignee, planNeedsReview = false, assignments = [] } = object;
  return JSON.stringify([
    [label, address ?? null, latitude ?? null, longitude ?? null],
    [status, progress.percent, assignee?.id ?? null, planNeedsReview],
    listedSplices(assignments),
  ]);
}

function listedSplices(splices: readonly ListedSplice[]): string {
  return splices
    .map(({ id, progress }) => `${id} ${progress.completed}`)
    .sort()
    .join();
}
