import { expect, test } from 'vitest';
import { testAssignment, testId, testObject } from '../offline/testing/workFixtures.ts';
import { findRequestedScope } from './photoRequest.ts';
import { photoScopes, splicePhotoScope } from './photoScopes.ts';

const plan = { id: testId('plan'), version: 1, signature: 's'.repeat(64) };
const splice = testAssignment('splice', {
  sourceCable: 'HK 1',
  sourceTube: 3,
  evs: 2,
  offline: { objectId: testId('pop'), plan },
});
const spliceScope = { type: 'SPLICE', assignmentId: splice.id, planId: plan.id };
const pipes = { id: testId('pipes'), item: { code: 'PIPES' }, completed: false, version: 0 };
const cassettes = { item: { id: testId('cass'), code: 'CASSETTES' }, completed: false, version: 0 };
const direction = { id: testId('work'), connection: { cableDesignation: 'K7' }, prepared: false, version: 0 };

test('offers the checklist of a cabinet, including the cassettes, but no splices', () => {
  const choices = photoScopes(
    'Kvz',
    { checklist: [pipes, cassettes] },
    testObject('kvz', { assignments: [splice] }),
    [],
  );
  expect(choices.map(({ scope }) => scope)).toEqual([
    { type: 'GENERAL' },
    { type: 'KVZ_CHECKLIST', itemId: testId('pipes'), code: 'PIPES' },
    { type: 'KVZ_CHECKLIST', itemId: testId('cass'), code: 'CASSETTES' },
  ]);
});

test('offers the directions of a closure, the installation of a POP, and the splices of both', () => {
  const work = testObject('muffe', { assignments: [splice, testAssignment('unplanned')] });
  const muffe = photoScopes('Muffe', { works: [direction] }, work, []);
  expect(muffe.slice(1)).toEqual([
    { scope: { type: 'MUFFE_DIRECTION', workId: direction.id }, caption: 'K7' },
    { scope: spliceScope, caption: 'HK 1 HK-Bd 3 → EVS 2' },
  ]);
  expect(photoScopes('Pop', {}, work, []).map(({ scope }) => scope.type)).toEqual([
    'GENERAL',
    'POP_INSTALLATION',
    'SPLICE',
  ]);
});

test('finds the work of a photo button among the offered scopes', () => {
  const work = testObject('muffe', { assignments: [splice] });
  const kvz = photoScopes('Kvz', { checklist: [pipes, cassettes] }, work, []);
  const muffe = photoScopes('Muffe', {}, work, []);
  const scope = splicePhotoScope(splice);
  expect(findRequestedScope({ type: 'KVZ_CHECKLIST', code: 'CASSETTES' }, kvz)).toBe(kvz[2]?.scope);
  expect(findRequestedScope({ type: 'KVZ_CHECKLIST', code: 'CABLE' }, kvz)).toBeUndefined();
  expect(scope && findRequestedScope({ scope }, muffe)).toEqual(spliceScope);
});
