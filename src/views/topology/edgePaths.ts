/** Returns the path of a cable from the right side of a card to the next column, with a bend on the way. */
export function orthogonalEdgePath(
  startX: number,
  startY: number,
  endX: number,
  endY: number,
  wantedBendX: number,
): string {
  const [x1, y1, x2, y2] = [finiteOr(startX, 0), finiteOr(startY, 0), finiteOr(endX, 0), finiteOr(endY, 0)];
  if (Math.abs(y2 - y1) < 4) return `M ${at(x1, y1)} L ${at(x2, y2)}`;

  const bend = finiteOr(wantedBendX, (x1 + x2) / 2);
  const radius = Math.min(14, Math.abs(y2 - y1) / 2, Math.abs(bend - x1) / 2, Math.abs(x2 - bend) / 2);
  const rise = y2 > y1 ? radius : -radius;
  return [
    `M ${at(x1, y1)} L ${at(bend - radius, y1)} Q ${at(bend, y1)} ${at(bend, y1 + rise)}`,
    `L ${at(bend, y2 - rise)} Q ${at(bend, y2)} ${at(bend + radius, y2)} L ${at(x2, y2)}`,
  ].join(' ');
}

/** Returns the path of a cable between two cards of the same column, in the shape of a bracket. */
export function sameLevelEdgePath(
  x: number,
  y1: number,
  y2: number,
  wantedWidth: number,
): { readonly path: string; readonly labelX: number; readonly labelY: number } {
  const width = Number.isFinite(wantedWidth) && wantedWidth > 12 ? wantedWidth : 52;
  const [top, bottom] = [Math.min(y1, y2), Math.max(y1, y2)];
  const right = x + width;
  const radius = Math.min(16, Math.max(6, (bottom - top) / 3), width / 2);
  const path = [
    `M ${at(x, top)} L ${at(right - radius, top)} Q ${at(right, top)} ${at(right, top + radius)}`,
    `L ${at(right, bottom - radius)} Q ${at(right, bottom)} ${at(right - radius, bottom)} L ${at(x, bottom)}`,
  ].join(' ');
  return { path, labelX: right + 10, labelY: (top + bottom) / 2 };
}

function at(x: number, y: number): string {
  return `${x.toFixed(1)} ${y.toFixed(1)}`;
}

function finiteOr(value: number, fallback: number): number {
  return Number.isFinite(value) ? value : fallback;
}
