import { z } from 'zod';
import { KvzChecklistCode, MuffeChecklistCode, OfflineKvzChecklistCode } from './enumerations.ts';
import { text, trimmedText, utcTimestamp, uuid, Version } from './fields.ts';
import { lazySchema } from './lazySchema.ts';
import { PhotoMetadata } from './photos.ts';

export const OperationObjectType = lazySchema(() =>
  z.enum(['Kvz', 'Muffe', 'Pop', 'CableEnd', 'MuffeCableWork', 'SpliceAssignment']),
);
export type OperationObjectType = z.infer<typeof OperationObjectType>;

/** The approved splice plan that an operation is based on, as identified in the offline package. */
export const OperationPlan = lazySchema(() =>
  z.strictObject({ id: uuid, version: Version, signature: text(64, 64) }),
);
export type OperationPlan = z.infer<typeof OperationPlan>;

/** The fields that all operations share. */
export const OperationEnvelope = lazySchema(() =>
  z.strictObject({
    schemaVersion: z.literal(1),
    operationId: uuid,
    userId: uuid,
    projectId: uuid,
    objectId: uuid,
    objectType: OperationObjectType,
    baseVersion: Version,
    createdAt: utcTimestamp,
    /** Operations that the server must apply first. */
    dependsOn: z.array(uuid).max(1000).default([]),
    plan: OperationPlan.optional(),
  }),
);
export type OperationEnvelope = z.infer<typeof OperationEnvelope>;

const metres = lazySchema(() => z.number().min(0).max(1e9).nullable());
const cassetteNumber = lazySchema(() => z.int().min(1).max(10_000));
const done = lazySchema(() => z.strictObject({ completed: z.boolean() }));

// Each contract is lazy, since the application needs none of them at startup unless it opens on field work.
const operations = {
  PHOTO_UPLOAD: lazySchema(() => operation('PHOTO_UPLOAD', PhotoMetadata)),
  PHOTO_DELETE: lazySchema(() => operation('PHOTO_DELETE', z.strictObject({ photoId: uuid }))),
  KVZ_CHECKLIST: lazySchema(() => operation('KVZ_CHECKLIST', done.extend({ code: OfflineKvzChecklistCode }))),
  KVZ_CASSETTES: lazySchema(() =>
    operation(
      'KVZ_CASSETTES',
      z.strictObject({
        installed: z.int().min(0).max(10_000),
        installedCassetteNumbers: z.array(cassetteNumber).max(10_000).optional(),
      }),
    ),
  ),
  /** No longer created, but older queues may still contain it. */
  KVZ_READY: lazySchema(() => operation('KVZ_READY', done)),
  KVZ_LABEL: lazySchema(() => operation('KVZ_LABEL', z.strictObject({ installed: z.boolean() }))),
  KVZ_LENGTH: lazySchema(() => operation('KVZ_LENGTH', z.strictObject({ length: metres }))),
  CABLE_MARKER: lazySchema(() =>
    operation(
      'CABLE_MARKER',
      z.strictObject({ marker: metres, physicalLabelInstalled: z.boolean().optional() }),
    ),
  ),
  MUFFE_CHECKLIST: lazySchema(() => operation('MUFFE_CHECKLIST', done.extend({ code: MuffeChecklistCode }))),
  MUFFE_CASSETTES: lazySchema(() =>
    operation(
      'MUFFE_CASSETTES',
      z.strictObject({ installedCassettes: z.literal([6, 12]).nullable() }),
    ).extend({ objectType: z.literal('Muffe') }),
  ),
  MUFFE_DIRECTION: lazySchema(() => operation('MUFFE_DIRECTION', z.strictObject({ prepared: z.boolean() }))),
  POP_INSTALLATION: lazySchema(() => operation('POP_INSTALLATION', done)),
  SPLICE_START: lazySchema(() => operation('SPLICE_START', z.strictObject({}))),
  SPLICE_COMPLETE: lazySchema(() =>
    operation('SPLICE_COMPLETE', z.strictObject({ completed: z.literal(true) })),
  ),
  COMMENT: lazySchema(() =>
    operation(
      'COMMENT',
      z.strictObject({
        text: trimmedText(1, 4000),
        itemCode: KvzChecklistCode.optional(),
        checklistCode: MuffeChecklistCode.optional(),
        workId: uuid.optional(),
        assignmentId: uuid.optional(),
      }),
    ),
  ),
  /** A checklist item from the queue of an older version. */
  LEGACY_KVZ_CHECKLIST: lazySchema(() =>
    operation(
      'LEGACY_KVZ_CHECKLIST',
      done.extend({ operationId: uuid, kvzId: uuid, code: OfflineKvzChecklistCode, version: Version }),
    ),
  ),
};

/** A marker that also sets or clears the drum that the cable was laid from. */
const drumMarker = lazySchema(() =>
  operation(
    'CABLE_MARKER',
    z.strictObject({
      marker: metres.optional(),
      physicalLabelInstalled: z.boolean().optional(),
      cableDrumId: uuid.nullable(),
    }),
  ).extend({ objectType: z.literal('CableEnd') }),
);

