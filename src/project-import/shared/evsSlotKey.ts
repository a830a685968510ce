export interface EvsSlot {
  readonly popId: string;
  readonly evsId: string;
  readonly cassetteNumber: number;
  readonly rezizStart: number;
  readonly rezizEnd: number;
}

/** Names a free slot in a choice, which splits it at "|" again. */
export function evsSlotKey({ popId, evsId, cassetteNumber, rezizStart, rezizEnd }: EvsSlot): string {
  return [popId, evsId, cassetteNumber, rezizStart, rezizEnd].join('|');
}
