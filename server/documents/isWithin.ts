import type { Rectangle } from '../../src/core/contracts/pageGeometry.ts';

/** Whether the centre of `mark` is inside an area of the same page. */
export function isWithin(mark: Rectangle, area: Rectangle): boolean {
  const [x, y] = middleOf(mark);
  return x > area.x && x < area.x + area.width && y > area.y && y < area.y + area.height;
}

/** Distance between the centres. */
export function distanceBetween(one: Rectangle, other: Rectangle): number {
  const [[x, y], [otherX, otherY]] = [middleOf(one), middleOf(other)];
  return Math.hypot(x - otherX, y - otherY);
}

function middleOf({ x, y, width, height }: Rectangle): readonly [number, number] {
  return [x + width / 2, y + height / 2];
}
