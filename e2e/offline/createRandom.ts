/** Random choices that the same seed repeats. */
export interface Random {
  /** Returns a number from 0 up to, but not including, 1. */
  readonly next: () => number;
  readonly pick: <Entry>(entries: readonly Entry[]) => Entry;
  readonly chance: (share: number) => boolean;
}

export function createRandom(seed: number): Random {
  let state = seed;
  const next = () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
  return {
    next,
    pick: (entries) => {
      const picked = entries[Math.floor(next() * entries.length)];
      if (picked === undefined) throw new Error('There is nothing to choose from');
      return picked;
    },
    chance: (share) => next() < share,
  };
}
