import type { EntryValue } from '../../dev/offline/listFieldEntries.ts';
import { sentOperations } from '../../server/operations/applyOperation.ts';
import type { ProjectRecord } from '../../server/records/project.ts';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { OperationWire } from '../../src/core/contracts/operations.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import type { QueuedOperation, StoredPackage } from '../../src/offline/offlineTypes.ts';
import {
  findCableOfEnd,
  findStoredValues,
  type OperationContent,
  statedValues,
} from '../../src/offline/packages/findStoredValues.ts';
import { isArchivedCancelled } from '../../src/offline/queue/classifyOperation.ts';
import { listChanged } from '../../src/offline/queue/listChanged.ts';
import { listGoingAlong } from '../../src/offline/queue/listGoingAlong.ts';
import { operationResourceKey } from '../../src/offline/queue/operationResourceKey.ts';

/** What somebody has entered, on a device or in the office. */
export interface Entry extends Pick<QueuedOperation, 'effects' | 'seen' | 'localSequence'> {
  readonly wire: Wire;
}
type Wire = OperationContent & Pick<OperationWire, 'operationId' | 'userId' | 'createdAt' | 'baseVersion'>;

/** Who has said what of each member (one value of a record), and what he had seen there when he said it. */
export interface Book {
  /** What the office has written, each as if a device had sent it. */
  readonly online: Entry[];
  /** When a user began to enter something, by the server's clock and the operation's id. */
  readonly begunAt: Map<string, string>;
  /** The record that an entry writes, and its drum, which belongs to the whole cable. */
  readonly listWritten: (wire: Wire) => readonly string[];
  /** Notes what the card of an operation says, whose user is about to discard it. */
  readonly noteNamed: (queue: readonly QueuedOperation[], operation: QueuedOperation) => void;
  /** Notes that a user has said, after his last entry, what he found there already: that queues nothing. */
  readonly noteRepeated: (wire: Wire, value: EntryValue, lastSequence: number) => void;
  /**
   * Gives the last words that were thrown away without having been named, and those that somebody replaced who had never
   * seen them.
   */
  readonly findLostWords: (entered: readonly Entry[], queue: readonly QueuedOperation[]) => string[];
}

interface Word {
  readonly wire: Wire;
  readonly member: string;
  readonly name: string;
  readonly value: unknown;
  /** What its user saw before. */
  readonly seen: unknown;
  readonly sequence: number;
  readonly begunAt: string;
  readonly isRepeated?: boolean;
}

/** What the server was told of a member. */
interface Write {
  readonly at: string;
  readonly value: unknown;
  /** Absent where a tab died before anybody could know of its word. */
  readonly word?: Word | undefined;
}

