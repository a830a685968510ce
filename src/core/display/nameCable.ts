import { type KnownCable, nameMark, readCableName } from './cableTwins.ts';
import { cleanLabel } from './cleanLabel.ts';

/**
 * Returns the display name of a cable, with its mark if needed (`nameMark`). If the cable has no name, adds the
 * points that it connects. `cables` are all known cables of the project.
 */
export function nameCable(cable: KnownCable, cables: readonly KnownCable[]): string {
  const run = readCableName(cable) ? '' : nameRun(cable);
  return [nameCableBesideEnds(cable, cables), run].filter(Boolean).join(' · ');
}

/** Like `nameCable`, but for lists that already show which points each cable connects. */
export function nameCableBesideEnds(cable: KnownCable, cables: readonly KnownCable[]): string {
  return [readCableName(cable), nameMark(cable, cables)].filter(Boolean).join(' · ');
}

function nameRun({ ends, endpoints = [] }: KnownCable): string {
  const points = [...endpoints, ...ends.map(({ endpoint }) => endpoint)];
  const labels = points.map((point) => cleanLabel(point?.label, '')).filter(Boolean);
  return [...new Set(labels)].join(' – ');
}
