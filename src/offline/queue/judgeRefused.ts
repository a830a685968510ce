import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import type { QueuedOperation, RecordValues, StoredPackage } from '../offlineTypes.ts';
import { findCableOfEnd, findStoredValues, hasSharedVersion } from '../packages/findStoredValues.ts';
import { isArchivedCancelled, isArchivedLegacy } from './classifyOperation.ts';
import { findPresentRecord } from './findPresentRecord.ts';
import { findRefusedChains, isRefused } from './findRefusedChains.ts';
import { listChanged } from './listChanged.ts';
import { operationResourceKey } from './operationResourceKey.ts';

export interface Settled {
  readonly operation: QueuedOperation;
  /** The server says the same by now, or a later entry of the same user has said it anew. */
  readonly by: 'server' | 'later entry';
}

/** Values that the server lacks, though nobody has said otherwise there since their user saw the record. */
export interface Unheard {
  readonly operation: QueuedOperation;
  readonly values: RecordValues;
  /** The record as it will be when it is their turn. */
  readonly before: RecordValues;
}

export interface Judgement {
  readonly settled: readonly Settled[];
  /** Nothing stands in their way any more: they can be sent again, with these values alone. */
  readonly sendable: readonly Unheard[];
  /** What can be sent apart from operations about which somebody has to decide. */
  readonly separable: readonly Unheard[];
}

/** One that says of a record how it is. Comments and photos are added to what there is: none of them replaces another. */
interface Write {
  readonly operation: QueuedOperation;
  /** What it writes as things are now. */
  readonly recordId: string;
  readonly resource: string;
  readonly state: 'open' | 'delivered' | 'waiting';
}

interface OpenWrite extends Write {
  /** The record in the stored package. */
  readonly current: RecordValues;
  readonly isNewer: boolean;
  /** What neither the server nor a later entry says. */
  readonly due: readonly Entry[];
}
type Entry = readonly [name: string, value: unknown];

/**
 * What becomes of refused operations, and of those that wait for one. Whatever isn't certain stays for somebody to decide:
 * nothing that was recorded may be lost.
 */
export function judgeRefused(queue: readonly QueuedOperation[], stored: StoredPackage): Judgement {
  const writes = listWrites(queue, stored);
  const seenVersions = findSeenVersions(writes);
  const saidAnew = new Set<string>();
  const waiting = new Set<string>();
  const settled: Settled[] = [];
  const open: OpenWrite[] = [];
  // The last word comes first: it tells what became of those before it.
  for (const write of writes.toReversed()) {
    const { operation, state, resource } = write;
    const changed = listChanged(operation);
    const keyOf = ([name]: Entry) =>
      // A cable's drum can be set at either end.
      name === 'cableDrumId'
        ? `${findCableOfEnd(stored, write.recordId)?.id} ${name}`
        : `${resource} ${name}`;
    const keys = changed.map(keyOf);
    if (state === 'waiting') for (const key of [resource, ...keys]) waiting.add(key);
    if (state === 'delivered') for (const key of keys) saidAnew.add(key);
    if (state !== 'open') continue;

    const { recordId } = write;
    const current = findStoredValues(stored, { ...operation.wire, objectId: recordId }) ?? {};
    const isNewer =
      recordId !== operation.wire.objectId || Number(current.version) > Number(seenVersions.get(resource));
    const isHeld = ([name, value]: Entry) =>
      // The version of an end tells nothing of the drum.
      (isNewer || name === 'cableDrumId') && isSame(current[name], value);
    const due = changed.filter((entry) => !saidAnew.has(keyOf(entry)) && !isHeld(entry));
    if (changed.every(isHeld)) {
      for (const key of keys) saidAnew.add(key);
      settled.push({ operation, by: 'server' });
    } else if (due.length === 0) {
      settled.push({ operation, by: 'later entry' });
    } else if (![resource, ...due.map(keyOf)].some((key) => waiting.has(key))) {
      open.unshift({ ...write, current, isNewer, due });
    }
  }
  const byRecord = groupBy(open, ({ resource }) => resource);
  const unheard = [...byRecord.values()].map(findUnheard);
  return {
    settled,
    sendable: unheard.flatMap(({ sendable }) => sendable),
    separable: unheard.flatMap(({ separable }) => separable),
  };
}

