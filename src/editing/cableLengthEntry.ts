import { formatReading, readDecimal, type TypedNumber } from '../core/display/decimals.ts';
import {
  cableEndBySide,
  MARKER_LIMITS,
  type MeteredCableEnd,
  markerNumber,
  textOrEmpty,
} from './cableEnds.ts';
import { isKnownState } from './isKnownState.ts';

export interface CableLengthEnd extends MeteredCableEnd {
  /** Of the object at this end. */
  readonly endpointLabel?: string | null;
}

/** A cable of a closure, seen as one of its directions. */
export interface CableLengthRow<End extends CableLengthEnd = CableLengthEnd> {
  /** The cable's. */
  readonly id: string;
  readonly directionLabel: string;
  readonly cableName: string;
  readonly rezizCount: number | null;
  readonly cableDrumId: string | null;
  /** What was entered for one of its ends is still on the device only. */
  readonly hasPendingOffline?: boolean;
  readonly ends: readonly End[];
}

/** What to save of a cable. The ends come in their current versions. */
export interface CableLengthSave<End extends CableLengthEnd> {
  readonly cable: CableLengthRow<End>;
  readonly endA: End;
  readonly endB: End;
  readonly markerA: number | null;
  readonly markerB: number | null;
  /** For both ends; absent when nobody touched the box: each end then keeps its own flag. */
  readonly labelInstalled?: boolean;
  readonly cableDrumId: string | null;
  readonly endAChanged: boolean;
  readonly endBChanged: boolean;
  readonly drumChanged: boolean;
}

type CableState = {
  readonly markerA: TypedNumber;
  readonly markerB: TypedNumber;
  readonly labelA: boolean;
  readonly labelB: boolean;
  readonly drumId: string | null;
};

/** The fields of the dialog for one cable. */
export interface CableLengthEntry {
  /** As it was when it was chosen. */
  readonly row: CableLengthRow;
  readonly typedA: string;
  readonly typedB: string;
  /** Absent until somebody touches the box. */
  readonly label?: boolean;
  /** Empty for none. */
  readonly drumId: string;
  /** What the dialog has read, and then what it has tried to save. */
  readonly known: readonly CableState[];
}

export function openCableLength(row: CableLengthRow, locale: string): CableLengthEntry {
  return {
    row,
    typedA: formatReading(cableEndBySide(row, 'A')?.marker, locale),
    typedB: formatReading(cableEndBySide(row, 'B')?.marker, locale),
    drumId: textOrEmpty(row.cableDrumId),
    known: [storedState(row)],
  };
}

/** Whether closing the dialog, or choosing another cable, would lose something. */
export function hasUnsavedLength(entry: CableLengthEntry): boolean {
  return entry.known.length > 1 || !isKnownState(typedState(entry, entry.row), entry.known);
}

/** The entry while its save runs, and after a failed one: one end alone may have got through. */
export function markAsSent(entry: CableLengthEntry): CableLengthEntry {
  return { ...entry, known: [...entry.known, typedState(entry, entry.row)] };
}

export function markAsSaved(entry: CableLengthEntry): CableLengthEntry {
  return { ...entry, known: [typedState(entry, entry.row)] };
}

/** Compares the fields with the cable as it is now. */
export function prepareCableLengthSave<End extends CableLengthEnd>(
  entry: CableLengthEntry,
  cable: CableLengthRow<End> | undefined,
): CableLengthSave<End> | 'unchanged' | 'stale' | 'invalid' {
  const endA = cable && cableEndBySide(cable, 'A');
  const endB = cable && cableEndBySide(cable, 'B');
  if (!cable || !endA || !endB || !isKnownState(storedState(cable), entry.known)) return 'stale';
  const { markerA, markerB, labelA, labelB, drumId } = typedState(entry, cable);
  if (markerA === 'invalid' || markerB === 'invalid') return 'invalid';

  const stored = storedState(cable);
  const endAChanged = markerA !== stored.markerA || labelA !== stored.labelA;
  const endBChanged = markerB !== stored.markerB || labelB !== stored.labelB;
  const drumChanged = drumId !== stored.drumId;
  if (!endAChanged && !endBChanged && !drumChanged) return 'unchanged';
  return {
    cable,
    endA,
    endB,
    markerA,
    markerB,
    ...(entry.label !== undefined && { labelInstalled: entry.label }),
    cableDrumId: drumId,
    endAChanged,
    endBChanged,
    drumChanged,
  };
}

function typedState({ typedA, typedB, label, drumId }: CableLengthEntry, cable: CableLengthRow): CableState {
  const { labelA, labelB } = storedState(cable);
  return {
    markerA: readDecimal(typedA, MARKER_LIMITS),
    markerB: readDecimal(typedB, MARKER_LIMITS),
    labelA: label ?? labelA,
    labelB: label ?? labelB,
    drumId: drumId || null,
  };
}

function storedState(cable: CableLengthRow): CableState {
  const [a, b] = [cableEndBySide(cable, 'A'), cableEndBySide(cable, 'B')];
  return {
    markerA: a ? markerNumber(a) : null,
    markerB: b ? markerNumber(b) : null,
    labelA: a?.physicalLabelInstalled ?? false,
    labelB: b?.physicalLabelInstalled ?? false,
    drumId: cable.cableDrumId,
  };
}
