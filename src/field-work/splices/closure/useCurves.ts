import { type RefObject, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import type { CurveLine } from './spliceCurvePath.ts';

/** The lines of the diagram by splice id, and the area that they cover. */
export interface Curves {
  readonly left: number;
  readonly width: number;
  readonly height: number;
  readonly lines: ReadonlyMap<string, CurveLine>;
}

/** The radius of a dot at the end of a line, including its outline. */
const DOT_ROOM = 7;

const NO_CURVES: Curves = { left: 0, width: 0, height: 0, lines: new Map() };

/**
 * Measures where the lines run, again whenever `layout` or the size of the diagram changes. A splice's line starts
 * at the right edge of the element with the splice's id in `data-source`, and ends at the left edge of the one with
 * the id in `data-target`.
 */
export function useCurves(stage: RefObject<HTMLElement | null>, layout: string): Curves {
  const [curves, setCurves] = useState(NO_CURVES);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `layout` changes whenever the tubes may have moved
  useLayoutEffect(() => {
    const element = stage.current;
    if (!element) return;
    const measure = () => setCurves((known) => measureCurves(element, known));
    measure();
    const observer = new ResizeObserver(measure);
    for (const part of [element, ...element.children]) observer.observe(part);
    // Browsers don't notify a `ResizeObserver` before they print.
    const paper = matchMedia('print');
    const measureForPaper = () => flushSync(measure);
    paper.addEventListener('change', measureForPaper);
    return () => {
      observer.disconnect();
      paper.removeEventListener('change', measureForPaper);
    };
  }, [stage, layout]);
  return curves;
}

/** Measures all tubes in one pass. Unchanged lines keep their reference. */
function measureCurves(stage: HTMLElement, known: Curves): Curves {
  const { left, top, width, height } = stage.getBoundingClientRect();
  if (width <= 0 || height <= 0) return known;
  const endAt = (tube: HTMLElement, side: 'left' | 'right') => {
    // The button is the first element of its row. A note may follow below, so the row can be higher than the
    // button.
    const button = (tube.firstElementChild ?? tube).getBoundingClientRect();
    return { x: tube.getBoundingClientRect()[side] - left, y: button.top + button.height / 2 - top };
  };
  const sources = new Map<string, { readonly x: number; readonly y: number }>();
  for (const tube of stage.querySelectorAll<HTMLElement>('[data-source]')) {
    sources.set(tube.dataset.source ?? '', endAt(tube, 'right'));
  }
  const lines = new Map<string, CurveLine>();
  for (const tube of stage.querySelectorAll<HTMLElement>('[data-target]')) {
    const id = tube.dataset.target ?? '';
    const source = sources.get(id);
    if (!source) continue;
    const target = endAt(tube, 'left');
    const line = { x1: source.x, y1: source.y, x2: target.x, y2: target.y };
    const former = known.lines.get(id);
    lines.set(id, former && isSameLine(former, line) ? former : line);
  }
  const ends = [...lines.values()];
  const from = Math.floor(Math.min(...ends.map(({ x1 }) => x1))) - DOT_ROOM;
  const to = Math.ceil(Math.max(...ends.map(({ x2 }) => x2))) + DOT_ROOM;
  const measured =
    ends.length === 0 ? NO_CURVES : { left: from, width: to - from, height: Math.round(height), lines };
  return isSame(known, measured) ? known : measured;
}

function isSameLine(a: CurveLine, b: CurveLine): boolean {
  return a.x1 === b.x1 && a.y1 === b.y1 && a.x2 === b.x2 && a.y2 === b.y2;
}

function isSame(a: Curves, b: Curves): boolean {
  return (
    a.left === b.left &&
    a.width === b.width &&
    a.height === b.height &&
    a.lines.size === b.lines.size &&
    [...b.lines].every(([id, line]) => a.lines.get(id) === line)
  );
}
