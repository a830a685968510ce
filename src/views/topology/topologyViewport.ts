import type { TopologyLayout, TopologyLayoutNode } from './TopologyModel.ts';

/** Position of the drawing's origin on the canvas, and the zoom. */
export interface TopologyViewport {
  readonly x: number;
  readonly y: number;
  readonly scale: number;
}

export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** A part of the drawing, in the drawing's coordinates. */
export interface Area {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

export const TOPOLOGY_DEFAULT_VIEWPORT: TopologyViewport = { x: 24, y: 24, scale: 1 };
export const TOPOLOGY_MIN_ZOOM = 0.2;
export const TOPOLOGY_MAX_ZOOM = 3;
const MARGIN = 16;

export function clampTopologyZoom(factor: number, fallback = 1): number {
  if (Number.isFinite(factor) && factor > 0) {
    return Math.round(Math.min(TOPOLOGY_MAX_ZOOM, Math.max(TOPOLOGY_MIN_ZOOM, factor)) * 100) / 100;
  }
  return fallback >= TOPOLOGY_MIN_ZOOM && fallback <= TOPOLOGY_MAX_ZOOM ? fallback : 1;
}

/** Rounds a view to whole pixels and an allowed zoom. Keeps the previous value for anything that isn't a number. */
export function normalizeTopologyViewport(
  { x, y, scale }: TopologyViewport,
  previous = TOPOLOGY_DEFAULT_VIEWPORT,
): TopologyViewport {
  const normal = {
    x: Math.round(Number.isFinite(x) ? x : previous.x),
    y: Math.round(Number.isFinite(y) ? y : previous.y),
    scale: clampTopologyZoom(scale, previous.scale),
  };
  return Object.values(normal).every(Number.isFinite) ? normal : TOPOLOGY_DEFAULT_VIEWPORT;
}

/** Shows the whole drawing. If it is too large even at the lowest zoom, shows it from its left or top edge. */
export function fitDrawing(bounds: TopologyLayout['bounds'], canvas: Size): TopologyViewport {
  const room = { width: Math.max(280, canvas.width), height: Math.max(260, canvas.height) };
  const width = Number.isFinite(bounds.width) ? Math.max(1, bounds.width) : 640;
  const height = Number.isFinite(bounds.height) ? Math.max(1, bounds.height) : 360;
  const scale = clampTopologyZoom(
    Math.min(1.15, (room.width - 2 * MARGIN) / width, (room.height - 2 * MARGIN) / height),
  );
  const place = (length: number, whole: number) => (length > whole ? MARGIN : (whole - length) / 2);
  return normalizeTopologyViewport({
    x: place(width * scale, room.width),
    y: place(height * scale, room.height),
    scale,
  });
}

/** Moves a card to the middle, at a zoom at which it can be read. */
export function centreOnCard(
  { scale: former }: TopologyViewport,
  card: TopologyLayoutNode,
  canvas: Size,
): TopologyViewport {
  const scale = clampTopologyZoom(Math.min(1.25, Math.max(0.85, former)));
  return {
    x: canvas.width / 2 - (card.x + card.width / 2) * scale,
    y: canvas.height / 2 - (card.y + card.height / 2) * scale,
    scale,
  };
}

/** Moves the view just far enough to make the whole card visible. */
export function revealCard(
  { x, y, scale }: TopologyViewport,
  card: TopologyLayoutNode,
  canvas: Size,
): TopologyViewport {
  const shift = (start: number, length: number, room: number) => {
    const toStart = MARGIN - start;
    const toEnd = room - MARGIN - (start + length);
    return toStart > 0 ? toStart : Math.max(toStart, Math.min(0, toEnd));
  };
  return {
    x: x + shift(x + card.x * scale, card.width * scale, canvas.width),
    y: y + shift(y + card.y * scale, card.height * scale, canvas.height),
    scale,
  };
}

/** Changes the zoom so that whatever is at `point` stays there. */
export function zoomAbout(viewport: TopologyViewport, step: number, point: Point): TopologyViewport {
  const current = clampTopologyZoom(viewport.scale);
  return carry({ ...viewport, scale: current }, point, point, clampTopologyZoom(current + step, current));
}

/** Returns the view after one finger, or two, have moved from the positions `from` to the positions `to`. */
export function followFingers(
  start: TopologyViewport,
  from: readonly Point[],
  to: readonly Point[],
): TopologyViewport {
  const spread = distance(to) / Math.max(1, distance(from));
  const scale = from.length > 1 ? clampTopologyZoom(start.scale * spread, start.scale) : start.scale;
  return carry(start, middle(from), middle(to), scale);
}

/**
 * Returns the part of the drawing to render: the view and, in each direction, `around` times the canvas size. The
 * default is enough for a drag across the whole canvas.
 */
export function areaToDraw({ x, y, scale }: TopologyViewport, { width, height }: Size, around = 1): Area {
  return {
    left: (-around * width - x) / scale,
    top: (-around * height - y) / scale,
    right: ((1 + around) * width - x) / scale,
    bottom: ((1 + around) * height - y) / scale,
  };
}

/** Sets the zoom to `scale` and moves the view so that whatever was at `from` is at `to`. */
function carry(viewport: TopologyViewport, from: Point, to: Point, scale: number): TopologyViewport {
  const growth = scale / viewport.scale;
  return { x: to.x - (from.x - viewport.x) * growth, y: to.y - (from.y - viewport.y) * growth, scale };
}

function distance([a, b]: readonly Point[]): number {
  return a && b ? Math.hypot(b.x - a.x, b.y - a.y) : 0;
}

function middle(points: readonly Point[]): Point {
  const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
  return { x: mean(points.map(({ x }) => x)), y: mean(points.map(({ y }) => y)) };
}
