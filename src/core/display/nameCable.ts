import { type KnownCable, nameMark, readCableName } from './cableTwins.ts';
import { cleanLabel } from './cleanLabel.ts';

/** What people call a cable among these: one that nobody has named goes by its mark and where it lies. */
export function nameCable(cable: KnownCable, cables: readonly KnownCable[]): string {
  const run = readCableName(cable) ? '' : nameRun(cable);
  return [nameCableBesideEnds(cable, cables), run].filter(Boolean).join(' · ');
}

/** The same for lists that tell of every cable where it lies. */
export function nameCableBesideEnds(cable: KnownCable, cables: readonly KnownCable[]): string {
  return [readCableName(cable), nameMark(cable, cables)].filter(Boolean).join(' · ');
}

function nameRun({ ends, endpoints = [] }: KnownCable): string {
  const points = [...endpoints, ...ends.map(({ endpoint }) => endpoint)];
  const labels = points.map((point) => cleanLabel(point?.label, '')).filter(Boolean);
  return [...new Set(labels)].join(' – ');
}
