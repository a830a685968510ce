import { translate } from '../../translations/translate.ts';
import { cleanLabel } from './cleanLabel.ts';
import { formatCableMark } from './formatCableMark.ts';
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
  readonly ends: readonly { readonly side: string; readonly endpoint?: CablePoint }[];
  readonly endpoints?: readonly (CablePoint | null)[] | undefined;
  readonly kvzId?: string | null | undefined;
  readonly muffeAId?: string | null | undefined;
  readonly muffeBId?: string | null | undefined;
  readonly popId?: string | null | undefined;
}

/** Its mark, if it goes by one: a cable that nobody has named always does, another one beside its twins. */
export function nameMark(cable: KnownCable, cables: readonly KnownCable[], t = translate): string {
  return nameDifference(cable, cables, t) || (readCableName(cable) ? '' : formatCableMark(cable.id, [], t));
}

/** What tells a cable from its twins for somebody who knows where it lies; empty for most. */
export function nameDifference(cable: KnownCable, cables: readonly KnownCable[], t = translate): string {
  const twinIds = listTwins(cable, cables).map(({ id }) => id);
  return twinIds.length > 0 ? formatCableMark(cable.id, twinIds, t) : '';
}

/** Empty for a cable that nobody has named. */
export function readCableName({
  cableDesignation,
  label,
  lineIdentifier,
}: Pick<KnownCable, 'cableDesignation' | 'label' | 'lineIdentifier'>): string {
  return cleanLabel(cableDesignation || label || lineIdentifier, '');
}

/** Others between the same two points, whatever they are called: names change, what is written on a sheath doesn't. */
function listTwins(cable: KnownCable, cables: readonly KnownCable[]): readonly KnownCable[] {
  const run = runOf(cable);
  const beside = run ? (listRuns(cables).get(run) ?? []) : [];
  return beside.filter(({ id }) => id !== cable.id);
}

type Runs = ReadonlyMap<string, readonly KnownCable[]>;

/** Found once a list: whoever names all cables of a project asks for each. */
const knownRuns = new WeakMap<readonly KnownCable[], Runs>();

function listRuns(cables: readonly KnownCable[]): Runs {
  const runs = knownRuns.get(cables) ?? groupBy(cables, runOf);
  knownRuns.set(cables, runs);
  return runs;
}

/** The points between which it lies, whichever end was recorded first; empty where nothing tells both. */
function runOf({ ends, endpoints = [], kvzId, muffeAId, muffeBId, popId }: KnownCable): string {
  const points = [...ends.map(({ endpoint }) => endpoint), ...endpoints];
  const ids = new Set([...points.map((point) => point?.id), kvzId, muffeAId, muffeBId, popId]);
  const known = [...ids].filter(Boolean);
  return known.length < 2 ? '' : known.sort().join(' ');
}
