import type { CableConnection } from '../core/contracts/cables.ts';
import type { DecimalLimits } from '../core/display/decimals.ts';

type Construction = Pick<
  CableConnection,
  'rezizCount' | 'fibersPerTube' | 'origin' | 'cableDesignation' | 'cableNote'
>;

/** The fields of a form for how a cable is built, as the cable has them or as a new one begins. */
export function startCableForm(cable: Partial<Construction> = {}) {
  return {
    rezizCount: cable.rezizCount ?? 96,
    fibersPerTube: cable.fibersPerTube ?? 12,
    origin: cable.origin ?? 'UNKNOWN',
    cableDesignation: cable.cableDesignation ?? '',
    cableNote: cable.cableNote ?? '',
  };
}

export const cableFormNumbers = {
  rezizCount: { min: 1, max: 65_536, places: 0 },
  fibersPerTube: { min: 1, max: 1024, places: 0 },
} satisfies Readonly<Record<string, DecimalLimits>>;

/** What such a form sends: texts that were left empty are none. */
export function readCableForm<Input extends Pick<Construction, 'cableDesignation' | 'cableNote'>>(
  input: Input,
): Input {
  return {
    ...input,
    cableDesignation: input.cableDesignation || null,
    cableNote: input.cableNote || null,
  };
}
