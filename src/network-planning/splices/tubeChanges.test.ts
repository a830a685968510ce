/*
 * Checks how a user's ticks are laid over the saved selection, which may have changed in the
 * meantime, and what is left of them after a save.
 */
import { expect, test } from 'vitest';
import { applyChanges, changeTubes, dropSaved, hasEffect, type TubeChanges } from './tubeChanges.ts';

const none: TubeChanges = new Map();
const tick = (changes: TubeChanges, number: number) => changeTubes(changes, [number], true);
const untick = (changes: TubeChanges, number: number) => changeTubes(changes, [number], false);

test('applies the selected and deselected tubes to the saved selection, in the order of the changes', () => {
  expect(applyChanges({ kvzActiveGroups: [] }, tick(tick(none, 3), 1))).toEqual([3, 1]);
  // Tube 2 is dropped, 1 stays as saved, and 3 and 7 are appended.
  const changes = tick(untick(tick(none, 3), 2), 7);
  expect(applyChanges({ kvzActiveGroups: [1, 2] }, changes)).toEqual([1, 3, 7]);
  // Another user has deselected tube 1, and selected tubes 3 and 5.
  expect(applyChanges({ kvzActiveGroups: [2, 3, 5] }, changes)).toEqual([3, 5, 7]);
});

test('ignores a change that was undone, or that another user has made as well', () => {
  const changes = tick(none, 3);
  expect(hasEffect({ kvzActiveGroups: [1] }, changes)).toBe(true);
  expect(hasEffect({ kvzActiveGroups: [1, 3] }, changes)).toBe(false);
  // Unticking tube 3 leaves an entry with false, which matches the saved state.
  expect(hasEffect({ kvzActiveGroups: [1] }, untick(changes, 3))).toBe(false);
});

test('keeps the changes made during a save', () => {
  const saved = tick(tick(none, 3), 4);
  // Tube 3 is unchanged since the save and goes; 4 was reversed and 5 added, so both stay.
  expect([...dropSaved(tick(untick(saved, 4), 5), saved)]).toEqual([
    [4, false],
    [5, true],
  ]);
});
