/**
 * Mutation key of `KvzCassetteForm` and `KvzLengthForm`. While one of them saves, the buttons that open other forms
 * for these numbers are disabled.
 */
export const KVZ_FIGURES = 'kvz-figures';
