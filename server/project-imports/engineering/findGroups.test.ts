/*
 * Checks the task list that `findGroups` builds, by running sample concepts through `toImport`,
 * some of them damaged cell by cell with `changeCell`. The tests cover the texts of the tasks,
 * their order, the merging of findings that belong together, and which tasks wait for others.
 * `changeCell` returns the concept to use next, so calls are chained to combine several faults.
 */
import { describe, expect, it } from 'vitest';
import german from '../../../src/translations/de.json' with { type: 'json' };
import russian from '../../../src/translations/ru.json' with { type: 'json' };
import { changeCell } from '../samples/Concept.ts';
import { faultyConcept } from '../samples/faultyConcept.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { twoPopsConcept } from '../samples/twoPopsConcept.ts';
import { findGroups, type TaskGroup } from './findGroups.ts';

/** Lists the placeholders of a text without a value, or the key itself if the catalogue has no such text. */
function missingIn(
  { engineering }: typeof german.projectImport,
  key: string | undefined,
  values: TaskGroup['titleParams'] = {},
): string[] {
  // Keys are optional in a task, so an absent one is not a gap.
  if (!key) return [];
  const texts = new Map(Object.entries({ ...engineering.groups, ...engineering.childMessages }));
  // The catalogue is flat here: only the part after the last dot counts, so
  // "projectImport.engineering.groups.genericTitle" is looked up as "genericTitle".
  const text = texts.get(key.split('.').at(-1) ?? '');
  if (text === undefined) return [key];
  // Only undefined counts as missing; an empty string or 0 is a valid value.
  return [...text.matchAll(/{{(\w+)}}/g)].flatMap(([, name = '']) =>
    values[name] === undefined ? `${key} ${name}` : [],
  );
}

describe('the tasks of an import', () => {
  it.each([
    ['German', german.projectImport],
    ['Russian', russian.projectImport],
  ])('have values for all placeholders of their %s texts', (_, catalogue) => {
    // The third concept has no POP rows at all, which adds the tasks of an import without a POP.
    const missing = [faultyConcept, twoPopsConcept, { ...soundConcept, PoP: [] }]
      .flatMap((concept) => findGroups(toImport(concept), 'de'))
      .flatMap((group) => [
        ...missingIn(catalogue, group.titleKey, group.titleParams),
        ...missingIn(catalogue, group.descriptionKey, group.descriptionParams),
        ...missingIn(catalogue, group.causeKey, group.causeParams),
        ...group.childIssues.flatMap((child) => missingIn(catalogue, child.messageKey, child.messageParams)),
      ]);
    // Tasks without a title are named after their object.
    expect(new Set(missing)).toEqual(new Set(['projectImport.engineering.groups.genericTitle']));
  });

  it('lead from the POP through the cables to the splices, and end with those that need no action', () => {
    const groups = findGroups(toImport(faultyConcept), 'de');
    const at = (wanted: string) => groups.findIndex(({ type }) => type === wanted);
    const order = ['POP_UNDEFINED', 'CABLE_ENDPOINT_MISSING', 'MUFFE_UNALLOCATED_TUBES', 'EVS_CONFLICT'].map(
      at,
    );
    expect(order).toEqual([...order].sort((a, b) => a - b));
    // `findIndex` gives -1 for a type that is absent. With the first index at 0 and the others
    // ascending, all four types must exist.
    expect(order[0]).toBe(0);
    const severities = groups.map(({ severity }) => severity === 'INFO');
    // The default sort compares booleans as text, and "false" comes before "true", so this holds
    // only if no INFO task precedes another one.
    expect(severities).toEqual([...severities].sort());
  });

  it('are merged if a whole column is wrong, or if several connections need a review', () => {
    // Rows 2 to 5 each get two faults, and the eight findings have to end up in two tasks of four.
    const hurried = [2, 3, 4, 5].reduce((concept, row) => {
      const unread = changeCell(concept, 'Cables', row, 'RezizCount', `${row}F`);
      return changeCell(unread, 'Connections', row, 'ReviewStatus', 'REVIEW_REQUIRED');
    }, soundConcept);
    const open = findGroups(toImport(hurried), 'de').filter(({ severity }) => severity !== 'INFO');
    expect(open.map(({ objectRef, cause, issues }) => [objectRef.label, issues.length, cause])).toEqual([
      ['HK 1, HK 2, HK 3, VK 201', 4, ''],
      [
        'HK 1, HK 2, HK 3, VK 201',
        4,
        expect.stringMatching(/^Blatt Connections, Zeilen 2–5, ReviewStatus: Die/),
      ],
    ]);
  });

  it('are found even if the type of an end is the name of a built-in property', () => {
    // A plain object used as a lookup table would return its inherited `constructor` here instead
    // of undefined, and the unknown type would pass as known.
    const draft = toImport(changeCell(soundConcept, 'Connections', 3, 'FromType', 'constructor'));
    expect(findGroups(draft, 'de')).toContainEqual(expect.objectContaining({ severity: 'BLOCKER' }));
  });

  it('about positions at the POP depend on open tasks about the POP and the start of the cable', () => {
    // Writes each waiting task as "task < the tasks it waits for"; tasks that can be worked on now
    // are left out.
    const waiting = (concept: typeof soundConcept) =>
      findGroups(toImport(concept), 'de').flatMap(({ resolutionState, id, dependsOnGroupIds }) =>
        resolutionState === 'BLOCKED_BY_DEPENDENCY' ? `${id} < ${dependsOnGroupIds}` : [],
      );
    const unplaced = changeCell(soundConcept, 'EVSSpliceMap', 3, 'PositionCode', '');
    // The missing position alone blocks nothing, since the POP is confirmed and the cable begins
    // there.
    expect(waiting(unplaced)).toEqual([]);
    expect(waiting(changeCell(unplaced, 'PoP', 2, 'ReviewStatus', 'REVIEW_REQUIRED'))).toEqual([
      'group:evs:Cables-2 < group:pop-root',
    ]);
    // Without FromId the cable has no known start, so the position waits for the cable's own task
    // rather than the POP's.
    expect(waiting(changeCell(unplaced, 'Connections', 2, 'FromId', ''))).toEqual([
      'group:evs:Cables-2 < group:cable:Cables-2',
    ]);
  });
});
