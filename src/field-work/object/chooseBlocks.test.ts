import { expect, test } from 'vitest';
import { chooseBlocks, type View } from './chooseBlocks.ts';

const kvz = { kind: 'Kvz', isHouseDistribution: false } as const;
const muffe = { kind: 'Muffe', isHouseDistribution: false } as const;
const pop = { kind: 'Pop', isHouseDistribution: false } as const;

test.each<[string, View, string[]]>([
  ['a cabinet’s checklist', { ...kvz, section: 'checklist' }, ['kvz checklist', 'photos']],
  ['a cabinet’s cables', { ...kvz, section: 'cables' }, ['bundle layout', 'cables']],
  ['a closure’s directions', { ...muffe, section: 'works' }, ['directions', 'photos']],
  ['a closure’s splices', { ...muffe, section: 'splice-map' }, ['splice plan', 'photos']],
  [
    'only photos in the splices of a house distribution',
    { ...muffe, isHouseDistribution: true, section: 'splice-map' },
    ['photos'],
  ],
  ['a POP’s EVS', { ...pop, section: 'evs' }, ['evs', 'photos']],
  ['nothing in a section that only the server has', { ...kvz, section: 'history' }, []],
  [
    'everything about a cabinet',
    kvz,
    ['bundle layout', 'cables', 'kvz checklist', 'kvz cassettes', 'trace', 'photos', 'comments'],
  ],
  ['one cable of a cabinet', { ...kvz, part: 'cable' }, ['cables', 'trace', 'photos', 'comments']],
  ['one splice', { ...pop, part: 'assignment' }, ['splice card', 'trace', 'photos', 'comments']],
])('shows %s', (_, view, blocks) => {
  expect(chooseBlocks(view)).toEqual(blocks);
});