export function createBook(project: ProjectRecord, first: StoredPackage): Book {
  const online: Entry[] = [];
  const begunAt: Book['begunAt'] = new Map();
  const repeated: Word[] = [];
  /** By what a card named, the last entry that its user had made by then. */
  const named = new Map<string, number>();

  function memberOf(wire: Wire, name: string): string {
    const cableId = name === 'cableDrumId' && findCableOfEnd(first, wire.objectId)?.id;
    return `${cableId || operationResourceKey(wire)} ${name}`;
  }

  function listWords({ wire, seen, localSequence: sequence }: Entry): Word[] {
    if (/^(COMMENT|PHOTO)/.test(wire.operationType)) return [];
    const stated = Object.entries(statedValues(wire)).filter(([name]) => name !== 'code');
    const entry = { wire, sequence, begunAt: begunAt.get(wire.operationId) ?? '' };
    return stated.map(([name, value]) => {
      return { ...entry, member: memberOf(wire, name), name, value, seen: seen?.[name] };
    });
  }

  /** By member, all that the server has applied, in its order. */
  function listWrites(words: readonly Word[]): ReadonlyMap<string, readonly Write[]> {
    const wordByKey = new Map(words.flatMap((word) => [[originOf(word), word] as const, [idOf(word), word]]));
    const applied = [...project.appliedOperations].flatMap(([id, { appliedAt: at }]) => {
      const wire = sentOperations(project).get(id);
      return wire ? [{ wire, at }] : [];
    });
    const writes = [...applied, ...online.map(({ wire }) => ({ wire, at: wire.createdAt }))]
      .sort((a, b) => a.at.localeCompare(b.at))
      .flatMap(({ wire, at }) =>
        listWords({ wire, effects: [], localSequence: 0 }).map((told) => {
          const word = wordByKey.get(idOf(told)) ?? wordByKey.get(originOf(told));
          return { at, member: told.member, value: told.value, word };
        }),
      );
    return groupBy(writes, ({ member }) => member);
  }

  return {
    online,
    begunAt,
    listWritten: (wire) => [
      operationResourceKey(wire),
      ...('cableDrumId' in wire.payload ? [memberOf(wire, 'cableDrumId')] : []),
    ],
    noteNamed: (queue, operation) => {
      const last = Math.max(...queue.map(({ localSequence }) => localSequence));
      for (const { wire, seen } of [operation, ...listGoingAlong(queue, operation)]) {
        // A splice that was begun and completed is one piece of work.
        const said = wire.operationType.startsWith('SPLICE_')
          ? Object.entries({ started: true, completed: true })
          : listChanged({ wire, seen });
        for (const [name, value] of said) {
          named.set(nameWord({ wire, member: memberOf(wire, name), value }), last);
        }
      }
    },
    noteRepeated: (wire, value, lastSequence) => {
      const words = listWords({ wire, effects: [], localSequence: lastSequence + 0.5 });
      // A dialog also sends along what nobody touched.
      const meant = words.filter((word) => word.value === value);
      repeated.push(...meant.map((word) => ({ ...word, seen: value, isRepeated: true })));
    },
    findLostWords: (entered, queue) => {
      const words = [...[...entered, ...online].flatMap(listWords), ...repeated];
      words.sort((a, b) => a.sequence - b.sequence);
      const writesByMember = listWrites(words);
      const open = queue.filter((item) => item.syncStatus !== 'SYNCED' && !isArchivedCancelled(item));
      const standing = new Set(open.flatMap(listWords).filter(isNew).map(nameWord));

      return [...groupBy(words, ({ member }) => member)].flatMap(([member, said]) => {
        const [{ wire, name }] = said as [Word, ...Word[]];
        const start = { at: 'first', value: findStoredValues(first, wire)?.[name] };
        const writes = [start, ...(writesByMember.get(member) ?? [])];
        const ofUsers = [...groupBy(said, (word) => word.wire.userId).values()];
        const findLost = (ofUser: readonly Word[]): string[] => {
          const last = ofUser.findLast(
            (word, turn) => isNew(word) || (word.isRepeated && !isSame(word, ofUser[turn - 1])),
          );
          if (!last || standing.has(nameWord(last))) return [];
          if ((named.get(nameWord(last)) ?? -1) >= last.sequence) return [];
          const problem = findLoss(last, said, writes);
          if (!problem) return [];
          const before = findTakenBack(ofUser, last, writes);
          if (before) return findLost(ofUser.slice(0, ofUser.indexOf(before)));
          return [`${describeWord(last)} to ${member}: ${problem}`];
        };
        const lost = ofUsers.flatMap(findLost);
        if (lost.length === 0) return [];
        return [...lost, ...said.map(describeWord), ...writes.map(describeWrite)].join('\n  ');
      });
    },
  };
}

/**
 * Whoever goes back to what he had seen, before anybody heard of his other words, has said nothing with them: the first of
 * those.
 */
