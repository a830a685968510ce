import { z } from 'zod';
import { markingsExplanation } from '../../core/contracts/bundles.ts';
import type { FieldValues } from '../../core/contracts/editing.ts';
import { COLOR_CODES, ColorCode } from '../../core/contracts/enumerations.ts';
import { reason, Version } from '../../core/contracts/fields.ts';
import {
  APPLICATION_ACTIONS,
  APPLICATION_FIELDS,
  type ApplicationItem,
  ApplicationItemsInput,
  type ApplicationKind,
  isNumericField,
  REFERENCE_KINDS,
} from '../../core/contracts/importApplication.ts';
import type { DecimalLimits } from '../../core/display/decimals.ts';
import {
  findUnclearDucts,
  listExtraMarkings,
  type TypedMarking,
  type TypedMarkings,
} from '../../editing/cables/listExtraMarkings.ts';

type FieldName = (typeof APPLICATION_FIELDS)[ApplicationKind][number];
/** All fields except the markings, which have separate inputs. */
export type TypedField = Exclude<FieldName, 'extraMarkings'>;

const fieldNames = Object.values(APPLICATION_FIELDS).flat();
const typedFields = [...new Set(fieldNames)].filter((name) => name !== 'extraMarkings');
const FieldTexts = z.record(z.enum(typedFields), z.string());

const anyCount: DecimalLimits = { min: 1, max: 1_000_000, places: 0 };
const limits: Partial<Record<TypedField, DecimalLimits>> = {
  ductCount: { min: 1, max: 128, places: 0 },
  diameter: { min: 0.001, max: 1000 },
};

export type ItemLimits = { readonly [Name in TypedField]?: DecimalLimits };

/** Returns the limits of all numeric fields of a kind. */
export function limitsOf(kind: ApplicationKind): ItemLimits {
  const numbers = typedFields.filter((name) => isNumericField(kind, name));
  return Object.fromEntries(numbers.map((name) => [name, limits[name] ?? anyCount]));
}

/** The initial values of an item's form. `reason` is the comment that is sent with every change of the import. */
export function valuesOf({ fields, action, targetId }: ApplicationItem, reason: string) {
  const texts = typedFields.map((name) => [name, String(fields[name] ?? '')]);
  return {
    ...FieldTexts.parse(Object.fromEntries(texts)),
    markings: readMarkings(fields.extraMarkings),
    action,
    targetId: targetId ?? '',
    reason,
  };
}

export const emptyMarking: TypedMarking = { color: '', identifier: '' };

const Markings = z
  .array(
    z.object({
      color: ColorCode.or(z.literal('')).catch(''),
      identifier: z.string().catch(''),
    }),
  )
  .catch([]);

/**
 * Maps duct numbers to markings. The first marking belongs to duct 13, since twelve ducts differ by colour alone.
 */
export function readMarkings(value: unknown): TypedMarkings<TypedMarking> {
  const first = COLOR_CODES.length + 1;
  return Object.fromEntries(Markings.parse(value).map((marking, index) => [first + index, marking]));
}

/** Whether an object can't be created without the field. A splice at a POP has no target cable. */
export function isNeededToCreate(kind: ApplicationKind, field: string): boolean {
  if (field === 'sourceDuctKey' || field === 'targetDuctKey') return false;
  if (field === 'targetCableKey') return kind !== 'SpliceAssignment';
  return field === 'color' || field in REFERENCE_KINDS;
}

const TypedItem = z.looseObject({
  version: Version,
  reason,
  action: z.enum(APPLICATION_ACTIONS),
  targetId: z.string(),
  markings: z.record(
    z.string(),
    z.object({ color: ColorCode.or(z.literal('')), identifier: z.string().max(40) }),
  ),
});

/** Converts the form of an item to the body of the request. Only items that are to be created must be complete. */
export function itemContract({ id, objectType, targetType, fields }: ApplicationItem) {
  const names: readonly string[] = APPLICATION_FIELDS[objectType] ?? [];
  return TypedItem.superRefine((typed, context) => {
    const complain = (name: string) => context.addIssue({ code: 'custom', path: [name] });
    const { action, targetId } = typed;
    if (action === 'LINK_EXISTING' && targetId === '') complain('targetId');
    if (action !== 'CREATE') return;
    for (const name of names) if (isNeededToCreate(objectType, name) && !typed[name]) complain(name);
    const markings = listMarkings(typed);
    const isUncolored = markings.some(({ color }) => color === '');
    if (isUncolored || findUnclearDucts(markings).length > 0) {
      context.addIssue({ code: 'custom', path: ['markings'], params: markingsExplanation });
    }
  })
    .transform(
      (typed): ApplicationItemsInput => ({
        version: typed.version,
        ids: [id],
        reason: typed.reason,
        action: typed.action,
        fields: { ...omit(fields, names), ...pickFilled(typed, names), ...markingsField(typed) },
        targetId: typed.targetId || null,
        ...(typed.targetId && { targetType: targetType ?? objectType }),
        confirmed: typed.action !== 'SKIP' && typed.action !== 'CONFLICT',
        selected: typed.action !== 'SKIP',
      }),
    )
    .pipe(ApplicationItemsInput);
}

function listMarkings({ ductCount, markings }: z.infer<typeof TypedItem>) {
  return listExtraMarkings<TypedMarking>(Number(ductCount) || 0, markings, emptyMarking);
}

function markingsField(typed: z.infer<typeof TypedItem>) {
  const extraMarkings = listMarkings(typed).map(({ color, identifier }) => ({
    color,
    identifier: identifier.trim(),
  }));
  return extraMarkings.length > 0 && { extraMarkings };
}

/** Returns the fields that the form doesn't show. They are sent back unchanged. */
function omit(fields: FieldValues, names: readonly string[]): FieldValues {
  return Object.fromEntries(Object.entries(fields).filter(([name]) => !names.includes(name)));
}

/** Returns the trimmed values, without empty ones. */
function pickFilled(typed: FieldValues, names: readonly string[]): FieldValues {
  const values = names.map((name): [string, unknown] => {
    const value = typed[name];
    return [name, typeof value === 'string' ? value.trim() : value];
  });
  return Object.fromEntries(values.filter(([, value]) => value !== '' && value != null));
}
