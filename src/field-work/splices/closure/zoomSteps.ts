const [LEAST, MOST, STEP] = [0.75, 1.45, 0.15];

export function canZoom(zoom: number, direction: 1 | -1): boolean {
  return direction === 1 ? zoom < MOST : zoom > LEAST;
}

export function zoomBy(zoom: number, direction: 1 | -1): number {
  const next = Math.round((zoom + direction * STEP) * 100) / 100;
  return Math.min(MOST, Math.max(LEAST, next));
}
