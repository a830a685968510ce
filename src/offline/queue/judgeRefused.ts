import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import type { OperationType } from '../../core/contracts/operations.ts';
import type { OperationPatch, QueuedOperation, RecordValues, StoredPackage } from '../offlineTypes.ts';
import { applyPendingOperations } from '../packages/applyPendingOperations.ts';
import {
  findStoredValues,
  hasOwnVersion,
  hasSharedVersion,
  listPlacesOf,
  statedValues,
} from '../packages/findStoredValues.ts';
import { isArchivedCancelled } from './classifyOperation.ts';
import { findPresentRecord } from './findPresentRecord.ts';
import { findRefusedChains, isRefused } from './findRefusedChains.ts';
import { listChanged } from './listChanged.ts';
import { listGoingAlong } from './listGoingAlong.ts';
import { operationResourceKey } from './operationResourceKey.ts';
import { findShownVersion } from './planFieldOperation.ts';

/** What becomes of an entry that was refused, or that waits for such a one. */
export interface Verdict {
  readonly operation: QueuedOperation;
  readonly patch: OperationPatch;
  /** What stands in nobody's way is sent as an entry of its own, on this version. */
  readonly sendable?: {
    readonly values: RecordValues;
    readonly baseVersion: number;
    readonly seen?: RecordValues | undefined;
  };
}

/** One value that an entry says anew. */
interface Word {
  readonly name: string;
  readonly value: unknown;
  /** Whatever entry says the same thing anew has the same key. */
  readonly key: string;
  /** What its user saw there that the server had; without a value where an older build didn't keep it. */
  readonly before: { readonly value?: unknown; readonly version: number };
  /** All that the server may have had there: what its user saw, and beneath own words that never arrived what he saw then. */
  readonly seen: readonly unknown[];
  /** The server says the same by now. */
  readonly isHeld: boolean;
}

type EntryState = 'delivered' | 'under way' | 'refused' | 'held back' | 'archived';

interface Entry {
  readonly operation: QueuedOperation;
  readonly state: EntryState;
  readonly resource: string;
  /** The record in the stored package with what the user has on its way; absent when it or its cable was replaced. */
  readonly current: RecordValues | undefined;
  readonly words: readonly Word[];
}

/**
 * Judges the last word on each thing, and that alone. What nobody has said otherwise is sent again; about the rest somebody
 * has to decide, and then the entry says nothing else any more. `isDelivering` while answers may still come.
 */
export function judgeRefused(
  queue: readonly QueuedOperation[],
  stored: StoredPackage,
  isDelivering = false,
): readonly Verdict[] {
  const saidLater = new Set<string>();
  const underWay = new Set<string>();
  const verdicts: Verdict[] = [];
  for (const entry of listEntries(queue, stored, isDelivering).toReversed()) {
    const { operation, state, resource, words } = entry;
    const keys = words.map(({ key }) => key);
    if (state === 'under way') for (const key of [resource, ...keys]) underWay.add(key);
    const isOneChain = state === 'held back' && listGoingAlong(queue, operation).length > 0;
    if (state === 'refused' || state === 'held back') {
      const due = words.filter(({ key, isHeld }) => !isHeld && !saidLater.has(key));
      const isLeft = [resource, ...due.map(({ key }) => key)].some((key) => underWay.has(key));
      const verdict = due.length > 0 && (isLeft || isOneChain) ? undefined : judge(entry, due);
      if (verdict) verdicts.unshift(verdict);
    }
    const isLastWord = state !== 'under way' && state !== 'archived' && !isOneChain;
    if (isLastWord) for (const key of keys) saidLater.add(key);
  }
  return verdicts;
}

