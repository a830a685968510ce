import { z } from 'zod';
import type { FieldValues } from '../../core/contracts/editing.ts';
import { TopologyDecisionInput, type TopologyItem } from '../../core/contracts/recognition.ts';
import { readDecimal } from '../../core/display/decimals.ts';

/** Fields that refer to another object of the topology, with the kind of that object. */
export const NODE_FIELDS = {
  sourceSegmentKey: 'CableSegment',
  targetSegmentKey: 'CableSegment',
  ownerKey: 'Muffe',
  cableEndKey: 'CableEnd',
  targetEndKey: 'CableEnd',
} as const;
export type NodeField = keyof typeof NODE_FIELDS;

const tube = { min: 1, max: 1_000_000, places: 0 };
export const NUMBER_FIELDS = {
  sourceTube: tube,
  targetTube: tube,
  evsNumber: tube,
  cassetteNumber: { ...tube, max: 3 },
} as const;
export type NumericField = keyof typeof NUMBER_FIELDS;

export const nodeFields = Object.keys(NODE_FIELDS) as NodeField[];
export const numberFields = Object.keys(NUMBER_FIELDS) as NumericField[];

const key = z.string();
const number = z.number().nullable();
export const DecisionForm = TopologyDecisionInput.pick({ version: true, comment: true }).extend({
  selectedVariant: z.string(),
  sourceSegmentKey: key,
  targetSegmentKey: key,
  ownerKey: key,
  cableEndKey: key,
  targetEndKey: key,
  sourceTube: number,
  targetTube: number,
  evsNumber: number,
  cassetteNumber: number,
});
export type DecisionForm = z.infer<typeof DecisionForm>;
export type DecisionValues = Omit<DecisionForm, 'version'>;

/**
 * Returns the values of an item: those of the last decision if it contains any, otherwise those of the analysis.
 */
export function shownFields({ fields, decision }: Pick<TopologyItem, 'fields' | 'decision'>): FieldValues {
  return decision && Object.keys(decision.fields).length > 0 ? decision.fields : fields;
}

/** Returns the initial values of the form. */
export function readDecisionValues(item: TopologyItem): DecisionValues {
  const shown = shownFields(item);
  const readKey = (name: NodeField) => String(item.reviewFields?.[name] ?? shown[name] ?? '');
  const readNumber = (name: NumericField) => {
    const value = readDecimal(String(shown[name] ?? ''), NUMBER_FIELDS[name]);
    return value === 'invalid' ? null : value;
  };
  return {
    comment: item.decision?.comment ?? '',
    selectedVariant: '',
    sourceSegmentKey: readKey('sourceSegmentKey'),
    targetSegmentKey: readKey('targetSegmentKey'),
    ownerKey: readKey('ownerKey'),
    cableEndKey: readKey('cableEndKey'),
    targetEndKey: readKey('targetEndKey'),
    sourceTube: readNumber('sourceTube'),
    targetTube: readNumber('targetTube'),
    evsNumber: readNumber('evsNumber'),
    cassetteNumber: readNumber('cassetteNumber'),
  };
}

/** Returns the fields that the user has changed. Numbers that were cleared are skipped. */
export function listDecisionChanges(before: DecisionValues, now: DecisionValues): FieldValues {
  const names = [...nodeFields, ...numberFields, 'selectedVariant' as const];
  return Object.fromEntries(
    names.filter((name) => now[name] !== null && now[name] !== before[name]).map((name) => [name, now[name]]),
  );
}
