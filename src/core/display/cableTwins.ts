import { translate } from '../../translations/translate.ts';
import type { ColorCode } from '../contracts/enumerations.ts';
import { cleanLabel } from './cleanLabel.ts';
import { groupBy } from './groupBy.ts';
import { markCable, readLineId } from './markCable.ts';

interface CablePoint {
  readonly id: string;
  readonly label?: string | null | undefined;
}

/** A cable as the server's records or a stored package tell of it. */
export interface KnownCable {
  readonly id: string;
  readonly cableDesignation?: string | null | undefined;
  readonly lineIdentifier?: string | null | undefined;
  /** In a package: its name, else its line. */
  readonly label?: string | null | undefined;
  readonly cableColor?: ColorCode | null | undefined;
  readonly ends: readonly { readonly side: string; readonly endpoint?: CablePoint }[];
  readonly endpoints?: readonly (CablePoint | null)[] | undefined;
  readonly kvzId?: string | null | undefined;
  readonly muffeAId?: string | null | undefined;
  readonly muffeBId?: string | null | undefined;
  readonly popId?: string | null | undefined;
}

/** Its mark, wherever its colour is told as well: a cable that nobody has named goes by it, another one may need it. */
export function nameMark(cable: KnownCable, cables: readonly KnownCable[]): string {
  const isNamed = readCableName(cable) !== '';
  return isNamed && !needsMark(cable, cables) ? '' : markCable(idOf(cable), twinsOf(cable, cables).map(idOf));
}

/** What tells a cable from its twins for somebody who knows its name and where it lies; empty for most. */
export function nameDifference(cable: KnownCable, cables: readonly KnownCable[]): string {
  if (needsMark(cable, cables)) return nameMark(cable, cables);
  const { cableColor } = cable;
  return cableColor && twinsOf(cable, cables).length > 0 ? translate(`reziz.colors.${cableColor}`) : '';
}

/** Empty for a cable that nobody has named. */
export function readCableName({
  cableDesignation,
  label,
  lineIdentifier,
}: Pick<KnownCable, 'cableDesignation' | 'label' | 'lineIdentifier'>): string {
  return cleanLabel(cableDesignation || label || lineIdentifier, '');
}

/** Whether not even its colour tells it from its twins. */
function needsMark(cable: KnownCable, cables: readonly KnownCable[]): boolean {
  const { cableColor } = cable;
  return twinsOf(cable, cables).some((twin) => !cableColor || twin.cableColor === cableColor);
}

/** Others between the same two points that are called alike. */
function twinsOf(cable: KnownCable, cables: readonly KnownCable[]): readonly KnownCable[] {
  const run = runOf(cable);
  const name = readCableName(cable);
  const beside = run ? (listRuns(cables).get(run) ?? []) : [];
  return beside.filter((other) => other.id !== cable.id && readCableName(other) === name);
}

/** What its mark comes from. A package tells the line only of a cable without a name. */
function idOf(cable: KnownCable): string {
  const lineId = readCableName(cable) ? undefined : readLineId(cable.lineIdentifier || cable.label);
  return lineId ?? cable.id;
}

type Runs = ReadonlyMap<string, readonly KnownCable[]>;

/** Found once a list: whoever names all cables of a project asks for each. */
const knownRuns = new WeakMap<readonly KnownCable[], Runs>();

function listRuns(cables: readonly KnownCable[]): Runs {
  const runs = knownRuns.get(cables) ?? groupBy(cables, runOf);
  knownRuns.set(cables, runs);
  return runs;
}

/** The points between which it lies, whichever end was recorded first; empty where nothing tells. */
function runOf({ ends, endpoints = [], kvzId, muffeAId, muffeBId, popId }: KnownCable): string {
  const points = [...ends.map(({ endpoint }) => endpoint), ...endpoints];
  const ids = new Set([...points.map((point) => point?.id), kvzId, muffeAId, muffeBId, popId]);
  return [...ids].filter(Boolean).sort().join(' ');
}
