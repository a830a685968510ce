import { translate } from '../../translations/translate.ts';
import type { ColorCode } from '../contracts/enumerations.ts';
import { cleanLabel } from './cleanLabel.ts';
import { groupBy } from './groupBy.ts';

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

/**
 * Which of the cables between the same two points this is, where neither a name nor a colour of its own tells. Any list
 * with all cables of one of its ends gives the same number, and it stays when another one gets a name or colour.
 */
export function twinNumber(cable: KnownCable, cables: readonly KnownCable[]): number | undefined {
  return tellFromTwins(cable, cables).number;
}

/** The number in words, to stand beside the cable's name and colour; empty where those tell enough. */
export function nameTwin(cable: KnownCable, cables: readonly KnownCable[]): string {
  const number = twinNumber(cable, cables);
  return number === undefined ? '' : translate('reziz.cableNumber', { number });
}

/** What has to be said beside a cable's name to tell it from its twins: a colour, a number or nothing. */
export function nameDifference(cable: KnownCable, cables: readonly KnownCable[]): string {
  const { color } = tellFromTwins(cable, cables);
  return color ? translate(`reziz.colors.${color}`) : nameTwin(cable, cables);
}

/** Empty for a cable that nobody has named. */
export function readCableName({
  cableDesignation,
  label,
  lineIdentifier,
}: Pick<KnownCable, 'cableDesignation' | 'label' | 'lineIdentifier'>): string {
  return cleanLabel(cableDesignation || label || lineIdentifier, '');
}

interface Difference {
  readonly color?: ColorCode;
  readonly number?: number;
}

/** What it takes beside its name; nothing for most cables. */
function tellFromTwins(cable: KnownCable, cables: readonly KnownCable[]): Difference {
  const { id, cableColor } = cable;
  const run = runOf(cable);
  const twins = run ? (listRuns(cables).get(run) ?? []).filter((other) => other.id !== id) : [];
  const name = readCableName(cable);
  if (twins.length === 0 || (name && twins.every((twin) => readCableName(twin) !== name))) return {};
  if (cableColor && twins.every((twin) => twin.cableColor !== cableColor)) return { color: cableColor };
  return { number: 1 + twins.filter((twin) => twin.id < id).length };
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
