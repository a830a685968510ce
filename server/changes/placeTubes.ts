import type { EvsOption, NumberedEvsPosition } from '../../src/core/contracts/networkPlanning.ts';
import { Refusal } from '../Refusal.ts';
import type { TubeRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { planningEvsView } from '../views/planningEvsView.ts';

export const HIGHEST_EVS_NUMBER = 1_000_000;

const FIBERS_A_POSITION = 12;

export interface Placement extends NumberedEvsPosition {
  readonly sourceTubeId: string;
  /** The number of the tube in its cable. */
  readonly group: number;
  /** Null if the EVS doesn't exist yet. */
  readonly evsId: string | null;
}

/**
 * Describes which positions of an EVS are free for a POP. All positions of an EVS that doesn't exist yet are free.
 * EVS numbers are unique in the project, so an EVS of another POP is unavailable.
 */
export function describeEvs(project: ProjectRecord, popId: string, number: number): EvsOption {
  const evs = findEvs(project, number);
  if (evs === undefined) {
    const slots = [1, 2, 3].flatMap((cassetteNumber) =>
      (['A', 'B'] as const).map((code) => ({ evsNumber: number, cassetteNumber, code })),
    );
    return { number, state: 'NEW', freeCount: slots.length, occupiedCount: 0, slots };
  }
  if (evs.popId !== popId || evs.occupancyConfirmedAt === null) {
    return { number, state: 'UNAVAILABLE', freeCount: 0, occupiedCount: 0, slots: [] };
  }
  const { positions } = planningEvsView(project, evs);
  const slots = positions
    .filter(({ state }) => state === 'FREE')
    .map(({ cassetteNumber, code }) => ({ evsNumber: number, cassetteNumber, code }));
  const freeCount = slots.length;
  return { number, state: 'EXISTING', freeCount, occupiedCount: positions.length - freeCount, slots };
}

/**
 * Finds a free position for each tube. Choices by hand are kept. The other tubes fill the remaining positions of
 * the given EVS in order: cassette by cassette, A before B.
 */
export function placeTubes(
  project: ProjectRecord,
  popId: string,
  tubes: readonly TubeRecord[],
  byHand: ReadonlyMap<string, NumberedEvsPosition>,
  evsNumbers: Iterable<number>,
): Placement[] {
  if (tubes.some(({ rezizCount }) => rezizCount !== FIBERS_A_POSITION)) {
    throw new Refusal(409, 'INVALID_TUBE_MAPPING');
  }
  const taken = new Set<string>();
  const chosen = new Map<string, NumberedEvsPosition>();
  for (const { id } of tubes) {
    const slot = byHand.get(id);
    if (slot === undefined) continue;
    const { state, slots } = describeEvs(project, popId, slot.evsNumber);
    if (state === 'UNAVAILABLE') throw new Refusal(409, 'EVS_OCCUPANCY_UNKNOWN');
    const isFree = slots.some((free) => keyOf(free) === keyOf(slot)) && !taken.has(keyOf(slot));
    if (!isFree) throw new Refusal(409, 'EVS_POSITION_OCCUPIED');
    taken.add(keyOf(slot));
    chosen.set(id, slot);
  }
  const free = listFree(project, popId, evsNumbers, taken);
  return [...tubes]
    .sort((a, b) => a.number - b.number)
    .map(({ id, number }) => {
      const slot = chosen.get(id) ?? free.next().value;
      if (slot === undefined) throw new Refusal(409, 'EVS_POSITION_OCCUPIED');
      const { evsNumber, cassetteNumber, code } = slot;
      const evsId = findEvs(project, evsNumber)?.id ?? null;
      return { sourceTubeId: id, group: number, evsNumber, cassetteNumber, code, evsId };
    });
}

function* listFree(
  project: ProjectRecord,
  popId: string,
  evsNumbers: Iterable<number>,
  taken: ReadonlySet<string>,
): Generator<NumberedEvsPosition, undefined> {
  for (const number of evsNumbers) {
    yield* describeEvs(project, popId, number).slots.filter((slot) => !taken.has(keyOf(slot)));
  }
  return undefined;
}

function findEvs({ evs }: ProjectRecord, number: number) {
  return [...evs.values()].find((candidate) => candidate.number === number);
}

function keyOf({ evsNumber, cassetteNumber, code }: NumberedEvsPosition): string {
  return `${evsNumber} ${cassetteNumber} ${code}`;
}
