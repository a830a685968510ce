import { expect, test } from 'vitest';
import { draftObject, type ObjectFields, type ObjectKind, objectOf, readObject } from './objectDraft.ts';
import { testGroup } from './testReview.ts';

const cabinet = { id: 'KVz-2', label: 'KVz 201', address: '', city: 'Ort', type: 'Gr. 1', note: '' };

function draft(address: string, change: Partial<ObjectFields>, kind: ObjectKind = 'KVZ') {
  const object = { ...cabinet, address };
  return draftObject(kind, object, { ...readObject(object), ...change });
}

test.each<[read: string, change: Partial<ObjectFields>, sent: string]>([
  ['Lindenweg 8a, 12345 Ort', {}, 'Lindenweg 8a, 12345'],
  ['Lindenweg 8a,12345  Ort', { city: 'Neuort' }, 'Lindenweg 8a, 12345'],
  ['Lindenweg 8a, 12345 Ort', { city: '' }, 'Lindenweg 8a, 12345 Ort'],
  ['Lindenweg 8a, Ort', {}, 'Lindenweg 8a'],
  [
    'Hauptstr. 5, Hinterhaus, 12345 Ort',
    { note: 'Schlüssel beim Hausmeister' },
    'Hauptstr. 5, Hinterhaus, 12345 Ort',
  ],
  ['Hauptstr. 5, Hinterhaus', {}, 'Hauptstr. 5, Hinterhaus'],
  ['Hauptstr. 5, 12345 Ort, Hinterhaus', {}, 'Hauptstr. 5, 12345 Ort, Hinterhaus'],
  ['Lindenweg 8, 12345 Ort', { houseNumber: '9 ' }, 'Lindenweg 9, 12345'],
  ['', { street: 'Ahornweg', houseNumber: '1' }, 'Ahornweg 1'],
])('of "%s" with %j it sends "%s"', (read, change, sent) => {
  expect(draft(read, change)).toMatchObject({ address: sent });
});

test('sends only what the kind of object has', () => {
  const members = (kind: ObjectKind) => Object.keys(draft('Lindenweg 8', { number: ' ' }, kind)).slice(3);
  expect(members('KVZ')).toEqual(['address', 'city', 'type', 'note']);
  expect(members('SCHACHT')).toEqual(['address', 'city', 'note']);
  expect(members('MUFFE')).toEqual(['type', 'note']);
  expect(members('CABLE')).toEqual(['type', 'note']);
});

test('begins with the object of its task, if it can change it', () => {
  const about = (kind: string) => objectOf({ ...testGroup, objectRef: { kind, id: 'x', label: '' } });
  expect(about('SCHACHT')).toEqual({ kind: 'SCHACHT', id: 'x' });
  expect(about('EVS')).toEqual({ kind: 'KVZ' });
});
