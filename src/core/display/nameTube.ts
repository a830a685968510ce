import type { EndpointType } from '../contracts/enumerations.ts';

/** What a record tells of where a cable leads: the cabinet and the POP that it reaches, or what stands at its ends. */
export interface CableReach {
  /** Null for none, absent where the record doesn't say. */
  readonly kvzId?: string | null | undefined;
  readonly popId?: string | null | undefined;
  readonly ends?: readonly { readonly side: string; readonly endpoint?: { readonly type: EndpointType } }[];
}

export type TubeWord = 'HK-Bd' | 'Bd';
/** Which of the two tubes of a splice it is. */
export type SpliceSide = 'source' | 'target';

/**
 * What everybody calls a tube: "Bd 3" in a cable to a cabinet, "HK-Bd 3" in any other and in one that comes straight
 * from a POP. Of a cable that nobody knows, a splice's target is taken for a Bd, its source for an HK-Bd, and any other
 * tube goes by both names.
 */
export function nameTube(
  number: number | string | null | undefined,
  cable: CableReach | undefined,
  side?: SpliceSide,
): string {
  const isUnknown = side === undefined && leadsToKvz(cable) === undefined;
  return `${isUnknown ? 'Bd / HK-Bd' : tubeWord(cable, side)} ${number ?? '—'}`;
}

/** The name without its number. */
export function tubeWord(cable: CableReach | undefined, side?: SpliceSide): TubeWord {
  return (leadsToKvz(cable) ?? side === 'target') ? 'Bd' : 'HK-Bd';
}

/** A text of the catalogue that speaks of a cable's tubes as HK-Bd, in the cable's own word. */
export function replaceTubeWord(text: string, cable: CableReach | undefined): string {
  return text.replaceAll('HK-Bd', tubeWord(cable));
}

function leadsToKvz({ kvzId, popId, ends }: CableReach = {}): boolean | undefined {
  const reached = ends?.map(({ endpoint }) => endpoint?.type);
  if (popId || reached?.includes('POP')) return false;
  if (kvzId || reached?.includes('KVZ')) return true;
  return reached || kvzId === null ? false : undefined;
}
