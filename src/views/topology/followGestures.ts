import { followFingers, type Point, type TopologyViewport, zoomAbout } from './topologyViewport.ts';

/** The view that the gestures move. */
export interface Movable {
  readonly current: () => TopologyViewport;
  readonly move: (viewport: TopologyViewport) => void;
  /** Called when a movement has ended. */
  readonly settle: () => void;
  /** Called after a tap on an empty part of the drawing. */
  readonly tap: () => void;
}

interface Gesture {
  readonly pointerIds: readonly number[];
  readonly from: readonly Point[];
  readonly start: TopologyViewport;
  /** Whether the gesture started on a card or another control, which then handles a tap itself. */
  readonly isOnControl: boolean;
  hasMoved: boolean;
}

export const TOPOLOGY_PAN_THRESHOLD = 6;
export const TOPOLOGY_ZOOM_SETTLE_MS = 120;
/** The distance of a whole zoom step. A mouse reports a larger one for each notch of its wheel. */
const WHEEL_STEP_PX = 40;
/** The same for a pinch on a trackpad, which browsers report as a wheel with Ctrl and much shorter distances. */
const PINCH_STEP_PX = 10;

/**
 * Lets one finger move the view, two fingers move and zoom it, and the wheel zoom it. The mouse also moves the
 * view, unless the drag starts on a card or another control. Returns a function that removes the listeners.
 */
export function followGestures(canvas: HTMLElement, view: Movable): () => void {
  const pointers = new Map<number, Point>();
  let gesture: Gesture | undefined;
  let hasDragged = false;
  let wheelRest: ReturnType<typeof setTimeout> | undefined;
  let pendingZoom = 0; // less than the smallest change of the view's zoom

  const pointOf = ({ clientX, clientY }: MouseEvent): Point => {
    const { left, top } = canvas.getBoundingClientRect();
    return { x: clientX - left - canvas.clientLeft, y: clientY - top - canvas.clientTop };
  };

  /** Starts a gesture at the current positions of the first two fingers. */
  const begin = (hasMoved: boolean, isOnControl = false) => {
    const held = [...pointers].slice(0, 2);
    // Not for a finger on a card or another control: a tap wouldn't reach the control if the canvas captured it.
    if (!isOnControl) for (const [id] of held) capture(canvas, id);
    gesture = {
      pointerIds: held.map(([id]) => id),
      from: held.map(([, point]) => point),
      start: view.current(),
      isOnControl,
      hasMoved,
    };
    canvas.dataset.moving = '';
  };

  const stop = () => {
    gesture = undefined;
    delete canvas.dataset.moving;
  };

  const press = (event: PointerEvent) => {
    const isMouse = event.pointerType === 'mouse';
    const isOnControl =
      event.target instanceof Element && event.target.closest('button, a, input, select, textarea') !== null;
    if (pointers.size === 0) hasDragged = false;
    if (isMouse && (event.button !== 0 || isOnControl)) return;
    pointers.set(event.pointerId, pointOf(event));
    if (pointers.size === 1) begin(false, isOnControl);
    if (pointers.size === 2) {
      hasDragged = true;
      begin(true);
    }
  };

  const drag = (event: PointerEvent) => {
    if (!pointers.has(event.pointerId)) return;
    const point = pointOf(event);
    pointers.set(event.pointerId, point);
    if (!gesture?.pointerIds.includes(event.pointerId)) return;
    const [start] = gesture.from;
    gesture.hasMoved ||=
      start !== undefined && Math.hypot(point.x - start.x, point.y - start.y) >= TOPOLOGY_PAN_THRESHOLD;
    if (!gesture.hasMoved) return;
    hasDragged = true;
    const to = gesture.pointerIds.flatMap((id) => pointers.get(id) ?? []);
    view.move(followFingers(gesture.start, gesture.from, to));
  };

  const release = (event: PointerEvent) => {
    if (!pointers.delete(event.pointerId)) return;
    const ended = gesture;
    if (!ended?.pointerIds.includes(event.pointerId)) return;
    stop();
    if (pointers.size > 0) begin(true);
    view.settle();
    if (event.type === 'pointerup' && !ended.hasMoved && !ended.isOnControl) view.tap();
  };

  const turnWheel = (event: WheelEvent) => {
    event.preventDefault();
    if (!event.deltaY) return;
    // A trackpad sends many short distances. Don't read `deltaMode`: Firefox would then report lines, not pixels.
    const [wholeStep, distance] =
      event.ctrlKey || event.metaKey ? [0.12, PINCH_STEP_PX] : [0.14, WHEEL_STEP_PX];
    pendingZoom -= wholeStep * Math.min(1, Math.max(-1, event.deltaY / distance));
    const step = Math.round(pendingZoom * 100) / 100;
    pendingZoom -= step;
    view.move(zoomAbout(view.current(), step, pointOf(event)));
    if (gesture) begin(true);
    clearTimeout(wheelRest);
    wheelRest = setTimeout(view.settle, TOPOLOGY_ZOOM_SETTLE_MS);
  };

  /**
   * Ends the gesture when the window loses the focus, since the page may never be told that the finger was lifted.
   */
  const letGo = () => {
    pointers.clear();
    clearTimeout(wheelRest);
    stop();
    view.settle();
  };

  const closing = new AbortController();
  const { signal } = closing;
  canvas.addEventListener('pointerdown', press, { signal });
  canvas.addEventListener('wheel', turnWheel, { signal, passive: false });
  canvas.addEventListener('lostpointercapture', (event) => event.target === canvas && release(event), {
    signal,
  });
  // The end of a movement must not count as a click on the card under the last finger.
  canvas.addEventListener('click', (event) => hasDragged && event.detail > 0 && event.stopPropagation(), {
    signal,
    capture: true,
  });
  window.addEventListener('pointermove', drag, { signal });
  window.addEventListener('pointerup', release, { signal });
  window.addEventListener('pointercancel', release, { signal });
  window.addEventListener('blur', letGo, { signal });
  document.addEventListener('visibilitychange', letGo, { signal });
  return () => {
    closing.abort();
    clearTimeout(wheelRest);
  };
}

function capture(canvas: HTMLElement, pointerId: number): void {
  try {
    canvas.setPointerCapture(pointerId);
  } catch {
    // The finger has just been lifted, and the event for that follows.
  }
}
