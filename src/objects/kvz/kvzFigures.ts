/** Names the writes of a cabinet's counts and length: while one runs, no other control of them opens. */
export const KVZ_FIGURES = 'kvz-figures';
