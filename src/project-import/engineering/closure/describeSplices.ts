import type { EngineeringDraft, SpliceUpdate } from '../../../core/contracts/engineeringActions.ts';
import type {
  EngineeringCable,
  EngineeringMuffe,
  MuffeSpliceRow,
  UnallocatedTubeSet,
} from '../../../core/contracts/engineeringWorkspace.ts';
import { type DecimalLimits, readDecimal } from '../../../core/display/decimals.ts';
import type { TextKey } from '../../../translations/translate.ts';
import { hkBdLimits } from '../../shared/hkBdLimits.ts';

export const SPLICE_TYPES = ['TRANSIT', 'SPLICE', 'RESERVE'] as const;
export type SpliceType = (typeof SPLICE_TYPES)[number];

/** Input for one splice of the closure. */
export interface SpliceFields {
  readonly row: number;
  /** Whether the splice is selected for confirmation. */
  readonly isSelected: boolean;
  readonly incomingCableId: string;
  readonly incomingHkBd: string;
  readonly outgoingCableId: string;
  readonly outgoingBd: string;
  readonly spliceType: SpliceType;
  readonly isConfirmed: boolean;
}

/** Input for splicing free tubes onto another cable. */
export interface TargetFields {
  /** Empty for the suggested cable. In the same way, an undefined `start` stands for its first free tube. */
  readonly targetCableId: string;
  readonly start: string | undefined;
}

/** Limits for entering a tube number. 0 means no tube, as does an empty field. */
export const tubeLimits: DecimalLimits = { ...hkBdLimits, min: 0 };

export function beginSplice(record: MuffeSpliceRow): SpliceFields {
  const { row, incomingCableId, incomingHkBd, outgoingCableId, outgoingBd, reviewStatus } = record;
  const isConfirmed = reviewStatus === 'CONFIRMED';
  return {
    row,
    isSelected: !isConfirmed,
    incomingCableId,
    incomingHkBd: String(incomingHkBd ?? ''),
    outgoingCableId,
    outgoingBd: String(outgoingBd ?? ''),
    spliceType: SPLICE_TYPES.find((type) => type === record.spliceType) ?? 'SPLICE',
    isConfirmed,
  };
}

/** Returns the action that saves the splices, or the key of the text that says what is wrong with them. */
export function describeUpdates(
  muffeId: string,
  splices: readonly SpliceFields[],
): EngineeringDraft | TextKey {
  const updates = splices.map(describeUpdate);
  if (updates.length === 0 || !updates.every((update) => update !== undefined)) return 'validation';
  return { kind: 'UPDATE_MUFFE_SPLICES', muffeId, updates };
}

/** Undefined if a tube's number is invalid. */
function describeUpdate(splice: SpliceFields): SpliceUpdate | undefined {
  const { row, incomingCableId, outgoingCableId, spliceType } = splice;
  const outgoingBd = readTube(splice.outgoingBd);
  if (outgoingBd === 'invalid') return undefined;
  const to = { outgoingCableId, outgoingBd };
  if (spliceType === 'RESERVE') return { operation: 'SET_RESERVE', row, ...to };
  const incomingHkBd = readTube(splice.incomingHkBd);
  if (incomingHkBd === 'invalid') return undefined;
  return { operation: 'EDIT', row, incomingCableId, incomingHkBd, ...to, spliceType };
}

function readTube(typed: string): number | null | 'invalid' {
  return readDecimal(typed, tubeLimits) || null;
}

export function keepAsReserve(muffeId: string, cableId: string, tubes: readonly number[]): EngineeringDraft {
  return { kind: 'ALLOCATE_MUFFE_TUBES', muffeId, cableId, tubes: [...tubes], mode: 'LOCAL_RESERVE_NO_EVS' };
}

/**
 * Returns the action that splices the tubes onto consecutive tubes of another cable, or the key of an error text.
 */
export function spliceOnto(
  muffeId: string,
  cableId: string,
  tubes: readonly number[],
  target: EngineeringCable | undefined,
  typedStart: string,
): EngineeringDraft | TextKey {
  if (!target) return 'projectImport.engineering.fields.selectObject';
  const start = readTube(typedStart) ?? 1;
  if (start === 'invalid') return 'validation';
  const isTransit = [target.fromType, target.toType].every((type) => type.toUpperCase() === 'MUFFE');
  const splices = tubes.map((sourceTube, at) => ({
    sourceTube,
    targetCableId: target.id,
    targetTube: start + at,
    spliceType: isTransit ? ('TRANSIT' as const) : ('SPLICE' as const),
  }));
  return { kind: 'ALLOCATE_MUFFE_TUBES', muffeId, cableId, tubes: [...tubes], mode: 'SPLICE', splices };
}

interface Target {
  readonly cable: EngineeringCable;
  /** The first tube to splice onto, or 1 if no tube is free. */
  readonly start: number;
}

/**
 * Suggests the first cable with `count` consecutive free tubes, otherwise the first with any free tube, otherwise
 * simply the first cable.
 */
export function suggestTarget(
  muffe: EngineeringMuffe,
  cables: readonly EngineeringCable[],
  count: number,
): Target | undefined {
  const targets = cables.map((cable) => {
    const free = listFreeTubes(muffe, cable.id);
    const isRoom = (start: number) =>
      Array.from({ length: count }, (_, at) => start + at).every((tube) => free.includes(tube));
    const room = free.find(isRoom);
    return { cable, start: room ?? free[0] ?? 1, hasRoom: room !== undefined, isFull: free.length === 0 };
  });
  return targets.find(({ hasRoom }) => hasRoom) ?? targets.find(({ isFull }) => !isFull) ?? targets[0];
}

/** Returns the tubes of a cable that are unallocated or kept in reserve at the closure. */
function listFreeTubes({ spliceRows, unallocatedTubes = [] }: EngineeringMuffe, cableId: string): number[] {
  const loose = unallocatedTubes.flatMap((set) => (set.cableId === cableId ? set.tubes : []));
  const reserves = spliceRows
    .filter(({ spliceType }) => spliceType === 'RESERVE')
    .flatMap((row) => [
      row.incomingCableId === cableId ? (row.incomingHkBd ?? []) : [],
      row.outgoingCableId === cableId ? (row.outgoingBd ?? []) : [],
    ])
    .flat();
  return [...new Set([...loose, ...reserves])].sort((a, b) => a - b);
}

/** Returns the tubes that the task is about, or the first set. */
export function chooseTubeSet(
  sets: readonly UnallocatedTubeSet[],
  groupId = '',
): UnallocatedTubeSet | undefined {
  const cableId = groupId.startsWith('group:muffe-unallocated:') ? groupId.split(':')[3] : undefined;
  return sets.find((set) => set.cableId === cableId) ?? sets[0];
}
