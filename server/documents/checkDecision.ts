/*
 * Checks a reviewer's decision on one topology item and merges it with the values that are already
 * there. The permission to change fields is tested before the merge; formats and references are
 * tested after it, because a decision may rely on earlier values. REJECT and COMMENT leave before
 * those later checks, and CONFIRM adds the tests for completeness and for tubes that are already
 * taken. Each failed check throws through refuse, so callers get either all values or a Refusal
 * with status 409.
 */
import { z } from 'zod';
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import {
  TOPOLOGY_REVIEW_FIELDS,
  type TopologyDecisionInput,
  type TopologyItem,
} from '../../src/core/contracts/recognition.ts';
import { Refusal } from '../Refusal.ts';
import { USUAL_FIBRES_PER_TUBE } from './readObjects.ts';
import { listTerminations, settledFields } from './topologyProblems.ts';

const key = z.string().optional();
const number = z.int().min(1).optional();
const Reviewed = z.object({
  ...{ sourceSegmentKey: key, targetSegmentKey: key, ownerKey: key, cableEndKey: key, targetEndKey: key },
  ...{ sourceTube: number, targetTube: number, evsNumber: number, cassetteNumber: number },
  selectedVariant: z.enum(['TEXT', 'GRAPHIC']).optional(),
});
type Reviewed = z.infer<typeof Reviewed>;

/** Returns the fields of a connection after the reviewer's decision. Throws if the decision isn't valid. */
export function checkDecision(
  topology: readonly TopologyItem[],
  item: TopologyItem,
  { action, fields }: Pick<TopologyDecisionInput, 'action' | 'fields'>,
): FieldValues {
  const { type } = item;
  // For REJECT and COMMENT, canReview is false for each field, so these actions pass only with no
  // fields at all.
  if (!type || !Object.keys(fields).every((field) => canReview(item, action, field)))
    refuse('INVALID_REVIEW_FIELDS');
  // Later spreads win: the reviewer's new values replace the earlier ones. Empty values are
  // dropped only after the merge, so sending an empty targetTube clears an earlier 3 instead of
  // leaving it in place.
  const values = Object.fromEntries(
    Object.entries({ ...item.reviewFields, ...settledFields(item), ...fields }).filter(
      ([, value]) => value !== '',
    ),
  );
  if (action === 'REJECT' || action === 'COMMENT') return values;
  // Values that can't be reviewed for this item skip the validation but stay in the result.
  const open = Object.entries(values).filter(([field]) => canReview(item, action, field));
  const reviewed = Reviewed.safeParse(Object.fromEntries(open)).data ?? refuse('INVALID_REVIEW_FIELDS');
  checkReferences(topology, reviewed);
  // The schema already demands at least 1, so cassettes 1 to 3 are possible, and only together
  // with an evsNumber. Cassette 4, or cassette 2 without an evsNumber, is refused.
  if (reviewed.cassetteNumber !== undefined && (reviewed.cassetteNumber > 3 || !reviewed.evsNumber)) {
    refuse('EVS_POSITION');
  }
  if (action === 'CONFIRM') checkWhole(topology, item, reviewed);
  // The names come last so that they replace those of a segment or owner that the reviewer has
  // just changed.
  return { ...values, ...nameKeys(topology, reviewed) };
}

function canReview({ type, fields }: TopologyItem, action: string, field: string): boolean {
  if (action === 'REJECT' || action === 'COMMENT') return false;
  // A cassette can be corrected only where the item states one. This is decided before the table
  // is asked.
  if (field === 'cassetteNumber') return fields.cassetteNumber !== undefined;
  if (field === 'selectedVariant') return type === 'SOURCE_CONTRADICTION';
  return TOPOLOGY_REVIEW_FIELDS[type ?? '']?.includes(field) ?? false;
}

function checkReferences(topology: readonly TopologyItem[], reviewed: Reviewed): void {
  const { sourceSegmentKey, targetSegmentKey, ownerKey, evsNumber } = reviewed;
  // Looks for key and kind together, so the key of an object of the wrong kind counts as not
  // found.
  const find = (wanted: string | undefined, ...kinds: string[]) =>
    topology.find((node) => node.key === wanted && kinds.includes(node.kind ?? ''));
  const ends = [
    [sourceSegmentKey, reviewed.cableEndKey, reviewed.sourceTube],
    [targetSegmentKey, reviewed.targetEndKey, reviewed.targetTube],
  ] as const;
  if (sourceSegmentKey && sourceSegmentKey === targetSegmentKey) refuse('INVALID_SEGMENT');
  if (ownerKey && !find(ownerKey, 'Muffe', 'Pop', 'Kvz')) refuse('INVALID_OWNER');
  for (const [segmentKey, endKey, tube] of ends) {
    const segment = find(segmentKey, 'CableSegment');
    if (segmentKey && !segment) refuse('INVALID_SEGMENT');
    // The end has to belong to both the chosen segment and the chosen owner. An existing end of
    // another cable is refused too.
    const isEnd = listTerminations(topology).some(
      (end) => end.cableEndKey === endKey && end.sourceSegmentKey === segmentKey && end.ownerKey === ownerKey,
    );
    if (endKey && !isEnd) refuse('INVALID_END');
    // With a rezizCount of 144 and 12 fibres per tube, the cable has 12 tubes, so tube 13 is
    // refused. If the segment states no rezizCount, the tube number has no upper limit here.
    const { rezizCount, fibersPerTube = USUAL_FIBRES_PER_TUBE } = segment?.fields ?? {};
    if (tube && rezizCount && tube > Number(rezizCount) / Number(fibersPerTube)) refuse('TUBE_CAPACITY');
  }
  if (evsNumber && !topology.some(({ kind, fields }) => kind === 'Evs' && fields.number === evsNumber)) {
    refuse('EVS_POSITION');
  }
}

