import { describe, expect, it } from 'vitest';
import german from '../../../src/translations/de.json' with { type: 'json' };
import russian from '../../../src/translations/ru.json' with { type: 'json' };
import type { FullImport } from '../modelOf.ts';
import { changeCell, toWorkbook } from '../samples/Concept.ts';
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

const withoutSchacht: FullImport = {
  ...toImport(soundConcept),
  source: { ...toWorkbook({ ...soundConcept, Schacht: [] }), missingSheets: ['Schacht'] },
};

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

  it.each<[fault: string, draft: FullImport, lacking: string]>([
    ['a sheet is missing', withoutSchacht, 'Schacht: S-1 S-2 S-3'],
    ['a row is named', toImport(changeCell(soundConcept, 'Muffe', 2, 'SchachtId', 'S-9')), 'Schacht: S-9'],
    [
      'a cabinet has no cable',
      toImport({ ...soundConcept, KVz: [...soundConcept.KVz, ['KVz-9', 'KVz 209', 'Ahornweg 9', 'Ort']] }),
      'Cables: K-7',
    ],
  ])('say where rows can be added if %s', (_, draft, lacking) => {
    const traces = findGroups(draft, 'de').flatMap(({ sourceTrace }) => sourceTrace);
    const empty = traces.filter(({ rows }) => rows.length === 0);
    expect(empty.map(({ sheet, rawValues }) => `${sheet}: ${rawValues.join(' ')}`)).toEqual([lacking]);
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
