import { expect, test } from 'vitest';
import { testId, testOperation } from '../testing/workFixtures.ts';
import { adaptToRefusal, canOutliveWork } from './adaptToRefusal.ts';

const splicePhoto = {
  taskId: testId('splice'),
  scope: { type: 'SPLICE', assignmentId: testId('splice'), planId: testId('plan') },
  comment: '',
  capturedAt: null,
  timeSource: 'GALLERY',
  gps: null,
  mime: 'image/jpeg',
  byteSize: 1,
  width: 1,
  height: 1,
  sha256: '0'.repeat(64),
  watermarkVersion: 0,
} as const;
const pair = 'HK 1 · HK-Bd 3 → VK 2 · Bd 5';
const splice = { objectId: testId('M1'), pair };
const replaced = 'PHOTO_WORK_CHANGED';
const whole = { taskId: testId('M1'), scope: { type: 'GENERAL' } };
const longest = 'x'.repeat(1000 - pair.length - 2);

const ofDirection = { scope: { type: 'MUFFE_DIRECTION', workId: testId('dir') }, taskId: testId('dir') };
const cable = { name: 'VK 2', objectIds: [testId('M1')], besideIds: [] };

test.each([
  ['names its splice', { lastError: replaced, splice }, '', { ...whole, comment: pair }],
  [
    'keeps its comment behind the splice’s name',
    { lastError: replaced, splice },
    longest,
    { ...whole, comment: `${pair}: ${longest}` },
  ],
  [
    'keeps a long comment complete, without the splice’s name',
    { lastError: replaced, splice },
    `${longest}x`,
    { ...whole, comment: `${longest}x` },
  ],
  [
    'moves to the closure without a name if an older build queued it',
    { lastError: replaced },
    'Nass',
    { ...whole, comment: 'Nass' },
  ],
  ['changes nothing after another refusal', { lastError: 'PHOTO_SCOPE_INVALID', splice }, '', {}],
  [
    'names the replaced cable of its direction',
    { lastError: 'PHOTO_SCOPE_INVALID', cable },
    'Nass',
    { ...whole, comment: 'VK 2: Nass' },
    ofDirection,
  ],
])('the retry of a refused photo %s', (_, state, comment, changed, scope: object = {}) => {
  const payload = { ...splicePhoto, ...scope, comment };
  const wire = {
    operationType: 'PHOTO_UPLOAD',
    objectType: 'Muffe',
    objectId: testId('M1'),
    payload,
  } as const;
  const operation = testOperation(1, wire, { syncStatus: 'CONFLICT', ...state });
  expect(adaptToRefusal(operation)).toEqual({ ...operation.wire, payload: { ...payload, ...changed } });
});

const plan = { id: testId('plan'), version: 1, signature: 's'.repeat(64) };
const ofSplice = { assignmentId: testId('splice') };
const planChanged = { lastError: 'OFFLINE_PLAN_CHANGED', splice };
const longestText = 'x'.repeat(4000 - pair.length - 2);

test.each([
  ['names its splice', planChanged, ofSplice, 'Nass', { text: `${pair}: Nass` }],
  [
    'names its cable',
    { lastError: 'NOT_FOUND', cable },
    { workId: testId('dir') },
    'Nass',
    { text: 'VK 2: Nass' },
  ],
  ['keeps a long text complete', planChanged, ofSplice, longestText, { text: `${pair}: ${longestText}` }],
  ['changes nothing if the text would become too long', planChanged, ofSplice, `${longestText}x`, undefined],
  ['changes nothing if it is about the whole closure', { lastError: 'NOT_FOUND' }, {}, 'Nass', undefined],
  [
    'changes nothing after another refusal',
    { lastError: 'VALIDATION_ERROR', splice },
    ofSplice,
    'Nass',
    undefined,
  ],
])('the retry of a refused comment %s', (_, state, scope, text, payload) => {
  const comment = { operationType: 'COMMENT', objectType: 'Muffe', objectId: testId('M1') } as const;
  const wire = { ...comment, payload: { text, ...scope }, plan };
  const operation = testOperation(1, wire, { syncStatus: 'CONFLICT', ...state });
  expect(canOutliveWork(operation)).toBe(payload !== undefined);
  const { plan: _gone, ...lasting } = operation.wire;
  const sent = adaptToRefusal(operation);
  expect(sent).toEqual(payload ? { ...lasting, payload } : operation.wire);
  // A second retry finds nothing left to adapt.
  const again = { ...operation, wire: sent, lastError: null };
  expect(adaptToRefusal(again)).toEqual(sent);
});
