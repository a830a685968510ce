import type { Rectangle } from '../../src/core/contracts/pageGeometry.ts';

/** Whether the middle of a mark lies in an area of the same page. */
export function isWithin(mark: Rectangle, area: Rectangle): boolean {
  const [x, y] = [mark.x + mark.width / 2, mark.y + mark.height / 2];
  return x > area.x && x < area.x + area.width && y > area.y && y < area.y + area.height;
}
