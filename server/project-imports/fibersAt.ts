import type { PositionCode } from '../../src/core/contracts/enumerations.ts';
import type { CassetteNumber } from '../../src/core/contracts/importModel.ts';

/** Returns the fibres of a position, counted through the whole EVS. */
export function fibersAt(cassetteNumber: CassetteNumber, positionCode: PositionCode) {
  const rezizStart = (cassetteNumber - 1) * 24 + (positionCode === 'A' ? 1 : 13);
  return { rezizStart, rezizEnd: rezizStart + 11 };
}

/** Returns the fibres of a position in the notation of workbooks: "25–36". */
export function writeFibersAt(cassetteNumber: CassetteNumber, positionCode: PositionCode): string {
  const { rezizStart, rezizEnd } = fibersAt(cassetteNumber, positionCode);
  return `${rezizStart}–${rezizEnd}`;
}

/** Unifies the spelling of "25–36", "25-36" and "25 — 36". */
export function spellFibers(text: string): string {
  return text.replace(/\s*[-–—]\s*/, '–');
}