type OperationSchema = (typeof operations)[keyof typeof operations] | typeof drumMarker;

/** A change recorded in the field, in the form in which it is queued and sent to the server. */
export type OperationWire = z.infer<OperationSchema>;
export type OperationType = OperationWire['operationType'];
/** The two steps of a splice that crews record. */
export type SpliceOperationType = Extract<OperationType, `SPLICE_${string}`>;
export type OperationPayload<Type extends OperationType> = Extract<
  OperationWire,
  { operationType: Type }
>['payload'];

/** Validates an operation. Used whenever one is created, queued, read or received. Throws a `ZodError`. */
export function parseOperationWire(record: unknown): OperationWire {
  const wire = chooseSchema(record).parse(record);
  const faults = checkOperationScope(wire);
  if (faults.length === 0) return wire;
  throw new z.ZodRealError(faults.map((message) => ({ code: 'custom', path: [], message, input: record })));
}

const schemas: ReadonlyMap<unknown, OperationSchema> = new Map(Object.entries(operations));
const unknownOperation = lazySchema(() =>
  OperationEnvelope.extend({ operationType: z.never(), payload: z.never() }),
);

function chooseSchema(record: unknown): z.ZodType<OperationWire> {
  if (!isRecord(record)) return unknownOperation;
  const { operationType, payload } = record;
  const hasDrum = operationType === 'CABLE_MARKER' && isRecord(payload) && 'cableDrumId' in payload;
  return hasDrum ? drumMarker : (schemas.get(operationType) ?? unknownOperation);
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}

/** Checks whether an operation may refer to its object. Returns the messages of the violated rules. */
export function checkOperationScope(wire: OperationWire): string[] {
  const rules: [isKept: boolean, message: string][] = [
    [(objectTypes[wire.operationType] ?? wire.objectType) === wire.objectType, 'Object type mismatch'],
    ...scopeRules(wire),
  ];
  return rules.filter(([isKept]) => !isKept).map(([, message]) => message);
}

/** Undefined if `scopeRules` allows several types. */
const objectTypes: Readonly<Record<OperationType, OperationObjectType | undefined>> = {
  PHOTO_UPLOAD: undefined,
  PHOTO_DELETE: undefined,
  KVZ_CHECKLIST: 'Kvz',
  KVZ_CASSETTES: 'Kvz',
  KVZ_READY: 'Kvz',
  KVZ_LABEL: 'Kvz',
  KVZ_LENGTH: 'Kvz',
  LEGACY_KVZ_CHECKLIST: 'Kvz',
  CABLE_MARKER: 'CableEnd',
  MUFFE_CHECKLIST: 'Muffe',
  MUFFE_CASSETTES: 'Muffe',
  MUFFE_DIRECTION: 'MuffeCableWork',
  POP_INSTALLATION: 'Pop',
  SPLICE_START: 'SpliceAssignment',
  SPLICE_COMPLETE: 'SpliceAssignment',
  COMMENT: undefined,
};

function scopeRules(wire: OperationWire): [isKept: boolean, message: string][] {
  const isOnWorkObject = ['Kvz', 'Muffe', 'Pop'].includes(wire.objectType);
  switch (wire.operationType) {
    case 'PHOTO_DELETE':
      return [[isOnWorkObject, 'Invalid photo delete scope']];
    case 'PHOTO_UPLOAD': {
      const isFirst = wire.baseVersion === 0 && wire.dependsOn.length === 0;
      return [[isOnWorkObject && isFirst, 'Invalid photo operation scope']];
    }
    case 'COMMENT':
      return [
        [isOnWorkObject, 'Comment object mismatch'],
        [hasCommentScope(wire), 'Invalid comment scope'],
      ];
    case 'SPLICE_START':
    case 'SPLICE_COMPLETE':
      return [[wire.plan !== undefined, 'Approved plan identity required']];
    case 'LEGACY_KVZ_CHECKLIST': {
      const { operationId, kvzId, version } = wire.payload;
      const isSame =
        operationId === wire.operationId && kvzId === wire.objectId && version === wire.baseVersion;
      return [[isSame, 'Legacy operation identity mismatch']];
    }
    default:
      return [];
  }
}

/** Whether a comment refers to the whole object, or to one part that this type of object has. */
function hasCommentScope({
  objectType,
  payload,
  plan,
}: Extract<OperationWire, { operationType: 'COMMENT' }>) {
  const { itemCode, checklistCode, workId, assignmentId } = payload;
  const scopes = [itemCode, checklistCode, workId, assignmentId].filter((scope) => scope !== undefined);
  if (scopes.length > 1) return false;
  if (itemCode) return objectType === 'Kvz';
  if (checklistCode || workId) return objectType === 'Muffe';
  return !assignmentId || (objectType !== 'Kvz' && plan !== undefined);
}

function operation<Type extends string, Payload extends z.ZodType>(operationType: Type, payload: Payload) {
  return OperationEnvelope.extend({ operationType: z.literal(operationType), payload });
}
