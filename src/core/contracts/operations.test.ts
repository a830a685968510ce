import { describe, expect, it } from 'vitest';
import { z } from 'zod';
import { parseOperationWire } from './operations.ts';

const id = '6f9619ff-8b86-4011-b42d-00c04fc964ff';
const otherId = '7a9619ff-8b86-4011-b42d-00c04fc964ff';
const plan = { id, version: 2, signature: 's'.repeat(64) };
const envelope = {
  schemaVersion: 1,
  operationId: id,
  userId: id,
  projectId: id,
  objectId: id,
  baseVersion: 0,
  createdAt: '2024-05-01T12:34:56.789Z',
};
const photo = {
  taskId: id,
  scope: { type: 'GENERAL' },
  comment: '',
  capturedAt: '2024-05-01T12:34:56.000Z',
  timeSource: 'CAMERA',
  gps: null,
  mime: 'image/jpeg',
  byteSize: 1000,
  width: 640,
  height: 480,
  sha256: 'a'.repeat(64),
  watermarkVersion: 1,
};
const comment = (payload: object) => ({ text: 'Deckel klemmt', ...payload });

/** Returns the messages with which an operation is refused, or the path of a field if the issue has one. */
function faultsOf(operationType: string, objectType: string, payload: unknown, more: object = {}): string[] {
  try {
    parseOperationWire({ ...envelope, operationType, objectType, payload, ...more });
    return [];
  } catch (error) {
    if (!(error instanceof z.ZodError)) throw error;
    return [...new Set(error.issues.map((issue) => issue.path.join('.') || issue.message))];
  }
}

