import { expect, test } from 'vitest';
import type { EngineeringCable } from '../../../core/contracts/engineeringWorkspace.ts';
import { testWorkspace } from '../reviewFixtures.ts';
import { buildCableAction, type CableForm, chooseType, startImportCableForm } from './cableForm.ts';

const [trunk, branch] = testWorkspace.cables as [EngineeringCable, EngineeringCable];
const noStart = { fromType: '', fromId: '', fromLabel: '', hasMissingFrom: true };
const noEnd = { toType: '', toId: '', toLabel: '', hasMissingTo: true };

function build(cable: EngineeringCable, edits: Partial<CableForm> = {}, workspace = testWorkspace) {
  const form = { ...startImportCableForm(cable, workspace), ...edits };
  return buildCableAction(cable, form, { workspace, locality: 'Musterstadt' });
}

test.each<[string, Partial<EngineeringCable>, object]>([
  ['both ends as they are', {}, { fromType: 'PoP', fromId: 'PoP-2', toType: 'Muffe', toId: 'Muffe-2' }],
  ['the only POP as an unknown start', noStart, { fromType: 'PoP', fromId: 'PoP-2' }],
  ['the only closure as an unknown end', noEnd, { toType: 'Muffe', toId: 'Muffe-2' }],
  ['no object for a missing closure', { ...noStart, fromType: 'muffe' }, { fromType: 'Muffe', fromId: '' }],
  ['no object for a missing cabinet', { ...noStart, fromType: 'KVZ' }, { fromType: 'KVz', fromId: '' }],
  ['no object for a missing cabinet at the end', { ...noEnd, toType: 'KVZ' }, { toType: 'KVz', toId: '' }],
  ['a POP for an MFG at the end', { toType: 'MFG', toId: 'PoP-2' }, { toType: 'PoP', toId: 'PoP-2' }],
  ['no object for one that no longer exists', { toId: 'Muffe-9' }, { toType: 'Muffe', toId: '' }],
])('fills the form with %s', (_, change, ends) => {
  expect(build({ ...trunk, ...change })).toMatchObject(ends);
});

test('leaves an end empty if several closures are possible', () => {
  const [closure] = testWorkspace.muffes;
  const muffes = closure ? [closure, { ...closure, id: 'Muffe-3' }] : [];
  expect(build({ ...trunk, ...noEnd }, {}, { ...testWorkspace, muffes })).toMatchObject({ toId: '' });
});

test.each([
  ['PoP', 'Muffe', 'TRUNK'],
  ['PoP', 'KVz', 'DIRECT'],
  ['Muffe', 'Muffe', 'TRANSIT'],
  ['Muffe', 'KVz', 'BRANCH'],
  ['KVz', 'KVz', 'LOOP'],
  ['Muffe', 'PoP', 'BRANCH'],
] as const)('classifies a cable from a %s to a %s as %s', (fromType, toType, connectionType) => {
  expect(build(trunk, { fromType, toType })).toMatchObject({ connectionType });
});

test('keeps the end of a cable if its new start allows it, and otherwise selects the first one allowed', () => {
  const form = startImportCableForm(trunk, testWorkspace);
  expect(chooseType(form, 'FROM', 'Muffe', testWorkspace)).toEqual({ fromType: 'Muffe', fromId: 'Muffe-2' });
  expect(chooseType(form, 'FROM', 'KVz', testWorkspace)).toEqual({
    ...{ fromType: 'KVz', fromId: 'KVz-2' },
    ...{ toType: 'KVz', toId: 'KVz-2' },
  });
  expect(chooseType(form, 'TO', 'KVz', { ...testWorkspace, kvzs: [] })).toEqual({ toType: 'KVz', toId: '' });
});

test.each<[string, Partial<CableForm>, object | string]>([
  ['nothing', {}, { designLengthMeters: 420.5, microductDiameterMm: 14 }],
  ['decimals with a comma', { designLengthMeters: ' 421,25' }, { designLengthMeters: '421,25' }],
  ['three decimals', { designLengthMeters: '412,375' }, { designLengthMeters: '412,375' }],
  ['an ambiguous length', { designLengthMeters: '1.420' }, 'validation'],
  ['an empty text', { microductCount: ' ' }, { microductCount: '' }],
  ['letters', { designLengthMeters: '42O' }, 'validation'],
  ['a fraction of a duct', { microductCount: '2,5' }, 'validation'],
])('reads the measurements after the user has entered %s', (_, typed, sent) => {
  const action = build(trunk, typed);
  if (typeof sent === 'string') expect(action).toBe(sent);
  else expect(action).toMatchObject(sent);
});

test('keeps a measurement that is written in words when another field changes', () => {
  const cable = { ...trunk, designLengthMeters: 'ca. 240 ' };
  const saved = { designLengthMeters: 'ca. 240 ', cableColor: 'rot' };
  expect(build(cable, { cableColor: 'rot' })).toMatchObject(saved);
});

test.each<[string, Partial<CableForm>, object]>([
  [
    'a closure in a manhole',
    { newSide: 'TO', newNumber: ' M9 ', newAddress: ' Ulmenweg 3 ' },
    {
      ...{ fromId: 'PoP-2', toId: 'NEW' },
      createEndpoint: {
        ...{ side: 'TO', kind: 'Muffe', number: 'M9', address: 'Ulmenweg 3', city: 'Musterstadt' },
        schachtId: 'Schacht-2',
      },
    },
  ],
  [
    'a POP without a manhole',
    { newSide: 'FROM', newNumber: 'PoP-9' },
    {
      ...{ fromId: 'NEW', toId: 'Muffe-2' },
      createEndpoint: { side: 'FROM', kind: 'PoP', number: 'PoP-9', address: '', city: 'Musterstadt' },
    },
  ],
])('creates %s at an end of the cable', (_, typed, sent) => {
  expect(build(trunk, typed)).toEqual({ ...(build(trunk) as object), ...sent });
});

test('assigns a new object to the town that was entered with its address', () => {
  expect(
    build(trunk, { newSide: 'TO', newNumber: 'M9', newAddress: 'Dorfstr. 4, 54321 Neudorf' }),
  ).toMatchObject({
    createEndpoint: { address: 'Dorfstr. 4, 54321', city: 'Neudorf' },
  });
});

test('creates no object without a number', () => {
  const action = build(branch, { newSide: 'TO', newNumber: ' ', newAddress: 'Ulmenweg 3' });
  expect(action).toMatchObject({ toId: 'NEW' });
  expect(action).not.toHaveProperty('createEndpoint');
});
