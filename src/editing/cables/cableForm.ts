import type { z } from 'zod';
import { type CableConnection, construction } from '../../core/contracts/cables.ts';
import type { DecimalLimits } from '../../core/display/decimals.ts';

type CableField = keyof typeof construction;

/**
 * What the values of a form for cables satisfy: each field of the contract but those that the form leaves out by name.
 * So the compiler names every form that lacks a new one.
 */
export type CableFieldsBut<LeftOut extends CableField> = Readonly<
  Record<Exclude<CableField, LeftOut>, unknown> & Record<string, unknown>
>;

/** Splice plans take tubes of twelve fibres. */
export const FIBERS_PER_TUBE = 12;
/** Of a cable that consists of such tubes. */
export const fibreCountLimits = { min: FIBERS_PER_TUBE, max: 24_576, places: 0 } as const;
export const USUAL_FIBRE_COUNT = 96;

type Construction = Pick<CableConnection, CableField>;

/** The fields of a form for how a cable is built, as the cable has them or as a new one begins. */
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
