import {
  type DecimalLimits,
  markerDifference,
  type Reading,
  readDecimal,
} from '../../core/display/decimals.ts';
import { nameObject } from '../../core/display/nameObject.ts';

/** An end of a cable as the meter dialogs read it, from the server's records or from a stored package. */
export interface MeteredCableEnd {
  readonly id: string;
  readonly side: string;
  readonly version: number;
  /** The metre printed on the sheath; none while nobody has read it. */
  readonly marker?: Reading;
  /** What is wrong with the printed metres, as reported. */
  readonly markerIssue?: string | null;
  readonly physicalLabelInstalled?: boolean | null;
  /** What lies at this end. */
  readonly endpointLabel?: string;
}

interface Endpoint {
  readonly label?: string | null;
  readonly address?: string | null;
}
/** What lies at either end of a cable. */
export type Endpoints = Readonly<Record<'A' | 'B', Endpoint | null | undefined>>;

export const MARKER_LIMITS: DecimalLimits = {
  min: 0,
  max: 1_000_000_000,
  places: 6,
  inMetres: true,
};

export function cableEndBySide<End extends MeteredCableEnd>(
  { ends }: { readonly ends: readonly End[] },
  side: 'A' | 'B',
): End | undefined {
  return ends.find((end) => end.side === side);
}

export function nameCableEnds<End extends MeteredCableEnd>(
  ends: readonly End[],
  endpoints: Endpoints,
): End[] {
  return ends.map((end) => ({
    ...end,
    endpointLabel: nameEndpoint(endpoints[end.side === 'A' ? 'A' : 'B']),
  }));
}

/** Empty where nothing is known of it. */
export function nameEndpoint(endpoint: Endpoint | null | undefined): string {
  return nameObject({ ...endpoint, kind: '' });
}

/** The length between both markers as decimal text; none while one is missing or reported to be wrong. */
export function cableMarkerLength(cable: { readonly ends: readonly MeteredCableEnd[] }): string | null {
  const [a, b] = [cableEndBySide(cable, 'A'), cableEndBySide(cable, 'B')];
  if (!a || !b || a.markerIssue || b.markerIssue) return null;
  return markerDifference(a.marker, b.marker);
}

/** The typed marker; none when nothing, or nothing usable, was typed. */
export function parseMarkerValue(typed: string): number | null {
  const marker = readDecimal(typed, MARKER_LIMITS);
  return marker === 'invalid' ? null : marker;
}

export function textOrEmpty(value: unknown): string {
  return value === null || value === undefined ? '' : String(value);
}

/** Whether somebody has read the metre at either end. */
export function isMetered(ends: readonly MeteredCableEnd[]): boolean {
  return ends.some((end) => markerNumber(end) !== null);
}

/** A stored marker, to be compared with a typed one. */
export function markerNumber({ marker }: Pick<MeteredCableEnd, 'marker'>): number | null {
  return marker === null || marker === undefined || marker === '' ? null : Number(marker);
}
