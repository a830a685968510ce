import { describe, expect, it } from 'vitest';
import { ReferenceRecord } from '../../core/contracts/referenceData.ts';
import { beginReference, isReferenceComplete, offerFields, referenceContract } from './referenceForm.ts';

const region = { pageNumber: 2, x: 0.1, y: 0.2, width: 0.3, height: 0.4 };
const id = (digit: number) => `00000000-0000-4000-8000-00000000000${digit}`;

function begin(list: 'records' | 'coverage' | 'issues', record?: ReferenceRecord) {
  return beginReference({ list, record, objectType: 'CableConnection', locale: 'de-DE' });
}

function makeRecord(fields: object): ReferenceRecord {
  return ReferenceRecord.parse({ id: id(1), version: 3, status: 'OPEN', updatedAt: '', region, ...fields });
}

describe('the request to save a record', () => {
  const contract = referenceContract({ list: 'records', region, jobId: undefined, record: undefined });

  it('contains numbers for numeric fields, no empty fields, and each related name', () => {
    const rows = [
      { field: 'rezizCount', typed: '96' },
      { field: 'lengthMarkA', typed: '12,5' },
      { field: 'number', typed: '12a' },
      { field: 'address', typed: '  ' },
    ];
    const sent = contract.parse({ ...begin('records'), rows, related: 'A1; B2;; C 3 ' });
    expect(sent).toMatchObject({
      ...{ region, objectType: 'CableConnection', status: 'DRAFT', related: ['A1', 'B2', 'C 3'] },
      normalized: { rezizCount: 96, lengthMarkA: 12.5, number: '12a' },
    });
    expect(Object.keys(Object(sent).normalized)).toHaveLength(3);
  });

  it.each([
    ['CableConnection', 'rezizCount'],
    ['Evs', 'number'],
  ])('is invalid for a %s with a malformed %s', (objectType, field) => {
    const values = { ...begin('records'), objectType, rows: [{ field, typed: '12a' }] };
    expect(contract.safeParse(values).success).toBe(false);
  });
});

it('keeps the analysis of an existing issue, and the additional data of an unchanged observation', () => {
  const observed = { value: 'M9', entryId: id(4) };
  const texts = { reason: 'x', correction: 'y', code: 'WRONG_CABLE' };
  const record = makeRecord({ jobId: id(2), observed, expected: { value: 'M10' }, ...texts });
  const contract = referenceContract({ list: 'issues', region, jobId: id(3), record });
  const sent = contract.parse({ ...begin('issues', record), expected: 'M11', version: 3 });
  expect(sent).toMatchObject({ version: 3, jobId: id(2), observed, expected: { value: 'M11' } });
});

it('resets a confirmed area to a draft unless the user confirms again that it is complete', () => {
  const record = makeRecord({ status: 'CONFIRMED', objectType: 'Kvz', note: 'Blatt 1' });
  const contract = referenceContract({ list: 'coverage', region, jobId: undefined, record });
  const values = begin('coverage', record);
  expect(contract.parse(values)).toMatchObject({ status: 'DRAFT' });
  expect(contract.parse({ ...values, isExhaustive: true })).toMatchObject({ status: 'CONFIRMED' });
  expect(isReferenceComplete('coverage', { ...values, note: ' ' })).toBe(false);
});

it('offers each row the unused fields and its own field, even if that one is unknown', () => {
  const rows = ['number', 'former'].map((field) => ({ field, typed: '' }));
  expect(offerFields(rows)).not.toContain('number');
  expect(offerFields(rows, 'number')).toContain('number');
  expect(offerFields(rows, 'former')).toContain('former');
});
