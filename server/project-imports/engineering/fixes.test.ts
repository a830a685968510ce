/*
 * Applies the quick fixes offered for the tasks of a faulty concept and checks what they leave
 * behind. The test groups the findings of one import and asks `fixesOf` for the fixes. `tryFix`
 * then carries out a fix on an import of its own, so that no fix sees the result of another. The
 * outcome is a text: a refusal, the findings that remain or appear, or `settled`.
 */
import { expect, test } from 'vitest';
import { EngineeringAction } from '../../../src/core/contracts/engineeringActions.ts';
import { fixesOf, type TaskFix } from '../../../src/project-import/engineering/taskFixes.ts';
import { findingId } from '../findings.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { changeCell } from '../samples/Concept.ts';
import { faultyConcept } from '../samples/faultyConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { describeWorkspace } from './describeWorkspace.ts';
import { findGroups, type TaskGroup } from './findGroups.ts';
import { checkAction, runAction } from './runAction.ts';

const change = { userId: 'user-1', at: '2026-05-04T09:00:00.000Z', newId: () => 'id' };
/** The faulty concept with a confirmed POP, since other tasks depend on that. */
const concept = changeCell(faultyConcept, 'PoP', 2, 'ReviewStatus', 'CONFIRMED');

const idsOf = (draft: FullImport) => modelOf(draft, 'de').issues.map(findingId);

/** Carries out a fix that a task offers, and describes the result. */
function tryFix(task: TaskGroup, { draft: fix }: TaskFix): string {
  const draft = toImport(concept);
  // A group confirmation is sent as it is. Other drafts are sent as if the user had agreed to
  // overwrite.
  const withOverwrite = fix.kind === 'CONFIRM_REVIEW_GROUP' ? fix : { ...fix, confirmOverwrite: true };
  const action = EngineeringAction.parse(withOverwrite);
  const { valid, validationErrors } = checkAction(draft, action, 'de');
  if (!valid) return `refused: ${validationErrors.join(' ')}`;
  // Must be read before `runAction`, which changes this same draft in place.
  const before = idsOf(draft);
  runAction(draft, change, action, 'de');
  const after = idsOf(draft);
  // Compared by id, since the task's issues come from a different import than this draft.
  const left = task.issues.map(findingId).filter((id) => after.includes(id));
  const added = after.filter((id) => !before.includes(id));
  return [...left.map((id) => `left: ${id}`), ...added.map((id) => `new: ${id}`)].join(', ') || 'settled';
}

test('resolves a task with every quick fix that it offers', () => {
  const draft = toImport(concept);
  const workspace = describeWorkspace(draft, 'de');
  const outcomes = findGroups(draft, 'de').flatMap((group) =>
    fixesOf(group, workspace).map((fix) => ({ fix: fix.name, outcome: tryFix(group, fix) })),
  );
  // The list below names only fixes that don't settle their task, so without this count a fix that
  // is no longer offered would go unnoticed.
  expect(new Set(outcomes.map(({ fix }) => fix)).size).toBe(8);
  expect(outcomes.filter(({ outcome }) => outcome !== 'settled')).toEqual([
    // The rows with tubes 3 and 4 are valid now, which reveals that no row mentions tubes 1 and 2.
    { fix: 'increaseCableCapacity', outcome: 'new: UNALLOCATED_TUBE EVSSpliceMap pop:P-1 cable:K-5 ' },
    { fix: 'renumberCableTubes', outcome: expect.stringContaining('refused: Verwendet werden 3 Bündel') },
  ]);
});
