import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';

/**
 * The tubes that the user has selected (true) or deselected (false), by number and in the order of the changes. All
 * other tubes follow the server's data, so that changes by other users are kept.
 */
export type TubeChanges = ReadonlyMap<number, boolean>;

type ActiveGroups = Pick<PlanningCable, 'kvzActiveGroups'>;

/** Returns the numbers of the tubes that the cabinet uses with these changes. */
export function applyChanges({ kvzActiveGroups }: ActiveGroups, changes: TubeChanges): readonly number[] {
  const ticked = [...changes].filter(([, isActive]) => isActive).map(([number]) => number);
  return [...new Set([...kvzActiveGroups.filter((number) => changes.get(number) !== false), ...ticked])];
}

/** Whether the changes differ from the saved selection. */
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

/** Removes the saved changes. Those made during the save remain. */
export function dropSaved(changes: TubeChanges, saved: TubeChanges): TubeChanges {
  return new Map([...changes].filter(([number, isActive]) => saved.get(number) !== isActive));
}
