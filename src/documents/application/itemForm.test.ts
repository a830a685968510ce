import { expect, it } from 'vitest';
import type { ApplicationItem } from '../../core/contracts/importApplication.ts';
import { itemFixture } from './itemFixture.ts';
import { itemContract, valuesOf } from './itemForm.ts';

const typed = (item: ApplicationItem, changes: object) =>
  itemContract(item).safeParse({ version: 4, ...valuesOf(item, 'seen on site'), ...changes });

const bundle = itemFixture({
  objectType: 'MicroductBundle',
  fields: {
    designation: 'MRV 7',
    ductCount: 14,
    locationKey: 'pop',
    physicalEndKey: 'kept',
    extraMarkings: [
      { color: 'RED', identifier: 'Ring' },
      { color: 'BLUE', identifier: 'Doppelring' },
    ],
  },
});

it('sends the typed values together with the fields that the form doesn’t show', () => {
  const body = typed(bundle, { designation: ' MRV 8 ', ductCount: 13, diameter: null }).data;
  expect(body).toEqual({
    version: 4,
    ids: [bundle.id],
    reason: 'seen on site',
    action: 'CREATE',
    fields: {
      designation: 'MRV 8',
      ductCount: 13,
      locationKey: 'pop',
      physicalEndKey: 'kept',
      extraMarkings: [{ color: 'RED', identifier: 'Ring' }],
    },
    targetId: null,
    confirmed: true,
    selected: true,
  });
});

it.each<[action: string, confirmed: boolean, selected: boolean]>([
  ['LINK_EXISTING', true, true],
  ['SKIP', false, false],
  ['CONFLICT', false, true],
])('the action %s sets "confirmed" to %s and "selected" to %s', (action, confirmed, selected) => {
  const targetId = '3f1c9a52-0000-4000-8000-1234567890ab';
  const body = typed(bundle, { action, targetId }).data;
  expect(body).toMatchObject({ action, confirmed, selected, targetId, targetType: 'MicroductBundle' });
});

it.each<[string, object, missing: string[]]>([
  ['a reference if the object is to be created', { locationKey: '' }, ['locationKey']],
  ['no reference if the object is skipped', { locationKey: '', action: 'SKIP' }, []],
  ['an existing object to link to', { action: 'LINK_EXISTING' }, ['targetId']],
  ['a marking for each duct after the twelfth', { ductCount: 15 }, ['markings']],
  ['a reason', { reason: ' ab ' }, ['reason']],
])('an item to import requires %s', (_, changes, missing) => {
  const issues = typed(bundle, changes).error?.issues ?? [];
  expect(issues.map(({ path }) => path[0])).toEqual(missing);
});