/** Those of the project in local order, from the first refused one on. */
function listWrites(queue: readonly QueuedOperation[], stored: StoredPackage): readonly Write[] {
  const refused = findRefusedChains(queue);
  const stateOf = (operation: QueuedOperation): Write['state'] => {
    if (operation.syncStatus === 'SYNCED') return 'delivered';
    return refused.has(operation.wire.operationId) && isDecidable(operation) ? 'open' : 'waiting';
  };
  const ofProject = queue.filter(
    (operation) =>
      operation.wire.projectId === stored.project.id &&
      !isArchivedCancelled(operation) &&
      !isArchivedLegacy(operation),
  );
  const first = ofProject.findIndex((operation) => stateOf(operation) === 'open');
  if (first < 0) return [];
  return ofProject.slice(first).flatMap((operation) => {
    const recordId = findPresentRecord(operation, stored);
    if (recordId === undefined) return [];
    const resource = operationResourceKey({ ...operation.wire, objectId: recordId });
    return { operation, recordId, resource, state: stateOf(operation) };
  });
}

/** Those parked with their project wait for it, and of some the data is yet to come. */
function isDecidable({ blockedByDeletion, awaitsRenewal }: QueuedOperation): boolean {
  return blockedByDeletion === undefined && !awaitsRenewal;
}

/** By record, the version that the user saw when he made the first open write. The later ones count on from there. */
function findSeenVersions(writes: readonly Write[]): ReadonlyMap<string, number> {
  const open = groupBy(
    writes.filter(({ state }) => state === 'open'),
    ({ resource }) => resource,
  );
  const lowest = (ofRecord: readonly Write[]) =>
    Math.min(...ofRecord.map(({ operation }) => operation.wire.baseVersion));
  return new Map([...open].map(([resource, ofRecord]) => [resource, lowest(ofRecord)]));
}

/** Takes the open writes of one record, in local order. */
function findUnheard(writes: readonly OpenWrite[]): Omit<Judgement, 'settled'> {
  const none = { sendable: [], separable: [] };
  const [first] = writes;
  if (!first || !writes.every(isOutdated) || !writes.some(({ operation }) => isRefused(operation)))
    return none;
  const { current, isNewer, operation } = first;
  const isFree = ([name]: Entry) => !isContested(name, writes);
  // Refused once more, though nothing is newer: something else is in the way.
  if (!isNewer && writes.some((write) => isRefused(write.operation) && write.due.every(isFree))) return none;
  if (writes.every(({ due }) => due.every(isFree))) {
    let before = current;
    const sendable = writes.map((write): Unheard => {
      const turn = { operation: write.operation, values: Object.fromEntries(write.due), before };
      before = { ...before, ...turn.values, version: Number(before.version) + 1 };
      return turn;
    });
    return { ...none, sendable };
  }
  const values = Object.fromEntries(writes.flatMap(({ due }) => due.filter(isFree)));
  const hasValues = Object.keys(values).length > 0;
  return { ...none, separable: hasValues ? [{ operation, values, before: current }] : [] };
}

/** Only the version was in the way, and that may have risen for another member of the record. */
function isOutdated({ operation, recordId }: OpenWrite): boolean {
  const { wire, lastError } = operation;
  return (
    hasSharedVersion(wire.operationType) &&
    recordId === wire.objectId &&
    (lastError === 'STALE_WRITE' || !isRefused(operation))
  );
}

/** Whether the server says something else by now than the user saw before he changed it. */
function isContested(name: string, writes: readonly OpenWrite[]): boolean {
  const first = writes.find(({ due }) => due.some(([dueName]) => dueName === name));
  const present = first?.current[name] ?? null;
  const seen = first?.operation.seen;
  // Older builds didn't keep what was seen: there nothing stands against an entry only where nothing is recorded.
  return seen ? !isSame(present, seen[name]) : present !== null && present !== false;
}

function isSame(value: unknown, other: unknown): boolean {
  return canonicalJson(value ?? null) === canonicalJson(other ?? null);
}
