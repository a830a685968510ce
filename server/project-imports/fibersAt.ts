import type { PositionCode } from '../../src/core/contracts/enumerations.ts';
import type { CassetteNumber } from '../../src/core/contracts/importModel.ts';

/** The fibres of a position, counted through the whole EVS. */
export function fibersAt(cassetteNumber: CassetteNumber, positionCode: PositionCode) {
  const rezizStart = (cassetteNumber - 1) * 24 + (positionCode === 'A' ? 1 : 13);
  return { rezizStart, rezizEnd: rezizStart + 11 };
}

/** The same as workbooks write it: "25–36". */
export function writeFibersAt(cassetteNumber: CassetteNumber, positionCode: PositionCode): string {
  const { rezizStart, rezizEnd } = fibersAt(cassetteNumber, positionCode);
  return `${rezizStart}–${rezizEnd}`;
}

/** One spelling for "25–36", "25-36" and "25 — 36". */
export function spellFibers(text: string): string {
  return text.replace(/\s*[-–—]\s*/, '–');
}
