import { sentOperations } from '../../server/operations/applyOperation.ts';
import type { ProjectRecord } from '../../server/records/project.ts';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { OperationWire } from '../../src/core/contracts/operations.ts';
import type { QueuedOperation, RecordValues } from '../../src/offline/offlineTypes.ts';
import { type OperationContent, statedValues } from '../../src/offline/packages/findStoredValues.ts';
import { operationResourceKey } from '../../src/offline/queue/operationResourceKey.ts';

/** What the server has taken from somebody. */
export interface Write {
  readonly at: string;
  readonly wire: OperationContent & Pick<OperationWire, 'userId' | 'baseVersion'>;
  /** What its user knew of the others when he entered it; absent where nobody can tell. */
  readonly seen?: RecordValues | undefined;
}

/** A device looks for another drum before it sends its own. Only the service could tell what comes in between. */
const DRUM_GAP_MS = 3000;

/** Gives the values that took the place of somebody else's whose user had never seen that one. */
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
        const told = `${at}: ${wire.userId} said ${value} on ${wire.baseVersion} after ${seen?.[name]}`;
        history.set(member, [...(history.get(member) ?? []), told]);
        if (before && isSame(before.value, value)) return [];
        present.set(member, { ...write, value });
        if (!before || before.wire.userId === wire.userId) return [];
        if (!seen || isSame(seen[name], before.value)) return [];
        const gap = Date.parse(at) - Date.parse(before.at);
        if (name === 'cableDrumId' && gap < DRUM_GAP_MS) return [];
        // Without a version nobody can tell that his own choice has gone and come back by somebody else.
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

/** All that devices have delivered. */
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

/** His own words hide what the others have said: what he knew of them is older than the first of these. */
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

/** Names one value of a record. A drum is the cable's, whichever end it was chosen at. */
export function memberOf({ cables }: ProjectRecord, wire: OperationContent, name: string): string {
  const hasEnd = ({ ends }: { ends: readonly { id: string }[] }) =>
    ends.some(({ id }) => id === wire.objectId);
  const cable = name === 'cableDrumId' ? [...cables.values()].find(hasEnd) : undefined;
  return `${cable?.id ?? operationResourceKey(wire)} ${name}`;
}

function isSame(one: unknown, other: unknown): boolean {
  return canonicalJson(one ?? null) === canonicalJson(other ?? null);
}
