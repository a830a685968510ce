import { FIBERS_PER_TUBE } from '../../core/contracts/cables.ts';
import type { EvsSlot } from './TopologyModel.ts';

/** Returns the six positions of an EVS (two sides for each of three cassettes), all of them free. */
export function defaultEvsSlots(): EvsSlot[] {
  return [1, 2, 3].flatMap((cassette) =>
    (['A', 'B'] as const).map((side, at): EvsSlot => {
      const before = ((cassette - 1) * 2 + at) * FIBERS_PER_TUBE;
      return {
        cassette,
        side,
        rezizStart: before + 1,
        rezizEnd: before + FIBERS_PER_TUBE,
        status: 'FREE',
        completed: false,
        assignments: [],
        reserves: [],
      };
    }),
  );
}
