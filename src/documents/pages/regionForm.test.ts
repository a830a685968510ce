import { describe, expect, it } from 'vitest';
import type { SourceRegion } from '../../core/contracts/sourceRegions.ts';
import {
  beginRegion,
  changeRegionAction,
  createRegion,
  isRegionComplete,
  type RegionForm,
  updateRegion,
} from './regionForm.ts';

const id = (last: number) => `00000000-0000-4000-8000-00000000000${last}`;
const place = { projectId: id(1), documentId: id(2) };
const drawn = { pageNumber: 3, x: 0.1, y: 0.2, width: 0.3, height: 0.1 };
const region: SourceRegion = {
  ...{ id: id(3), ...drawn, selectionType: 'CABLE', note: null, version: 4 },
  origin: { objectType: 'CableEnd', objectId: id(4) },
};
const cabinet: RegionForm = { ...beginRegion(undefined), objectId: id(5), fields: { number: '301' } };

describe('the request to save a region', () => {
  const described = { note: '', selectionType: 'OBJECT' };
  const entryData = {
    ...{ objectType: 'Kvz', fields: { number: '301' }, proposedAction: 'CREATE' },
    ...{ existingObjectId: null, regionIds: [] },
  };
  it.each([
    ['REGION', {}],
    ['LINK', { objectType: 'Kvz', objectId: id(5) }],
    ['DRAFT', { entryData }],
  ] as const)('contains the data of a new region for the action %s', (action, rest) => {
    expect(createRegion(place, drawn, { ...cabinet, action }).body).toEqual({
      ...drawn,
      ...described,
      ...rest,
    });
  });

  it('removes the linked object if the action is REGION', () => {
    const { x, y, width, height } = drawn;
    const form: RegionForm = { ...beginRegion(region), action: 'REGION' };
    expect(updateRegion(place, region, drawn, form).body).toEqual({
      ...{ version: 4, rectangle: { x, y, width, height }, note: '', selectionType: 'CABLE' },
      ...{ objectType: null, objectId: null },
    });
  });
});

it.each([
  ['the code if the text is unchanged', undefined, 'EXPLICIT_TEXT'],
  ['the text that the user has typed', 'Aus der Legende', 'Aus der Legende'],
])('shows the reason code of an analysis as text, and sends %s', (_, typed, sent) => {
  const found = { ...region, note: 'EXPLICIT_TEXT' };
  const form = beginRegion(found);
  expect(form.note).toBe('Expliziter PDF-Text');
  const { body } = updateRegion(place, found, drawn, { ...form, note: typed ?? form.note });
  expect(body).toMatchObject({ note: sent });
});

it('begins the form of an existing region with its linked object', () => {
  expect(beginRegion(region)).toMatchObject({ action: 'LINK', objectType: 'CableEnd', objectId: id(4) });
});

it.each([
  ['SpliceAssignment', 'SpliceAssignment'],
  ['CableEnd', 'Kvz'],
])('when the action changes, the object type %s becomes %s', (before, after) => {
  expect(changeRegionAction('DRAFT', before)).toMatchObject({ objectType: after, objectId: '', fields: {} });
});

it.each([
  ['REGION', {}, true],
  ['LINK', { objectId: '' }, false],
  ['LINK', {}, true],
  ['DRAFT', {}, true],
  ['DRAFT', { fields: { latitude: 'north' } }, false],
] as const)('the action %s with %j can be saved: %s', (action, change, expected) => {
  expect(isRegionComplete({ ...cabinet, action, ...change })).toBe(expected);
});
