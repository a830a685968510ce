/**
 * Test helper: returns the distance of each end of a line in a closure's diagram from its tube, in pixels.
 * End-to-end tests send the function's source to the page, so it must not use other code of this project.
 */
export function measureLineGaps(): number[] {
  return [...document.querySelectorAll<SVGElement>('.curves g')].flatMap((line) =>
    (['source', 'target'] as const).map((end, index) => {
      const dot = line.querySelectorAll('circle')[index]?.getBoundingClientRect() ?? new DOMRect();
      const row = document.querySelector(`[data-${end}="${line.dataset.row}"]`);
      const tube = row?.firstElementChild?.getBoundingClientRect() ?? new DOMRect();
      const edge = row?.getBoundingClientRect()[end === 'source' ? 'right' : 'left'] ?? 0;
      return Math.hypot(dot.x + dot.width / 2 - edge, dot.y + dot.height / 2 - tube.y - tube.height / 2);
    }),
  );
}