describe('parseOperationWire', () => {
  it.each<[string, string, object, object?]>([
    ['PHOTO_UPLOAD', 'Muffe', photo],
    ['PHOTO_DELETE', 'Pop', { photoId: id }],
    ['KVZ_CHECKLIST', 'Kvz', { code: 'PIPES', completed: false }],
    ['KVZ_CASSETTES', 'Kvz', { installed: 3, installedCassetteNumbers: [1, 2, 4] }],
    ['KVZ_READY', 'Kvz', { completed: true }],
    ['KVZ_LABEL', 'Kvz', { installed: true }],
    ['KVZ_LENGTH', 'Kvz', { length: null }],
    ['CABLE_MARKER', 'CableEnd', { marker: 12.5 }],
    ['CABLE_MARKER', 'CableEnd', { cableDrumId: null }],
    ['MUFFE_CHECKLIST', 'Muffe', { code: 'ENCLOSURE', completed: true }],
    ['MUFFE_CASSETTES', 'Muffe', { installedCassettes: 12 }],
    ['MUFFE_CASSETTES', 'Muffe', { installedCassettes: null }],
    ['MUFFE_DIRECTION', 'MuffeCableWork', { prepared: true }],
    ['POP_INSTALLATION', 'Pop', { completed: true }],
    ['SPLICE_START', 'SpliceAssignment', {}, { plan }],
    ['SPLICE_COMPLETE', 'SpliceAssignment', { completed: true }, { plan }],
    ['COMMENT', 'Kvz', comment({ itemCode: 'CASSETTES' })],
    ['COMMENT', 'Muffe', comment({ workId: id })],
    ['COMMENT', 'Pop', comment({ assignmentId: id }), { plan }],
    [
      'LEGACY_KVZ_CHECKLIST',
      'Kvz',
      { operationId: id, kvzId: id, code: 'CABLE', version: 0, completed: true },
    ],
  ])('accepts %s on %s (case %#)', (operationType, objectType, payload, more) => {
    expect(faultsOf(operationType, objectType, payload, more)).toEqual([]);
  });

  it.each([
    ['KVZ_LABEL', 'Muffe', { installed: true }, {}, ['Object type mismatch']],
    ['CABLE_MARKER', 'Kvz', { marker: 1 }, {}, ['Object type mismatch']],
    ['CABLE_MARKER', 'Kvz', { cableDrumId: id }, {}, ['objectType']],
    ['CABLE_MARKER', 'CableEnd', {}, {}, ['payload.marker']],
    ['MUFFE_CASSETTES', 'Kvz', { installedCassettes: 6 }, {}, ['objectType']],
    ['MUFFE_CASSETTES', 'Muffe', { installedCassettes: 8 }, {}, ['payload.installedCassettes']],
    ['KVZ_CHECKLIST', 'Kvz', { code: 'CASSETTES', completed: true }, {}, ['payload.code']],
    ['PHOTO_DELETE', 'CableEnd', { photoId: id }, {}, ['Invalid photo delete scope']],
    ['PHOTO_UPLOAD', 'Kvz', photo, { baseVersion: 1 }, ['Invalid photo operation scope']],
    ['PHOTO_UPLOAD', 'Kvz', photo, { dependsOn: [id] }, ['Invalid photo operation scope']],
    ['COMMENT', 'CableEnd', comment({}), {}, ['Comment object mismatch']],
    [
      'COMMENT',
      'CableEnd',
      comment({ itemCode: 'CABLE' }),
      {},
      ['Comment object mismatch', 'Invalid comment scope'],
    ],
    ['COMMENT', 'Kvz', comment({ itemCode: 'CABLE', workId: id }), {}, ['Invalid comment scope']],
    ['COMMENT', 'Muffe', comment({ itemCode: 'CABLE' }), {}, ['Invalid comment scope']],
    ['COMMENT', 'Pop', comment({ workId: id }), {}, ['Invalid comment scope']],
    ['COMMENT', 'Muffe', comment({ assignmentId: id }), {}, ['Invalid comment scope']],
    ['COMMENT', 'Kvz', comment({ assignmentId: id }), { plan }, ['Invalid comment scope']],
    ['COMMENT', 'Kvz', { text: '   ' }, {}, ['payload.text']],
    ['SPLICE_START', 'Muffe', {}, {}, ['Object type mismatch', 'Approved plan identity required']],
    ['SPLICE_START', 'SpliceAssignment', { completed: true }, { plan }, ['payload']],
    ['SPLICE_COMPLETE', 'SpliceAssignment', { completed: false }, { plan }, ['payload.completed']],
    ['SPLICE_START', 'SpliceAssignment', {}, { plan: { ...plan, signature: 's' } }, ['plan.signature']],
    [
      'LEGACY_KVZ_CHECKLIST',
      'Kvz',
      { operationId: id, kvzId: otherId, code: 'CABLE', version: 0, completed: true },
      {},
      ['Legacy operation identity mismatch'],
    ],
    ['KVZ_LABEL', 'Kvz', { installed: true }, { createdAt: '2024-05-01T12:34:56+02:00' }, ['createdAt']],
    ['KVZ_LABEL', 'Kvz', { installed: true }, { syncStatus: 'SYNCED' }, ['Unrecognized key: "syncStatus"']],
  ])('refuses %s on %s (case %#)', (operationType, objectType, payload, more, faults) => {
    expect(faultsOf(operationType, objectType, payload, more)).toEqual(faults);
  });

  it.each([null, 'COMMENT', {}, { ...envelope, operationType: 'constructor' }])(
    'throws a ZodError for %o',
    (record) => {
      expect(() => parseOperationWire(record)).toThrow(z.ZodError);
    },
  );

  it('accepts at most 1000 dependencies', () => {
    const waitFor = (count: number) => ({ dependsOn: Array(count).fill(id) });
    expect(faultsOf('KVZ_LABEL', 'Kvz', { installed: true }, waitFor(1000))).toEqual([]);
    expect(faultsOf('KVZ_LABEL', 'Kvz', { installed: true }, waitFor(1001))).toEqual(['dependsOn']);
  });

  it('returns the whole operation, with defaults added and texts trimmed', () => {
    const record = {
      ...envelope,
      operationType: 'COMMENT',
      objectType: 'Kvz',
      payload: { text: '  nass \n' },
    };
    expect(parseOperationWire(record)).toEqual({ ...record, dependsOn: [], payload: { text: 'nass' } });
  });
});
