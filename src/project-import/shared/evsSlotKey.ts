export interface EvsSlot {
  readonly popId: string;
  readonly evsId: string;
  readonly cassetteNumber: number;
  readonly rezizStart: number;
  readonly rezizEnd: number;
}

/** Returns a key that identifies a free position among the options of a select. */
export function evsSlotKey({ popId, evsId, cassetteNumber, rezizStart, rezizEnd }: EvsSlot): string {
  return [popId, evsId, cassetteNumber, rezizStart, rezizEnd].join('|');
}
