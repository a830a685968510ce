import { expect, it } from 'vitest';
import {
  beginAfterSave,
  changeDraft,
  followRecord,
  hasInput,
  isMoved,
  isOutdated,
  markAsSent,
  takeRecord,
} from './formDraft.ts';

const values = { marker: '20', label: true, drum: 'T1' };
const opened = { values, version: 4 };
const draft = changeDraft(undefined, opened, { marker: '21' });

it.each([
  ['only the record’s version has increased', opened, { values, version: 9 }, 9],
  ['a colleague has changed another value', opened, { values: { ...values, drum: 'T2' }, version: 5 }, 4],
  ['a colleague has changed the same value', opened, { values: { ...values, marker: '19' }, version: 5 }, 4],
  [
    'an older answer arrives late',
    { values, version: 6 },
    { values: { ...values, marker: '18' }, version: 5 },
    6,
  ],
])('bases the input on the right version if %s', (_what, base, record, version) => {
  const typed = changeDraft(undefined, base, { marker: '21' });
  expect(followRecord(typed, record)).toMatchObject({ base: { version }, typed: { marker: '21' } });
});

it('recognizes the values that it has sent, even if the answer was lost and only some were stored', () => {
  const sent = markAsSent(changeDraft(draft, opened, { drum: '' }), { ...values, marker: '21', drum: '' });
  const halfStored = { values: { ...values, marker: '21' }, version: 5 };
  expect(isOutdated(sent, halfStored)).toBe(false);
  expect(followRecord(sent, halfStored)).toMatchObject({ base: { version: 5 } });
  expect(hasInput(followRecord(sent, halfStored))).toBe(true);
  expect(followRecord(sent, { values: { ...values, marker: '21', drum: '' }, version: 6 })).toBeUndefined();
});

it('accepts new initial values of a new record, but doesn’t replace a changed record without a version', () => {
  const first = { values, version: undefined };
  const next = { ...values, drum: 'T2' };
  const creation = changeDraft(undefined, first, { marker: '21' });
  expect(followRecord(creation, { values: next, version: undefined })?.base.values.drum).toBe('T2');

  const change = changeDraft(undefined, { values, version: 'none' }, { marker: '21' });
  expect(isOutdated(change, { values: next, version: 'none' })).toBe(true);
});

it('keeps the input at its place if the record is moved, even if the version stays the same', () => {
  const [here, there] = ['KVz 1', 'KVz 2'].map((place) => ({ ...opened, place }));
  if (!here || !there) throw new Error();
  const typed = changeDraft(undefined, here, { marker: '21' });
  expect(followRecord(typed, there)).toBe(typed);
  // The user has loaded the moved record, which is then moved again.
  const continued = takeRecord(typed, there);
  expect([isMoved(continued, there), isMoved(followRecord(continued, here), here)]).toEqual([false, true]);
  const saved = changeDraft(beginAfterSave(values, here), here, { marker: '22' });
  expect(isMoved(saved, here)).toBe(false);
});

it('continues from the record’s version after a save that didn’t increment it', () => {
  const saved = beginAfterSave(values, opened);
  const typed = changeDraft(saved, opened, { marker: '21' });
  expect(followRecord(typed, opened)).toMatchObject({ base: { version: 4 }, typed: { marker: '21' } });
  const old = { values: { ...values, drum: 'T0' }, version: 4 };
  expect(followRecord(typed, old)).toMatchObject({ base: { version: 5 } });
});
