import type { DecimalLimits } from '../../core/display/decimals.ts';

/** Of a tube's number, whatever the cable: how many it has, the service knows. */
export const hkBdLimits: DecimalLimits = { min: 1, max: 500, places: 0 };
