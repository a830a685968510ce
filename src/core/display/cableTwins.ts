import { translate } from '../../translations/translate.ts';
import { cleanLabel } from './cleanLabel.ts';
import { formatCableMark } from './formatCableMark.ts';
import { groupBy } from './groupBy.ts';

interface CablePoint {
  readonly id: string;
  readonly label?: string | null | undefined;
}

/** A cable from a server record or from a stored package. */
export interface KnownCable {
  readonly id: string;
  readonly cableDesignation?: string | null | undefined;
  readonly lineIdentifier?: string | null | undefined;
  /** In a package: the cable's name, or its line identifier if it has none. */
  readonly label?: string | null | undefined;
  readonly ends: readonly { readonly side: string; readonly endpoint?: CablePoint }[];
  readonly endpoints?: readonly (CablePoint | null)[] | undefined;
  readonly kvzId?: string | null | undefined;
  readonly muffeAId?: string | null | undefined;
  readonly muffeBId?: string | null | undefined;
  readonly popId?: string | null | undefined;
}

/**
 * Returns the mark of a cable (`formatCableMark`) if the cable has no name, or if it has twins: other cables
 * between the same two points. Otherwise returns an empty string.
 */
export function nameMark(cable: KnownCable, cables: readonly KnownCable[], t = translate): string {
  return nameTwinMark(cable, cables, t) || (readCableName(cable) ? '' : formatCableMark(cable.id, [], t));
}

/**
 * Returns the mark only if the cable has twins: for texts that already show where the cable leads. Otherwise
 * returns an empty string.
 */
export function nameTwinMark(cable: KnownCable, cables: readonly KnownCable[], t = translate): string {
  const twinIds = listTwins(cable, cables).map(({ id }) => id);
  return twinIds.length > 0 ? formatCableMark(cable.id, twinIds, t) : '';
}

/** Returns an empty string if the cable has no name. */
export function readCableName({
  cableDesignation,
  label,
  lineIdentifier,
}: Pick<KnownCable, 'cableDesignation' | 'label' | 'lineIdentifier'>): string {
  return cleanLabel(cableDesignation || label || lineIdentifier, '');
}

/** Cables with other names are twins, too: a name can change, but the mark on a sheath must stay valid. */
function listTwins(cable: KnownCable, cables: readonly KnownCable[]): readonly KnownCable[] {
  const run = runOf(cable);
  const beside = run ? (listRuns(cables).get(run) ?? []) : [];
  return beside.filter(({ id }) => id !== cable.id);
}

type Runs = ReadonlyMap<string, readonly KnownCable[]>;

/** Cached per list, since naming all cables of a project looks up each of them. */
const knownRuns = new WeakMap<readonly KnownCable[], Runs>();

function listRuns(cables: readonly KnownCable[]): Runs {
  const runs = knownRuns.get(cables) ?? groupBy(cables, runOf);
  knownRuns.set(cables, runs);
  return runs;
}

/**
 * Identifies the two points that a cable connects, whichever end was recorded first. Empty if they aren't both
 * known.
 */
function runOf({ ends, endpoints = [], kvzId, muffeAId, muffeBId, popId }: KnownCable): string {
  const points = [...ends.map(({ endpoint }) => endpoint), ...endpoints];
  const ids = new Set([...points.map((point) => point?.id), kvzId, muffeAId, muffeBId, popId]);
  const known = [...ids].filter(Boolean);
  return known.length < 2 ? '' : known.sort().join(' ');
}
