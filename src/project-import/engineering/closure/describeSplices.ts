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

/** A splice of the closure as it is typed. */
export interface SpliceFields {
  readonly row: number;
  /** To be confirmed together with others. */
  readonly isSelected: boolean;
  readonly incomingCableId: string;
  readonly incomingHkBd: string;
  readonly outgoingCableId: string;
  readonly outgoingBd: string;
  readonly spliceType: SpliceType;
  readonly isConfirmed: boolean;
}

/** Where the tubes go that are to be spliced onto another cable, as it is typed. */
export interface TargetFields {
  /** Empty for the one that is suggested, as a missing start stands for its first free tube. */
  readonly targetCableId: string;
  readonly start: string | undefined;
}

/** 0 stands for none, as an empty field does. */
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

/** What is sent for some rows, or the text that says what is wrong with them. */
export function describeUpdates(
  muffeId: string,
  splices: readonly SpliceFields[],
): EngineeringDraft | TextKey {
  const updates = splices.map(describeUpdate);
  if (updates.length === 0 || !updates.every((update) => update !== undefined)) return 'validation';
  return { kind: 'UPDATE_MUFFE_SPLICES', muffeId, updates };
}

/** Nothing while a number can't be read. */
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

/** Splices tubes one after the other onto those of another cable. */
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
  /** The first tube that is free; the first of all where none is. */
  readonly start: number;
}

/** Where so many tubes can be spliced one after the other, or at least one of them; else the first cable. */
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

/** Nothing is said about them at the closure, or they stay in reserve there. */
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

/** The set that a task is about, else the first. */
export function chooseTubeSet(
  sets: readonly UnallocatedTubeSet[],
  groupId = '',
): UnallocatedTubeSet | undefined {
  const cableId = groupId.startsWith('group:muffe-unallocated:') ? groupId.split(':')[3] : undefined;
  return sets.find((set) => set.cableId === cableId) ?? sets[0];
}
