import {
  type DecimalLimits,
  markerDifference,
  type Reading,
  readDecimal,
} from '../../core/display/decimals.ts';
import { nameObject } from '../../core/display/nameObject.ts';

/** An end of a cable, as the dialogs for markers need it. Comes from the server or from a stored package. */
export interface MeteredCableEnd {
  readonly id: string;
  readonly side: string;
  readonly version: number;
  /** The metre value printed on the sheath. Missing or null until a user has recorded it. */
  readonly marker?: Reading;
  /** The user's description of what is wrong with the printed metre values. */
  readonly markerIssue?: string | null;
  readonly physicalLabelInstalled?: boolean | null;
  /** Id and name of the object at this end. */
  readonly endpointId?: string | undefined;
  readonly endpointLabel?: string;
  /** Whether the user sees the cable from this end. Its marker is shown first. */
  readonly isNear?: boolean;
}

interface Endpoint {
  readonly id?: string | undefined;
  readonly label?: string | null;
  readonly address?: string | null;
}
/** The objects at both ends of a cable. */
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

/** Adds the objects at the ends, as seen from the object with the id `objectId`. */
export function nameCableEnds<End extends MeteredCableEnd>(
  ends: readonly End[],
  endpoints: Endpoints,
  objectId: string,
): End[] {
  return ends.map((end) => {
    const endpoint = endpoints[end.side === 'A' ? 'A' : 'B'];
    return {
      ...end,
      endpointId: endpoint?.id,
      endpointLabel: nameEndpoint(endpoint),
      isNear: endpoint?.id === objectId,
    };
  });
}

/** Returns the name of the object at the other end, or an empty string if it isn't known. */
export function nameFarEnd(ends: readonly MeteredCableEnd[]): string {
  return ends.find(({ isNear }) => !isNear)?.endpointLabel ?? '';
}

/** Returns an empty string if nothing is known about the object. */
export function nameEndpoint(endpoint: Endpoint | null | undefined): string {
  return nameObject({ ...endpoint, kind: '' });
}

/** Returns the length between both markers as decimal text; null if a marker is missing or reported to be wrong. */
export function cableMarkerLength(cable: { readonly ends: readonly MeteredCableEnd[] }): string | null {
  const [a, b] = [cableEndBySide(cable, 'A'), cableEndBySide(cable, 'B')];
  if (!a || !b || a.markerIssue || b.markerIssue) return null;
  return markerDifference(a.marker, b.marker);
}

/** Returns the typed marker; null if the text is empty or invalid. */
export function parseMarkerValue(typed: string): number | null {
  const marker = readDecimal(typed, MARKER_LIMITS);
  return marker === 'invalid' ? null : marker;
}

export function textOrEmpty(value: unknown): string {
  return value === null || value === undefined ? '' : String(value);
}

/** Whether a marker has been recorded at either end. */
export function isMetered(ends: readonly MeteredCableEnd[]): boolean {
  return ends.some((end) => markerNumber(end) !== null);
}

/** Converts a stored marker to a number, so that it can be compared with a typed one. */
export function markerNumber({ marker }: Pick<MeteredCableEnd, 'marker'>): number | null {
  return marker === null || marker === undefined || marker === '' ? null : Number(marker);
}
