import { expect, it } from 'vitest';
import { z } from 'zod';
import { looseNullish, looseOptional, numberOrZero } from './answerFields.ts';
import { readAnswer, readListing } from './readAnswer.ts';

const Person = z.object({ id: z.string(), phone: z.string().optional() });
const Cable = z.object({
  id: z.string(),
  length: z.number().nullable(),
  tubes: z.int(),
  role: z.enum(['TRUNK', 'BRANCH']).optional(),
  layer: Person.nullish(),
  plan: z.strictObject({ version: z.int() }).optional(),
});
const cable = { id: 'c', length: 12.5, tubes: 6 };

it.each<[string, unknown, unknown]>([
  ['null for optional fields', { ...cable, role: null, plan: null }, cable],
  ['a missing value of a nullable field', { id: 'c', tubes: 6 }, { ...cable, length: null }],
  ['numbers as text', { ...cable, length: '12.5', tubes: '6' }, cable],
  ['unknown fields', { ...cable, plan: { version: 1, origin: 'x' } }, { ...cable, plan: { version: 1 } }],
  [
    'several deviations in nested records',
    { ...cable, length: '12.5', layer: { id: 'p', phone: null }, plan: { version: '2', by: null } },
    { ...cable, layer: { id: 'p' }, plan: { version: 2 } },
  ],
])('readAnswer corrects %s', (_what, answer, read) => {
  const sent = structuredClone(answer);
  expect(readAnswer(Cable, answer)).toEqual(read);
  expect(answer).toEqual(sent);
});

it.each<[string, unknown]>([
  ['a missing required field', { length: 1, tubes: 6 }],
  ['a text instead of a number', { ...cable, tubes: 'six' }],
  ['an empty text instead of a number', { ...cable, length: '' }],
  ['a fraction instead of an integer', { ...cable, tubes: '6.5' }],
  ['a hexadecimal number', { ...cable, tubes: '0x10' }],
])('readAnswer refuses %s', (_what, answer) => {
  expect(() => readAnswer(Cable, answer)).toThrow(z.ZodError);
});

it('readAnswer corrects a value that fits one variant of a union', () => {
  const Place = z.union([z.object({ street: z.string(), number: z.string().optional() }), z.string()]);
  expect(readAnswer(Place, { street: 'Am Bach', number: null })).toEqual({ street: 'Am Bach' });
  expect(readAnswer(Place, 'Am Bach 2')).toBe('Am Bach 2');
});

it('readAnswer converts numbers sent as text in literals, unions and arrays', () => {
  const Place = z.object({
    cassette: z.union([z.literal(1), z.literal(2)]),
    size: z.literal([6, 12]).nullable(),
    tubes: z.array(z.int()),
    marker: z.union([z.boolean(), z.literal('NONE'), z.number()]),
  });
  const place = { cassette: 2, size: 12, tubes: [3, 4], marker: 7.5 };
  expect(readAnswer(Place, { cassette: '2', size: '12', tubes: ['3', '4'], marker: '7.5' })).toEqual(place);
  expect(readAnswer(Place, { ...place, marker: 'NONE' }).marker).toBe('NONE');
  expect(() => readAnswer(Place, { ...place, cassette: '3' })).toThrow(z.ZodError);
});

it('readAnswer keeps a text that is not a number', () => {
  const Slot = z.object({ cassette: z.literal([1, 2]), note: z.string().optional() });
  const Named = z.object({ cassette: z.string(), note: z.string().optional() });
  const named = { cassette: 'C2', note: null };
  expect(readAnswer(z.union([Slot, Named]), named)).toEqual({ cassette: 'C2' });
});

it('readListing skips malformed rows and counts them', () => {
  const Page = z.object({ items: z.array(Cable), notes: z.array(z.string()), total: z.number() });
  const rows = [cable, { id: 'odd' }, null, { ...cable, id: 'd', length: '3' }];
  const { data, leftOut } = readListing(Page, { items: rows, total: '4', notes: ['a'] });
  expect(data).toEqual({ items: [cable, { ...cable, id: 'd', length: 3 }], total: 4, notes: ['a'] });
  expect(leftOut).toBe(2);
  expect(() => readListing(Page, { items: rows, total: 4, notes: [1] })).toThrow(z.ZodError);
  expect(readListing(Page, { items: [cable], total: 1, notes: [] }).leftOut).toBe(0);
});

it('readListing skips only the innermost malformed row', () => {
  const Team = z.object({ name: z.string(), people: z.array(Person) });
  const Company = z.object({ teams: z.array(Team), stock: z.object({ cables: z.array(Cable) }) });
  const people = [{ id: 'p' }, { id: null }, { id: 'q' }];
  const answer = {
    teams: [{ people: [] }, { name: 'A', people }],
    stock: { cables: [{ id: 'odd' }, cable, null] },
  };
  const { data, leftOut } = readListing(Company, answer, ['teams', 'teams.people', 'stock.cables']);
  expect(data).toEqual({
    teams: [{ name: 'A', people: [{ id: 'p' }, { id: 'q' }] }],
    stock: { cables: [cable] },
  });
  expect(leftOut).toBe(4);
  expect(readListing(Company, { ...answer, stock: { cables: [] } }, ['teams']).data.teams).toEqual([]);
  expect(() => readListing(Company, answer, ['teams', 'cables'])).toThrow(z.ZodError);
});

it('readAnswer corrects a nested record if possible, and drops it otherwise', () => {
  const Shown = z.object({ layer: looseOptional(Person), last: looseNullish(Person), count: numberOrZero });
  const person = { id: 'p', phone: null };
  expect(readAnswer(Shown, { layer: person, last: person, count: '7' })).toEqual({
    layer: { id: 'p' },
    last: { id: 'p' },
    count: 7,
  });
  expect(readAnswer(Shown, { layer: { phone: 1 }, last: 'nobody' })).toEqual({ last: null, count: 0 });
});
