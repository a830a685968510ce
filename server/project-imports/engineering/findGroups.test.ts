import { describe, expect, it } from 'vitest';
import german from '../../../src/translations/de.json' with { type: 'json' };
import russian from '../../../src/translations/ru.json' with { type: 'json' };
import { changeCell } from '../samples/Concept.ts';
import { faultyConcept } from '../samples/faultyConcept.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { twoPopsConcept } from '../samples/twoPopsConcept.ts';
import { findGroups, type TaskGroup } from './findGroups.ts';

/** What a text of the catalogue asks for and isn't given; the key itself when there is no such text. */
function missingIn(
  { engineering }: typeof german.projectImport,
  key: string | undefined,
  values: TaskGroup['titleParams'] = {},
): string[] {
  if (!key) return [];
  const texts = new Map(Object.entries({ ...engineering.groups, ...engineering.childMessages }));
  const text = texts.get(key.split('.').at(-1) ?? '');
  if (text === undefined) return [key];
  return [...text.matchAll(/{{(\w+)}}/g)].flatMap(([, name = '']) =>
    values[name] === undefined ? `${key} ${name}` : [],
  );
}

describe('the tasks of an import', () => {
  it.each([
    ['German', german.projectImport],
    ['Russian', russian.projectImport],
  ])('have all that their %s texts tell', (_, catalogue) => {
    const missing = [faultyConcept, twoPopsConcept, { ...soundConcept, PoP: [] }]
      .flatMap((concept) => findGroups(toImport(concept), 'de'))
      .flatMap((group) => [
        ...missingIn(catalogue, group.titleKey, group.titleParams),
        ...missingIn(catalogue, group.descriptionKey, group.descriptionParams),
        ...missingIn(catalogue, group.causeKey, group.causeParams),
        ...group.childIssues.flatMap((child) => missingIn(catalogue, child.messageKey, child.messageParams)),
      ]);
    // These go by the name of their object.
    expect(new Set(missing)).toEqual(new Set(['projectImport.engineering.groups.genericTitle']));
  });

  it('lead from the POP by way of the cables to the splices, and end with what needs nobody', () => {
    const groups = findGroups(toImport(faultyConcept), 'de');
    const at = (wanted: string) => groups.findIndex(({ type }) => type === wanted);
    const order = ['POP_UNDEFINED', 'CABLE_ENDPOINT_MISSING', 'MUFFE_UNALLOCATED_TUBES', 'EVS_CONFLICT'].map(
      at,
    );
    expect(order).toEqual([...order].sort((a, b) => a - b));
    expect(order[0]).toBe(0);
    const severities = groups.map(({ severity }) => severity === 'INFO');
    expect(severities).toEqual([...severities].sort());
  });

  it('are one where a whole column is wrong, or nobody has looked at any connection', () => {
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

  it('are found whatever word stands for the type of an end', () => {
    const draft = toImport(changeCell(soundConcept, 'Connections', 3, 'FromType', 'constructor'));
    expect(findGroups(draft, 'de')).toContainEqual(expect.objectContaining({ severity: 'BLOCKER' }));
  });

  it('wait at the POP for what they hang on', () => {
    const waiting = (concept: typeof soundConcept) =>
      findGroups(toImport(concept), 'de').flatMap(({ resolutionState, id, dependsOnGroupIds }) =>
        resolutionState === 'BLOCKED_BY_DEPENDENCY' ? `${id} < ${dependsOnGroupIds}` : [],
      );
    const unplaced = changeCell(soundConcept, 'EVSSpliceMap', 3, 'PositionCode', '');
    expect(waiting(unplaced)).toEqual([]);
    expect(waiting(changeCell(unplaced, 'PoP', 2, 'ReviewStatus', 'REVIEW_REQUIRED'))).toEqual([
      'group:evs:Cables-2 < group:pop-root',
    ]);
    expect(waiting(changeCell(unplaced, 'Connections', 2, 'FromId', ''))).toEqual([
      'group:evs:Cables-2 < group:cable:Cables-2',
    ]);
  });
});
