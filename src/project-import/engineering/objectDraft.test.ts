/*
 * Checks which metadata update results from an edit of a stored object, mostly how a changed field
 * is written back into an address that is a single line of text. Each address case goes the whole
 * way: the object is read into fields, some fields are changed, and the draft is built from the
 * object and the fields together. Further cases cover the members sent for each kind and the
 * object that the editor starts with.
 */
import { expect, test } from 'vitest';
import { draftObject, type ObjectFields, type ObjectKind, objectOf, readObject } from './objectDraft.ts';
import { testGroup } from './reviewFixtures.ts';

const cabinet = { id: 'KVz-2', label: 'KVz 201', address: '', city: 'Ort', type: 'Gr. 1', note: '' };

/**
 * The changes are laid over the fields as read, so a field that a case doesn't name equals its
 * stored value and counts as untouched.
 */
function draft(address: string, change: Partial<ObjectFields>, kind: ObjectKind = 'KVZ') {
  const object = { ...cabinet, address };
  return draftObject(kind, object, { ...readObject(object), ...change });
}

// The city is expected to stay "Ort" unless a case names another. In "Straße 101 8", the stored
// name itself ends in a number, so the 102 of the new street stays in the name and the untouched
// house number 8 follows it. "Altort" stays in the address because it differs from the stored city
// and no address field has changed.
test.each<[read: string, change: Partial<ObjectFields>, sent: string, city?: string]>([
  ['Lindenweg 8a, 12345 Ort', {}, 'Lindenweg 8a, 12345'],
  ['Lindenweg 8a, 12345 Altort', { note: 'Schlüssel' }, 'Lindenweg 8a, 12345 Altort'],
  ['Lindenweg 8a,12345  Ort', { city: 'Neu Ort' }, 'Lindenweg 8a, 12345', 'Neu Ort'],
  ['Lindenweg 8a, 12345 Ort', { city: '' }, 'Lindenweg 8a, 12345', ''],
  ['Lindenweg 8a, Ort', { city: 'Neuort' }, 'Lindenweg 8a', 'Neuort'],
  ['Hauptstr. 5, Hinterhaus, 12345 Ort', { note: 'Schlüssel' }, 'Hauptstr. 5, Hinterhaus, 12345 Ort'],
  ['Hauptstr. 5, Hinterhaus, 12345 Ort', { houseNumber: '7' }, 'Hauptstr. 7, Hinterhaus, 12345'],
  ['Hauptstr. 5, Hinterhaus', { postalCode: '12345' }, 'Hauptstr. 5, Hinterhaus, 12345'],
  ['Lindenweg 12 a', { houseNumber: '12-14 ' }, 'Lindenweg 12-14'],
  ['Lindenweg 8', { houseNumber: '' }, 'Lindenweg'],
  ['12345', { street: 'Ahornweg', houseNumber: '1' }, 'Ahornweg 1, 12345'],
  ['Lindenweg, 8a', { houseNumber: '9' }, 'Lindenweg 9'],
  ['Lindenweg 8a\n12345 Ort', { postalCode: '12346' }, 'Lindenweg 8a, 12346'],
  ['Lindenweg 8', { street: 'Hof, Hinterhaus' }, 'Hof 8, Hinterhaus'],
  // The user enters a whole address as the street, while the other fields contain values as well.
  ['Lindenweg 8', { street: 'Ahornweg 8, 12345 Ort', postalCode: '12345' }, 'Ahornweg 8, 12345'],
  ['Lindenweg 8a, 12345 Ort', { street: 'Ahornweg 3, 54321 Neuort' }, 'Ahornweg 3, 54321', 'Neuort'],
  ['Straße 101 8', { street: 'Straße 102' }, 'Straße 102 8'],
  ['', { street: 'Ahornweg', postalCode: '12345', city: '12345 Ort' }, 'Ahornweg, 12345'],
  ['Lindenweg 8, 12345 Ort', { city: '54321 Neuort' }, 'Lindenweg 8, 54321', 'Neuort'],
])('turns the address "%s" with the changes %j into "%s"', (read, change, address, city = 'Ort') => {
  expect(draft(read, change)).toMatchObject({ address, city });
});

// With an empty city, "Ort" is recognised as the town because it is the only other part and has no
// digits. Changing just the note leaves the address and the empty city as stored, while a new
// house number rewrites the address and moves the town into the city.
test.each<[change: Partial<ObjectFields>, address: string, city: string]>([
  [{ note: 'Schlüssel' }, 'Lindenweg 8a, Ort', ''],
  [{ city: 'Neuort' }, 'Lindenweg 8a', 'Neuort'],
  [{ houseNumber: '9' }, 'Lindenweg 9', 'Ort'],
])(
  'for a town that only the address contains, turns the changes %j into the address "%s" and the city "%s"',
  (change, address, city) => {
    const object = { ...cabinet, address: 'Lindenweg 8a, Ort', city: '' };
    expect(readObject(object).city).toBe('Ort');
    expect(draftObject('KVZ', object, { ...readObject(object), ...change })).toMatchObject({ address, city });
  },
);

test('sends only the fields that the kind of object has', () => {
  // The first three keys are the kind of action, the kind of object and the id. The blank number
  // has to be left out, or it would appear as the fourth key.
  const members = (kind: ObjectKind) => Object.keys(draft('Lindenweg 8', { number: ' ' }, kind)).slice(3);
  expect(members('KVZ')).toEqual(['address', 'city', 'type', 'note']);
  expect(members('SCHACHT')).toEqual(['address', 'city', 'note']);
  expect(members('MUFFE')).toEqual(['type', 'note']);
  expect(members('CABLE')).toEqual(['type', 'note']);
});

test('opens the editor of objects with the object of the task if it can be changed there', () => {
  const about = (kind: string) => objectOf({ ...testGroup, objectRef: { kind, id: 'x', label: '' } });
  expect(about('SCHACHT')).toEqual({ kind: 'SCHACHT', id: 'x' });
  expect(about('EVS')).toEqual({ kind: 'KVZ' });
});