function judge({ operation, state, current, words }: Entry, due: readonly Word[]): Verdict | undefined {
  const ended = { syncStatus: 'REJECTED', retryCount: 0 } as const;
  if (due.length === 0) {
    // Not as delivered: only what the server has applied counts as that.
    const isHeld = words.every((word) => word.isHeld);
    return { operation, patch: { ...ended, lastError: isHeld ? 'OFFLINE_HELD' : 'OFFLINE_REPLACED' } };
  }
  const { wire, lastError } = operation;
  const isHeldBack = state === 'held back';
  const isShared = hasSharedVersion(wire.operationType);
  const free = due.filter((word) => {
    const { name } = word;
    // What the server hasn't refused yet is for it to judge.
    if (!current || (!isShared && hasOwnVersion(name))) return isHeldBack;
    return (isHeldBack || lastError === 'STALE_WRITE') && !isContested(current[name], word);
  });
  const disputed = due.filter((word) => !free.includes(word));
  const seen = narrowSeen(operation, disputed);
  if (!isHeldBack) {
    if (disputed.length === words.length && (!operation.seen || isSame(seen, operation.seen)))
      return undefined;
    // Refused on the very version that is there: something else is in the way, unless that was a word that is settled by now.
    const isOnOther = due.some(({ before }) => Number(current?.version) !== before.version);
    if (disputed.length === 0 && due.length === words.length && !isOnOther) return;
  }
  const version = (isShared ? current?.version : undefined) ?? due[0]?.before.version;
  const values = Object.fromEntries(free.map(({ name, value }) => [name, value]));
  const sendable = {
    values,
    baseVersion: Number(version),
    seen: operation.seen && narrowSeen(operation, free),
  };
  const refusal = isHeldBack && ({ syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' } as const);
  return {
    operation,
    patch: disputed.length === 0 ? { ...ended, lastError: 'OFFLINE_REPLACED' } : { ...refusal, seen },
    ...(free.length > 0 && { sendable }),
  };
}

/** A word that hasn't reached the server, at least not in this entry. */
interface Unapplied extends Pick<Word, 'value' | 'before' | 'seen'> {
  readonly isEnded: boolean;
}

/** The project's entries that say of a record how it is, in local order. Comments and photos are added to what there is. */
function listEntries(
  queue: readonly QueuedOperation[],
  stored: StoredPackage,
  isDelivering: boolean,
): readonly Entry[] {
  const stateOf = findStates(queue, isDelivering);
  const overlaid = applyPendingOperations(stored, queue);
  // Entries of one record that build on each other have the same name here.
  const chains = new Map<string, string>();
  // What hasn't reached the server: of a later entry the user saw his own word there.
  const unapplied = new Map<string, readonly Unapplied[]>();

  function readWords(operation: QueuedOperation, state: EntryState, recordId: string, chain: string): Word[] {
    const { wire, seen, lastError } = operation;
    // What has ended for another reason may have arrived in the entry that took its place.
    const isEnded = state === 'archived' && lastError !== 'OFFLINE_CANCELLED';
    const write = { ...wire, objectId: recordId };
    const version = state === 'held back' ? findShownVersion(operation, queue) : wire.baseVersion;
    const [current, shown] = [findStoredValues(stored, write), findStoredValues(overlaid, write)];
    return listChanged(operation).map(([name, value]) => {
      const [place = recordId] = listPlacesOf(stored, recordId, name);
      const key = `${operationResourceKey({ ...wire, objectId: place })} ${name}`;
      const own = { ...(seen && { value: seen[name] }), version };
      const chainKey = hasOwnVersion(name) ? `${chain} ${name}` : key;
      const earlierOnes = unapplied.get(chainKey) ?? [];
      const earlier = earlierOnes.findLast((word) => isSame(word.value, own.value));
      const before = earlier && !earlier.isEnded ? earlier.before : own;
      const allSeen = [own.value, ...(earlier?.seen ?? [])];
      const isNews = state !== 'refused' || recordId !== wire.objectId || !hasOwnVersion(name);
      // Not when something else is on its way there.
      const isHeld =
        current !== undefined &&
        isSame(current[name], value) &&
        isSame(shown?.[name], value) &&
        (isNews || Number(current.version) > before.version);
      const present = isHeld ? { value, version: Number(current.version) } : before;
      const isOnItsWay = state === 'delivered' || state === 'under way';
      const word = { value, before: present, seen: allSeen, isEnded };
      unapplied.set(chainKey, isOnItsWay ? [] : [...earlierOnes, word]);
      return { name, value, key, before, seen: allSeen, isHeld };
    });
  }

  const first = queue.findIndex((operation) => !['delivered', 'under way'].includes(stateOf(operation)));
  return queue.slice(first < 0 ? queue.length : first).flatMap((operation): Entry[] => {
    const { wire } = operation;
    if (wire.projectId !== stored.project.id || !saysHowItIs(wire.operationType)) return [];
    const state = stateOf(operation);
    const recordId = findPresentRecord(operation, stored) ?? wire.objectId;
    const resource = operationResourceKey({ ...wire, objectId: recordId });
    const joined = wire.dependsOn.map((id) => chains.get(id)).find((chain) => chain?.startsWith(resource));
    const chain = joined ?? `${resource} ${wire.operationId}`;
    chains.set(wire.operationId, chain);
    const words = readWords(operation, state, recordId, chain);
    const current = recordId === wire.objectId ? findStoredValues(overlaid, wire) : undefined;
    return [{ operation, state, resource, current, words }];
  });
}

function findStates(queue: readonly QueuedOperation[], isDelivering: boolean) {
  const refused = findRefusedChains(queue);
  const undecided = new Set<string>();
  for (const { wire, syncStatus, blockedByDeletion, awaitsRenewal } of queue) {
    // Those parked with their project wait for it, and of some the data is yet to come.
    const isWaiting = blockedByDeletion !== undefined || awaitsRenewal;
    const isBeingSent = isDelivering && syncStatus === 'SYNCING';
    if (isWaiting || isBeingSent || wire.dependsOn.some((id) => undecided.has(id))) {
      undecided.add(wire.operationId);
    }
  }
  return (operation: QueuedOperation): EntryState => {
    const { operationId } = operation.wire;
    if (operation.syncStatus === 'SYNCED') return 'delivered';
    if (isArchivedCancelled(operation)) return 'archived';
    if (!refused.has(operationId) || undecided.has(operationId)) return 'under way';
    return isRefused(operation) ? 'refused' : 'held back';
  };
}

function saysHowItIs(type: OperationType): boolean {
  return type !== 'COMMENT' && type !== 'KVZ_READY' && !type.startsWith('PHOTO_');
}

/** Whether the server says something else by now than the user saw before he changed it. */
function isContested(present: unknown, { before, seen }: Word): boolean {
  // Older builds didn't keep what was seen: there nothing stands against an entry only where nothing is recorded.
  if (!('value' in before)) return present !== false && !isSame(present, null);
  return !seen.some((value) => isSame(present, value));
}

/** What the server had before the entry. What isn't in dispute counts as seen: the entry doesn't change it any more. */
function narrowSeen({ wire, seen }: QueuedOperation, disputed: readonly Word[]): RecordValues {
  const before = disputed.map(({ name, value, before }) => {
    const known = 'value' in before && !isSame(before.value, value) ? before.value : seen?.[name];
    return [name, known ?? null];
  });
  return { ...seen, ...statedValues(wire), ...Object.fromEntries(before) };
}

function isSame(value: unknown, other: unknown): boolean {
  return canonicalJson(value ?? null) === canonicalJson(other ?? null);
}
