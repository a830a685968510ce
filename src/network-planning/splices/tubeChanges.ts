import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';

/**
 * Which tubes were ticked (true) or unticked here, by their numbers and in that order. All others follow the cable, so that
 * what a colleague chose meanwhile stays.
 */
export type TubeChanges = ReadonlyMap<number, boolean>;

type ActiveGroups = Pick<PlanningCable, 'kvzActiveGroups'>;

/** The tubes that the cabinet uses once the changes are saved. */
export function applyChanges({ kvzActiveGroups }: ActiveGroups, changes: TubeChanges): readonly number[] {
  const ticked = [...changes].filter(([, isActive]) => isActive).map(([number]) => number);
  return [...new Set([...kvzActiveGroups.filter((number) => changes.get(number) !== false), ...ticked])];
}

/** Whether they would change anything. */
export function hasEffect({ kvzActiveGroups }: ActiveGroups, changes: TubeChanges): boolean {
  return [...changes].some(([number, isActive]) => kvzActiveGroups.includes(number) !== isActive);
}

export function changeTubes(
  changes: TubeChanges,
  numbers: readonly number[],
  isActive: boolean,
): TubeChanges {
  const next = new Map(changes);
  for (const number of numbers) {
    if (next.get(number) === isActive) continue;
    next.delete(number);
    next.set(number, isActive);
  }
  return next;
}

/** What is left after a save: what was changed while it ran. */
export function dropSaved(changes: TubeChanges, saved: TubeChanges): TubeChanges {
  return new Map([...changes].filter(([number, isActive]) => saved.get(number) !== isActive));
}
