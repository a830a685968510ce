import type { RefCallback } from 'react';
import { followGestures } from './followGestures.ts';
import type { TopologyLayout } from './TopologyModel.ts';
import {
  centreOnCard,
  fitDrawing,
  normalizeTopologyViewport,
  revealCard,
  type Size,
  TOPOLOGY_DEFAULT_VIEWPORT,
  type TopologyViewport,
  zoomAbout,
} from './topologyViewport.ts';

/** Controls which part of the drawing is visible, and at which zoom. */
export interface TopologyView {
  /** Shows the whole drawing. */
  readonly fit: () => void;
  /**
   * Moves a node to the middle of the canvas, not counting `coveredWidth` at the right, which another element
   * covers.
   */
  readonly centreOn: (nodeId: string, coveredWidth?: number) => void;
  /** Zooms around the middle of the canvas. */
  readonly zoomBy: (step: number) => void;
  readonly resetZoom: () => void;
  /** Ref for the element that shows the zoom. Its text is also updated during a gesture. */
  readonly percentage: RefCallback<HTMLElement>;
  /** Connects the view with the drawing. Not for buttons outside the canvas. */
  readonly stage: TopologyStage;
}

/** The view after the last movement has ended. The drawing is only rendered again at that moment. */
export interface SettledView {
  readonly viewport: TopologyViewport;
  readonly canvas: Size;
}

export interface TopologyStage {
  /** Lets gestures on `canvas` move `drawing`. Returns a function that stops it. */
  readonly connect: (canvas: HTMLElement, drawing: HTMLElement, onTap: () => void) => () => void;
  /** Sets the drawing. Shows the whole of it when the project changes. */
  readonly show: (layout: TopologyLayout | undefined, projectId: string) => void;
  /**
   * Reports the zoom at which the drawing was rendered. Until the next rendering, a CSS transform scales the
   * drawing from there to the current zoom.
   */
  readonly hasDrawn: (scale: number) => void;
  readonly reveal: (nodeId: string) => void;
  readonly subscribe: (listener: () => void) => () => void;
  /** Undefined until the first view has been determined. */
  readonly settled: () => SettledView | undefined;
}

/** Fits below the toolbar on a page in A4 or Letter, in portrait and in landscape. */
const PAPER_SIZE: Size = { width: 680, height: 520 };
const UNKNOWN_SIZE: Size = { width: 320, height: 320 };

export function createTopologyView(): TopologyView {
  const listeners = new Set<() => void>();
  let shown: { readonly layout: TopologyLayout | undefined; readonly projectId: string } | undefined;
  let fittedProjectId: string | undefined;
  let canvasSize = UNKNOWN_SIZE;
  let drawing: HTMLElement | undefined;
  let drawnScale = 1;
  let percentage: HTMLElement | null = null;
  let live = TOPOLOGY_DEFAULT_VIEWPORT;
  let settled: SettledView | undefined;
  let frame: number | undefined;

  const write = () => {
    cancelFrame();
    if (drawing) {
      drawing.style.transform = `translate(${live.x}px, ${live.y}px) scale(${live.scale / drawnScale})`;
    }
    const shownZoom = `${Math.round(live.scale * 100)}%`;
    // Writing the same text again would cause a page layout in every frame.
    if (percentage && percentage.textContent !== shownZoom) percentage.textContent = shownZoom;
  };
  const cancelFrame = () => {
    if (frame !== undefined) cancelAnimationFrame(frame);
    frame = undefined;
  };
  const move = (viewport: TopologyViewport) => {
    live = normalizeTopologyViewport(viewport, live);
    frame ??= requestAnimationFrame(write);
  };
  const settle = () => {
    write();
    if (!fittedProjectId) return;
    if (settled && isSame(settled.viewport, live) && settled.canvas === canvasSize) return;
    settled = { viewport: live, canvas: canvasSize };
    for (const listener of listeners) listener();
  };
  const set = (viewport: TopologyViewport) => {
    live = normalizeTopologyViewport(viewport, live);
    settle();
  };

  const fitAll = () => {
    if (shown?.layout) set(fitDrawing(shown.layout.bounds, canvasSize));
  };
  const fitOnce = () => {
    if (!drawing || !shown?.layout?.nodes.length || fittedProjectId === shown.projectId) return;
    fittedProjectId = shown.projectId;
    fitAll();
  };
  const lookAt = (nodeId: string, place: typeof centreOnCard) => {
    const card = shown?.layout?.nodeById.get(nodeId);
    if (card) set(place(live, card, canvasSize));
  };

  const measure = (canvas: HTMLElement) => {
    const width = canvas.clientWidth || UNKNOWN_SIZE.width;
    const height = canvas.clientHeight || UNKNOWN_SIZE.height;
    const isOther = Math.abs(width - canvasSize.width) > 1 || Math.abs(height - canvasSize.height) > 1;
    if (isOther) canvasSize = { width, height };
  };

  return {
    fit: fitAll,
    centreOn: (nodeId, coveredWidth = 0) =>
      lookAt(nodeId, (viewport, card, { width, height }) =>
        centreOnCard(viewport, card, { width: width - coveredWidth, height }),
      ),
    zoomBy: (step) => set(zoomAbout(live, step, { x: canvasSize.width / 2, y: canvasSize.height / 2 })),
    resetZoom: () => set({ ...live, scale: 1 }),
    percentage(element) {
      percentage = element;
      write();
    },
    stage: {
      connect(canvas, movedDrawing, onTap) {
        drawing = movedDrawing;
        measure(canvas);
        fitOnce();
        settle();
        const sizes = new ResizeObserver(() => {
          measure(canvas);
          settle();
        });
        sizes.observe(canvas);
        // Shrinks the drawing until the paper shows at least as much of it as the screen.
        const shrink = () => {
          const { width, height } = PAPER_SIZE;
          const zoom = Math.min(1, width / canvasSize.width, height / canvasSize.height);
          canvas.style.cssText = `width: ${width / zoom}px; height: ${height / zoom}px; zoom: ${zoom}`;
        };
        const restore = () => canvas.removeAttribute('style');
        addEventListener('beforeprint', shrink);
        addEventListener('afterprint', restore);
        const stopFollowing = followGestures(canvas, { current: () => live, move, settle, tap: onTap });
        return () => {
          stopFollowing();
          sizes.disconnect();
          removeEventListener('beforeprint', shrink);
          removeEventListener('afterprint', restore);
          cancelFrame();
          drawing = undefined;
        };
      },
      show(layout, projectId) {
        shown = { layout, projectId };
        fitOnce();
      },
      hasDrawn(scale) {
        drawnScale = scale;
        write();
      },
      reveal: (nodeId) => lookAt(nodeId, revealCard),
      subscribe(listener) {
        listeners.add(listener);
        return () => listeners.delete(listener);
      },
      settled: () => settled,
    },
  };
}

function isSame(a: TopologyViewport, b: TopologyViewport): boolean {
  return a.x === b.x && a.y === b.y && a.scale === b.scale;
}
