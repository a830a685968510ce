import { sentOperations } from '../../server/operations/applyOperation.ts';
import type { ProjectRecord } from '../../server/records/project.ts';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { OperationWire } from '../../src/core/contracts/operations.ts';
import type { QueuedOperation, RecordValues } from '../../src/offline/offlineTypes.ts';
import { type OperationContent, statedValues } from '../../src/offline/packages/findStoredValues.ts';
import { operationResourceKey } from '../../src/offline/queue/operationResourceKey.ts';

/** A write that the server has accepted. */
export interface Write {
  readonly at: string;
  readonly wire: OperationContent & Pick<OperationWire, 'userId' | 'baseVersion'>;
  /** The other users' values that the author of this write had seen. Undefined if this is unknown. */
  readonly seen?: RecordValues | undefined;
}

/**
 * Longest time between a device's check of a cable's drum and the arrival of its own choice. The device can't
 * notice a drum that another user chooses in between.
 */
const DRUM_GAP_MS = 3000;

/** Describes each value that replaced another user's value although its user had never seen that value. */
export function findUnseenReplacements(project: ProjectRecord, writes: readonly Write[]): string[] {
  const present = new Map<string, Write & { readonly value: unknown }>();
  const history = new Map<string, string[]>();
  return writes
    .toSorted((a, b) => a.at.localeCompare(b.at))
    .flatMap((write) =>
      Object.entries(statedValues(write.wire)).flatMap(([name, value]) => {
        const { at, wire, seen } = write;
        const member = memberOf(project, wire, name);
        const before = present.get(member);
        const told = `${at}: ${wire.userId} entered ${value} on version ${wire.baseVersion}, having seen ${seen?.[name]}`;
        history.set(member, [...(history.get(member) ?? []), told]);
        if (before && isSame(before.value, value)) return [];
        present.set(member, { ...write, value });
        if (!before || before.wire.userId === wire.userId) return [];
        if (!seen || isSame(seen[name], before.value)) return [];
        const gap = Date.parse(at) - Date.parse(before.at);
        if (name === 'cableDrumId' && gap < DRUM_GAP_MS) return [];
        // Drums have no version, so a device can't tell the user's earlier choice from the same drum chosen again
        // by others.
        const isOwnChoice = (earlier: Write) =>
          earlier.at < before.at &&
          earlier.wire.userId === wire.userId &&
          statedValues(earlier.wire)[name] === before.value &&
          memberOf(project, earlier.wire, name) === member;
        if (name === 'cableDrumId' && writes.some(isOwnChoice)) return [];
        return [[`${member} was replaced unseen`, ...(history.get(member) ?? [])].join('\n  ')];
      }),
    );
}

/** All writes that devices have delivered. */
export function listDelivered(
  project: ProjectRecord,
  entered: ReadonlyMap<string, QueuedOperation>,
): Write[] {
  return [...project.appliedOperations].flatMap(([id, { appliedAt: at }]) => {
    const wire = sentOperations(project).get(id);
    const operation = entered.get(id);
    const names = Object.keys(operation?.seen ?? {});
    const seen = names.map((name) => [name, findSeenOfOthers(project, entered, operation, name)]);
    return wire ? [{ at, wire, ...(operation?.seen && { seen: Object.fromEntries(seen) }) }] : [];
  });
}

/**
 * Returns another user's value that the user had seen when entering the operation. The user's own undelivered
 * entries hide it, so it is read from the first of them.
 */
function findSeenOfOthers(
  project: ProjectRecord,
  entered: ReadonlyMap<string, QueuedOperation>,
  operation: QueuedOperation | undefined,
  name: string,
): unknown {
  if (!operation) return undefined;
  const { wire, seen } = operation;
  const member = memberOf(project, wire, name);
  const before = wire.dependsOn
    .flatMap((id) => entered.get(id) ?? [])
    .filter((other) => name in statedValues(other.wire) && memberOf(project, other.wire, name) === member)
    .sort((a, b) => a.localSequence - b.localSequence);
  return before.length > 0 ? findSeenOfOthers(project, entered, before.at(-1), name) : seen?.[name];
}

/** Identifies one value of a record. A drum belongs to the cable, whichever end it was chosen at. */
export function memberOf({ cables }: ProjectRecord, wire: OperationContent, name: string): string {
  const hasEnd = ({ ends }: { ends: readonly { id: string }[] }) =>
    ends.some(({ id }) => id === wire.objectId);
  const cable = name === 'cableDrumId' ? [...cables.values()].find(hasEnd) : undefined;
  return `${cable?.id ?? operationResourceKey(wire)} ${name}`;
}

function isSame(one: unknown, other: unknown): boolean {
  return canonicalJson(one ?? null) === canonicalJson(other ?? null);
}
