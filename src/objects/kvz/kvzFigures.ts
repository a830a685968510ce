/**
 * Mutation key of the writes that change a cabinet's counts or length. While one of them is pending, the controls
 * for the other numbers are disabled.
 */
export const KVZ_FIGURES = 'kvz-figures';
