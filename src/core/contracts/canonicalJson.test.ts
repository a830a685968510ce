import { expect, it } from 'vitest';
import { canonicalJson } from './canonicalJson.ts';

it('serializes equal values to the same text, whatever the order of their members', () => {
  const written = {
    operationType: 'COMMENT',
    objectType: 'Kvz',
    objectId: 'a',
    plan: undefined,
    payload: { b: [2, 1], a: null },
  };
  const read = {
    payload: { a: null, b: [2, 1] },
    objectId: 'a',
    objectType: 'Kvz',
    operationType: 'COMMENT',
  };
  const text = '{"objectId":"a","objectType":"Kvz","operationType":"COMMENT","payload":{"a":null,"b":[2,1]}}';
  expect(canonicalJson(written)).toBe(text);
  expect(canonicalJson(read)).toBe(text);
  expect(canonicalJson([1, 2])).not.toBe(canonicalJson([2, 1]));
});

it('orders names alphabetically, regardless of their case and length', () => {
  const names = ['kvzId', 'userId', 'version', 'kvz', 'Zone', 'kvZone', 'a10', 'a2', 'B'];
  const text = canonicalJson(Object.fromEntries(names.map((name) => [name, 1])));
  expect(Object.keys(JSON.parse(text))).toEqual([
    'a10',
    'a2',
    'B',
    'kvz',
    'kvzId',
    'kvZone',
    'userId',
    'version',
    'Zone',
  ]);
});

it('writes the same values as JSON.stringify', () => {
  const value = { 'quo"te': 'line\nend', one: 1e21, small: 0.1, no: false, none: [undefined, null] };
  expect(JSON.parse(canonicalJson(value))).toEqual(JSON.parse(JSON.stringify(value)));
});
