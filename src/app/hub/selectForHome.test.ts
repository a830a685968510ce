import { expect, it } from 'vitest';
import { selectForHome } from './selectForHome.ts';

const count = { total: 1 };
const row = (name: string, percent: number | null, status: 'ACTIVE' | 'ARCHIVED' = 'ACTIVE', active = 0) => ({
  project: { name, status },
  summary: {
    overall: { percent, planningComplete: true },
    counts: { ACTIVE: active },
    objectCounts: { Kvz: count, Muffe: count, Pop: count },
    objects: [],
    activity: [],
    comments: [],
  },
});
const namesOf = (rows: readonly { project: { name: string } }[]) => rows.map(({ project }) => project.name);

it('begins a long list with the projects under way, each part in the list’s order', () => {
  const idle = ['A', 'B', 'C', 'D', 'E', 'F'].map((name) => row(name, 0));
  const rows = [
    row('old', 40, 'ARCHIVED'),
    row('done', 100),
    ...idle,
    row('half', 50),
    row('unplanned', null, 'ACTIVE', 2),
  ];
  const { first, further } = selectForHome(rows);
  expect(namesOf(first)).toEqual(['A', 'B', 'C', 'D', 'half', 'unplanned']);
  expect(namesOf(further)).toEqual(['old', 'done', 'E', 'F']);
});

it('leaves a short list whole', () => {
  const rows = Array.from({ length: 8 }, (_, index) => row(`${index}`, 100));
  expect(selectForHome(rows)).toEqual({ first: rows, further: [] });
});