/** Only complete connections can be confirmed, and only if no confirmed splice uses the same tubes. */
function checkWhole(topology: readonly TopologyItem[], { id, type }: TopologyItem, reviewed: Reviewed): void {
  if (type === 'SOURCE_CONTRADICTION' && !reviewed.selectedVariant) refuse('VARIANT_REQUIRED');
  const needed = neededFields[type ?? ''] ?? [];
  // An assignment may lead to a tube or to an EVS. Either is enough, which a plain list of needed
  // fields can't express.
  const hasTarget = type !== 'SPLICE_ASSIGNMENT' || reviewed.targetTube || reviewed.evsNumber;
  if (!hasTarget || needed.some((field) => reviewed[field] === undefined)) refuse('INVALID_REVIEW_FIELDS');
  // The item itself is left out, so confirming it again doesn't conflict with its own tubes.
  const taken = topology
    .filter((other) => other.id !== id && other.status === 'CONFIRMED' && isSplice(other.type))
    .flatMap((other) => splicedTubes(settledFields(other)));
  if (isSplice(type) && splicedTubes(reviewed).some((tube) => taken.includes(tube))) {
    refuse('END_ALLOCATION_CONFLICT');
  }
}

/**
 * Types that aren't listed here need no particular fields.
 */
const neededFields: Readonly<Record<string, readonly (keyof Reviewed)[]>> = {
  SPLICE_ASSIGNMENT: ['sourceSegmentKey', 'ownerKey', 'sourceTube'],
  SPLICE_RESERVE: ['sourceSegmentKey', 'ownerKey', 'sourceTube'],
  CABLE_CONTINUITY: ['sourceSegmentKey', 'targetSegmentKey'],
  CABLE_TERMINATION: ['ownerKey'],
  EVS_CABLE_REFERENCE: ['sourceSegmentKey', 'evsNumber'],
  EVS_TUBE_REFERENCE: ['sourceSegmentKey', 'sourceTube', 'evsNumber'],
};

function isSplice(type: string | null | undefined): boolean {
  return type === 'SPLICE_ASSIGNMENT' || type === 'SPLICE_RESERVE';
}

/**
 * Source and target tubes give the same form of key, so a tube used as a target also blocks its
 * use as a source. The owner is part of the key: the same tube may be spliced again at another
 * owner. A side without a segment or tube gives no key.
 */
function splicedTubes(fields: FieldValues): string[] {
  const { ownerKey, sourceSegmentKey, sourceTube, targetSegmentKey, targetTube } = fields;
  const tubes = [
    [sourceSegmentKey, sourceTube],
    [targetSegmentKey, targetTube],
  ];
  return tubes.flatMap(([segment, tube]) => (segment && tube ? `${ownerKey} ${segment} ${tube}` : []));
}

/** Names of the objects that the reviewer chose. */
function nameKeys(topology: readonly TopologyItem[], reviewed: Reviewed): FieldValues {
  const fieldsOf = (wanted: string | undefined) => topology.find((node) => node.key === wanted)?.fields;
  const owner = topology.find((node) => node.key === reviewed.ownerKey && node.kind);
  const [source, target] = [fieldsOf(reviewed.sourceSegmentKey), fieldsOf(reviewed.targetSegmentKey)];
  // Names are added only for objects that were found. For the others, the names already among the
  // values remain.
  return {
    ...(source && { cableDesignation: source.cableDesignation }),
    ...(target && { targetCableDesignation: target.cableDesignation }),
    ...(owner && {
      ownerType: owner.kind?.toUpperCase(),
      ownerDesignation: owner.fields.designation ?? owner.fields.number,
      schachtNumber: owner.fields.schachtNumber,
    }),
  };
}

/**
 * The return type `never` lets callers write `?? refuse(…)` and go on with a value that can't be
 * undefined.
 */
function refuse(reason: string): never {
  throw new Refusal(409, `TOPOLOGY_${reason}`);
}