function findTakenBack(ofUser: readonly Word[], last: Word, writes: readonly Write[]): Word | undefined {
  let below: Word | undefined = last;
  while (below && !isSame({ value: below.seen }, last)) {
    const { seen, sequence }: Word = below;
    below = ofUser.findLast(
      (word) => word.sequence < sequence && isNew(word) && isSame(word, { value: seen }),
    );
    if (writes.some(({ word }) => word === below)) return undefined;
  }
  return below === last ? undefined : below;
}

/** What has become of a word that no card tells of. */
function findLoss(word: Word, said: readonly Word[], writes: readonly Write[]): string | undefined {
  if (isSame(word, writes.at(-1))) return undefined;
  const before = findEarlier(word, said);
  const since = before ? writes.findLastIndex((write) => isArrival(write, before)) : -1;
  const arrival = writes.findLastIndex((write, turn) => {
    if (isArrival(write, word)) return true;
    // The server may also have said the same without him, but not only before he spoke.
    const isLater = word.isRepeated ? turn > since : (writes[turn + 1]?.at ?? 'never') > word.begunAt;
    return isLater && isSame(word, write);
  });
  if (arrival < 0) return 'thrown away';
  const after = writes.slice(arrival + 1);
  const replacement = after.find((write) => !isSame(word, write));
  if (!replacement) return undefined;
  // What one user has entered there in the meantime comes as a whole.
  const author = replacement.word?.wire.userId;
  const together = after.slice(after.indexOf(replacement));
  const end = together.findIndex((write) => write.word?.wire.userId !== author);
  const others = together.slice(0, end < 0 ? undefined : end);
  if (others.some((write) => !write.word || hasSeen(write.word, word, said, writes))) return undefined;
  // A device looks for another drum before it sends its own. Only the service could tell what comes in between.
  const between = Date.parse(replacement.at) - Date.parse(writes[arrival]?.at ?? '');
  if (word.name === 'cableDrumId' && between < 3000) return undefined;
  return `replaced unseen at ${replacement.at}`;
}

/** Whether the user of a word knew the other one, be it under words of his own that never arrived. */
function hasSeen(word: Word, other: Word, said: readonly Word[], writes: readonly Write[]): boolean {
  // Without the project's data the device can't tell what he saw.
  if (word.seen === undefined || isSame(other, { value: word.seen })) return true;
  const before = findEarlier(
    word,
    said.filter(({ isRepeated }) => !isRepeated),
  );
  const isBelow =
    before && isSame(before, { value: word.seen }) && !writes.some((write) => isArrival(write, before));
  return isBelow === true && hasSeen(before, other, said, writes);
}

/** An operation may also tell of a member what its user has only seen. */
function isArrival(write: Write, word: Word): boolean {
  return write.word === word && isSame(write, word);
}

/** What the same user had said before. */
function findEarlier({ wire, sequence }: Word, said: readonly Word[]): Word | undefined {
  return said.findLast((other) => other.wire.userId === wire.userId && other.sequence < sequence);
}

function isNew({ value, seen }: Word): boolean {
  return !isSame({ value }, { value: seen });
}

function isSame(a: Pick<Word, 'value'>, b: Pick<Word, 'value'> | undefined): boolean {
  return canonicalJson(a.value ?? null) === canonicalJson(b?.value ?? null);
}

function idOf({ wire, member }: Word): string {
  return `${wire.operationId} ${member}`;
}

/** The same for all operations that the device makes of one entry. */
function originOf({ wire, member }: Word): string {
  return `${wire.userId} ${wire.createdAt} ${member}`;
}

function nameWord({ wire, member, value }: Pick<Word, 'wire' | 'member' | 'value'>): string {
  return `${wire.userId} ${member} ${canonicalJson(value ?? null)}`;
}

function describeWord({ wire, value, seen, sequence }: Word): string {
  return `${wire.userId} said ${value} after ${seen} on ${wire.baseVersion} (${sequence}, ${wire.operationId})`;
}

function describeWrite({ value, at, word }: Write): string {
  return `${at}: ${value} by ${word?.wire.userId} (${word?.sequence})`;
}
