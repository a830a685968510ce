import type { EndpointType } from '../contracts/enumerations.ts';

/**
 * Where a cable leads, as far as the record says: the cabinet and the POP that it reaches, or the objects at its
 * ends.
 */
export interface CableReach {
  /** Null if the cable reaches no cabinet; absent if the record doesn't contain it. */
  readonly kvzId?: string | null | undefined;
  readonly popId?: string | null | undefined;
  readonly ends?: readonly { readonly side: string; readonly endpoint?: { readonly type: EndpointType } }[];
}

export type TubeWord = 'HK-Bd' | 'Bd';
/** Which of the two tubes of a splice is meant. */
export type SpliceSide = 'source' | 'target';

/**
 * Names a tube: "Bd 3" in a cable to a cabinet, "HK-Bd 3" in any other cable and in one that comes straight from a
 * POP. If the cable is unknown, the target of a splice counts as a Bd and its source as an HK-Bd. Any other tube
 * gets both names.
 */
export function nameTube(
  number: number | string | null | undefined,
  cable: CableReach | undefined,
  side?: SpliceSide,
): string {
  const isUnknown = side === undefined && leadsToKvz(cable) === undefined;
  return `${isUnknown ? 'Bd / HK-Bd' : tubeWord(cable, side)} ${number ?? '—'}`;
}

/** Returns the name of a tube without its number. */
export function tubeWord(cable: CableReach | undefined, side?: SpliceSide): TubeWord {
  return (leadsToKvz(cable) ?? side === 'target') ? 'Bd' : 'HK-Bd';
}

/** Replaces "HK-Bd" in a text from the catalogue by the word for the tubes of this cable. */
export function replaceTubeWord(text: string, cable: CableReach | undefined): string {
  return text.replaceAll('HK-Bd', tubeWord(cable));
}

function leadsToKvz({ kvzId, popId, ends }: CableReach = {}): boolean | undefined {
  const reached = ends?.map(({ endpoint }) => endpoint?.type);
  if (popId || reached?.includes('POP')) return false;
  if (kvzId || reached?.includes('KVZ')) return true;
  return reached || kvzId === null ? false : undefined;
}
