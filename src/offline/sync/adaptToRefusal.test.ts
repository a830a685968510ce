import { expect, test } from 'vitest';
import { testId, testOperation } from '../testing/workFixtures.ts';
import { adaptToRefusal } from './adaptToRefusal.ts';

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
  ['says of which splice', { lastError: replaced, splice }, '', { ...whole, comment: pair }],
  [
    'keeps the remark',
    { lastError: replaced, splice },
    longest,
    { ...whole, comment: `${pair}: ${longest}` },
  ],
  [
    'cuts no long remark',
    { lastError: replaced, splice },
    `${longest}x`,
    { ...whole, comment: `${longest}x` },
  ],
  ['from an older build', { lastError: replaced }, 'Nass', { ...whole, comment: 'Nass' }],
  ['refused for another reason', { lastError: 'PHOTO_SCOPE_INVALID', splice }, '', {}],
  [
    'of a direction whose cable was replaced',
    { lastError: 'PHOTO_SCOPE_INVALID', cable },
    'Nass',
    { ...whole, comment: 'VK 2: Nass' },
    ofDirection,
  ],
])('a photo of work: %s', (_, state, comment, changed, scope: object = {}) => {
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
