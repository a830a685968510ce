import type { ImportCable } from '../../src/core/contracts/importModel.ts';

/** A tube that a row of the splice maps names. */
export interface Tube {
  readonly cable: ImportCable;
  readonly number: number;
}

export function keyOfTube({ cable, number }: Tube): string {
  return `${cable.key}#${number}`;
}
