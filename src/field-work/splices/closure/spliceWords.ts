import { type TubeColor, tubeColor } from '../../../core/display/cableColors.ts';
import type { TubeWord } from '../../../core/display/nameTube.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';

export function writeTube(prefix: TubeWord, number: number | undefined): string {
  return `${prefix} ${number ?? '—'}`;
}

export function sourceTubeName({ sourceTubePrefix, sourceTubeNumber }: SpliceRow): string {
  return writeTube(sourceTubePrefix, sourceTubeNumber);
}

export function targetTubeName({ targetTubePrefix, targetTubeNumber }: SpliceRow): string {
  return writeTube(targetTubePrefix, targetTubeNumber);
}

/** Names a splice for screen readers by its cables and tubes. */
export function nameRow(row: SpliceRow): string {
  const source = `${row.sourceCableLabel} · ${sourceTubeName(row)}`;
  return `${source} → ${row.targetCableLabel} · ${targetTubeName(row)}`;
}

export function sourceTubeColor({ sourceTubeNumber, sourceCableColor }: SpliceRow): TubeColor {
  return tubeColor(sourceTubeNumber, sourceCableColor);
}

export function targetTubeColor({ targetTubeNumber, targetCableColor }: SpliceRow): TubeColor {
  return tubeColor(targetTubeNumber, targetCableColor);
}

/** The colour for a tube's lines and dots, which is lighter on a dark background. */
export function strokeOf({ strokeLight, strokeDark }: TubeColor): string {
  return `light-dark(${strokeLight}, ${strokeDark})`;
}
