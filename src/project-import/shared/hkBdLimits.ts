import type { DecimalLimits } from '../../core/display/decimals.ts';

/** Limits for entering a tube number. Only the service checks how many tubes the cable really has. */
export const hkBdLimits: DecimalLimits = { min: 1, max: 500, places: 0 };
