/*
 * Checks the texts shown for a review task: its title and description, the label of its editor
 * button, and the summary of its source rows. Translations come first, with the service's own
 * texts as the fallback.
 */
import { expect, test } from 'vitest';
import type { EngineeringGroup } from '../../core/contracts/engineeringReview.ts';
import { describeSource, describeTask, nameEditorButton } from './describeTask.ts';
import { testGroup } from './reviewFixtures.ts';

test('describes a task with translated texts if there are any, otherwise with those of the service', () => {
  const titleKey = 'projectImport.engineering.groups.missingAddressTitle';
  // No translation exists for this key, so the description falls back to the cause. The cause
  // itself is then blank, as it would say the same twice.
  const group = { ...testGroup, cause: 'Die Zelle ist leer.', descriptionKey: 'not.there' };
  expect(describeTask({ ...group, titleKey, titleParams: { label: 'KVz 201' } })).toEqual({
    ...{ title: 'KVz 201 — Adresse fehlt', description: 'Die Zelle ist leer.', cause: '' },
  });
  expect(describeTask(group).title).toBe('KVz 201');
});

// The task's type is looked at before its editor, so the same CABLE_EDITOR gives two different
// labels.
test.each<[Partial<EngineeringGroup>, string]>([
  [{ type: 'HEADER_DETAIL_MISMATCH', allowedEditor: 'CABLE_EDITOR' }, 'openCableSpliceMap'],
  [{ allowedEditor: 'CABLE_EDITOR' }, 'checkCable'],
])('labels the editor button for %o with "%s"', (change, name) => {
  expect(nameEditorButton({ ...testGroup, ...change })).toBe(`projectImport.engineering.actions.${name}`);
});

test('names only the first rows and values of a source', () => {
  // Thirteen rows are one more than the limit of twelve, which adds the ellipsis. The fourth value
  // is dropped without any sign.
  const rows = Array.from({ length: 13 }, (_, at) => at + 1);
  const shown = rows.slice(0, 12).map((row) => `#${row}`);
  expect(describeSource({ sheet: 'EVS', rows, rawValues: ['a', 'b', 'c', 'd'] })).toBe(
    `EVS: ${shown.join(', ')}… (a; b; c)`,
  );
  expect(describeSource({ sheet: 'EVS', rows: [], rawValues: [] })).toBe('EVS: —');
});
