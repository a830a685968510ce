import { expect, it } from 'vitest';
import { canonicalJson } from './canonicalJson.ts';

it('gives one text for one value', () => {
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

it('orders names as a dictionary does, whatever the case and the length', () => {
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

it('writes what JSON can write and nothing else', () => {
  const value = { 'quo"te': 'line\nend', one: 1e21, small: 0.1, no: false, none: [undefined, null] };
  expect(JSON.parse(canonicalJson(value))).toEqual(JSON.parse(JSON.stringify(value)));
});
