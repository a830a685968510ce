/** From one card's right side to the next column, with a bend on the way. */
export function orthogonalEdgePath(
  startX: number,
  startY: number,
  endX: number,
  endY: number,
  wantedBendX: number,
): string {
  const [x1, y1, x2, y2] = [finiteOr(startX, 0), finiteOr(startY, 0), finiteOr(endX, 0), finiteOr(endY, 0)];
  if (Math.abs(y2 - y1) < 4) return writePath('M', x1, y1, 'L', x2, y2);

  const bend = finiteOr(wantedBendX, (x1 + x2) / 2);
  const radius = Math.min(14, Math.abs(y2 - y1) / 2, Math.abs(bend - x1) / 2, Math.abs(x2 - bend) / 2);
  const rise = y2 > y1 ? radius : -radius;
  return writePath(
    ...['M', x1, y1, 'L', bend - radius, y1, 'Q', bend, y1, bend, y1 + rise],
    ...['L', bend, y2 - rise, 'Q', bend, y2, bend + radius, y2, 'L', x2, y2],
  );
}

/** A bracket between two cards of one column. */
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
  const path = writePath(
    ...['M', x, top, 'L', right - radius, top, 'Q', right, top, right, top + radius],
    ...['L', right, bottom - radius, 'Q', right, bottom, right - radius, bottom, 'L', x, bottom],
  );
  return { path, labelX: right + 10, labelY: (top + bottom) / 2 };
}

function writePath(...parts: readonly (string | number)[]): string {
  return parts.map((part) => (typeof part === 'number' ? part.toFixed(1) : part)).join(' ');
}

function finiteOr(value: number, fallback: number): number {
  return Number.isFinite(value) ? value : fallback;
}
