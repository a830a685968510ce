import type { z } from 'zod';
import { type CableConnection, construction, FIBERS_PER_TUBE } from '../../core/contracts/cables.ts';
import type { DecimalLimits } from '../../core/display/decimals.ts';

type CableField = keyof typeof construction;

/**
 * The values of a form for cables: every field of the contract, except those that the form explicitly leaves out.
 * If the contract gets a new field, the compiler reports each form without it.
 */
export type CableFieldsBut<LeftOut extends CableField> = Readonly<
  Record<Exclude<CableField, LeftOut>, unknown> & Record<string, unknown>
>;

/** The limits for the number of fibres in a cable with tubes of twelve. */
export const fibreCountLimits = { min: FIBERS_PER_TUBE, max: 24_576, places: 0 } as const;
export const USUAL_FIBRE_COUNT = 96;

type Construction = Pick<CableConnection, CableField>;

/** Returns the first values of a form for a cable's construction: those of the cable, or defaults for a new one. */
export function startCableForm(cable: Partial<Construction> = {}) {
  return {
    rezizCount: cable.rezizCount ?? USUAL_FIBRE_COUNT,
    fibersPerTube: cable.fibersPerTube ?? FIBERS_PER_TUBE,
    origin: cable.origin ?? 'UNKNOWN',
    cableDesignation: cable.cableDesignation ?? '',
    cableNote: cable.cableNote ?? '',
  } satisfies CableFieldsBut<'cableColor'>;
}

export const cableFormNumbers = {
  rezizCount: limitsOf(construction.rezizCount),
  fibersPerTube: limitsOf(construction.fibersPerTube),
};

function limitsOf({ minValue, maxValue }: z.ZodInt): DecimalLimits {
  return { min: minValue ?? -Infinity, max: maxValue ?? Infinity, places: 0 };
}

/** Converts the values of a cable form for the server: empty texts become null. */
export function readCableForm<Input extends Pick<Construction, 'cableDesignation' | 'cableNote'>>(
  input: Input,
): Input {
  return {
    ...input,
    cableDesignation: input.cableDesignation || null,
    cableNote: input.cableNote || null,
  };
}
