/*
 * Moves and zooms the drawing by touch, wheel, pointer and keyboard, and measures where its cards
 * end up in the window. `showDrawing` renders `Sight`, which holds the view and the selection
 * around one fixed layout: a POP with a cable to each of 60 KVZ. A test first waits with
 * `settledPlace` until a card is visible, then sends input and lets some frames pass with
 * `nextFrames` or polls before it measures again. The expected numbers build on the first zoom of
 * 20%.
 */
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { layoutTopology } from './layoutTopology.ts';
import { TopologyCanvas } from './TopologyCanvas.tsx';
import type { TopologyEdge, TopologyNode } from './TopologyModel.ts';
import { topologyHighlight } from './topologyHighlight.ts';
import { useTopologyView } from './useTopologyView.ts';

/**
 * Enough nodes that the last ones aren't rendered at first. The keyboard test depends on this:
 * `K59` must be absent until the focus moves there.
 */
const kvzIds = Array.from({ length: 60 }, (_, index) => `K${index}`);
const layout = layoutTopology(
  [nodeOf('POP', 'P'), ...kvzIds.map((id) => nodeOf('KVZ', id))],
  kvzIds.map((id) => cableTo(id)),
);

/**
 * Exact, because `KVz K5` would otherwise also match `KVz K50` to `KVz K59`.
 */
const card = (name: string) => page.getByRole('button', { name, exact: true });

it('follows a finger beside the cards, and distinguishes a tap from a drag', async () => {
  const { onSelect, onClear } = showDrawing();
  const start = await settledPlace('PoP P');
  await touch('touchStart', [300, 300]);
  await touch('touchMove', [220, 330]);
  await nextFrames();
  const [x, y] = place('PoP P');
  // The finger went 80 pixels to the left and 30 down, so the card should have done the same.
  // `lag` is the distance still missing.
  const lag = Math.hypot(start[0] - 80 - x, start[1] + 30 - y);
  expect(lag).toBeLessThan(30); // up to this distance the browser assumes a tap
  await touch('touchEnd');
  expect(onClear).not.toHaveBeenCalled();

  // This finger moves by 3 and 2 pixels, less than 4 in total, so it counts as a tap. The card has
  // to stay where the drag left it.
  await touch('touchStart', [300, 300]);
  await touch('touchMove', [297, 302]);
  await touch('touchEnd');
  await expect.poll(() => onClear.mock.calls.length).toBe(1);
  expect(place('PoP P')).toEqual([x, y]);
  expect(onSelect).not.toHaveBeenCalled();
});

it('moves with one finger on a card, zooms with two, and selects the card only after a tap', async () => {
  const { onSelect, onClear } = showDrawing();
  const start = await settledPlace('PoP P');
  await touch('touchStart', [start[0] + 10, start[1] + 8]);
  await touch('touchMove', [start[0] + 10, start[1] + 88]);
  await touch('touchEnd');
  await nextFrames();
  // The finger moved down by 80 pixels. The 30 that may be missing are the same tolerance as in
  // the test above.
  expect(place('PoP P')[1]).toBeGreaterThan(start[1] + 50);

  // Some browsers send a click even after a short movement.
  const element = card('PoP P').element();
  const [x, y] = place('PoP P');
  for (const [type, clientX] of [
    ['pointerdown', x],
    ['pointermove', x + 7],
    ['pointerup', x + 7],
    ['click', x + 7],
  ] as const) {
    // The events have to bubble, so that listeners on the elements around the card receive them. A
    // `detail` of 1 marks a click made with a pointer; a click from the keyboard has 0.
    const at = { clientX, clientY: y, bubbles: true, detail: 1 };
    element.dispatchEvent(new PointerEvent(type, { ...at, pointerId: 9, pointerType: 'touch' }));
  }
  await nextFrames();
  expect(place('PoP P')).toEqual([x + 7, y]);

  // The card has just moved to `x + 7`, so this point is again 10 pixels from its left edge.
  const onCard = [x + 17, y + 8] as const;
  await touch('touchStart', onCard);
  // The distance between the fingers grows from 100 to 200 pixels, which doubles the zoom from 20%
  // to 40%. The first finger rests, so the card stays beneath it and `onCard` still hits it in the
  // last step.
  await touch('touchStart', onCard, [x + 117, y + 8]);
  await touch('touchMove', onCard, [x + 217, y + 8]);
  await expect.element(page.getByRole('status')).toHaveTextContent('40%');
  await touch('touchEnd', onCard);
  await touch('touchEnd');
  await nextFrames();
  expect([onSelect.mock.calls, onClear.mock.calls]).toEqual([[], []]);

  // The browser itself ignores a tap directly after a quick movement, so try again.
  const tapUntilSelected = async () => {
    // Look before tapping: another tap after a successful one would add a second call, and the
    // poll expects exactly one.
    if (onSelect.mock.calls.length > 0) return onSelect.mock.calls;
    await touch('touchStart', onCard);
    await touch('touchEnd');
    return [];
  };
  await expect.poll(tapUntilSelected, { interval: 500 }).toEqual([['P']]);
});

it('zooms with the wheel around the pointer, and renders again once the wheel is idle', async () => {
  showDrawing();
  const [x, y] = await settledPlace('PoP P');
  const canvas = document.querySelector('.topology-canvas');
  // `dispatchEvent` returns false if a listener has prevented the default action. The loop below
  // expects that of every turn, as the page would otherwise scroll along.
  const turn = (deltaY: number) =>
    canvas?.dispatchEvent(new WheelEvent('wheel', { deltaY, clientX: x, clientY: y, cancelable: true }));
  // The scale of the last rendering, which lags behind the percentage: the status already says
  // 160% while the cards may still be enlarged from 0.2.
  const drawn = () => document.querySelector<HTMLElement>('.enlarged')?.style.transform;
  expect(drawn()).toBe('scale(0.2)');
  for (let step = 0; step < 10; step++) expect(turn(-100)).toBe(false);
  await nextFrames();
  expect(page.getByRole('status').element().textContent).toBe('160%');
  const enlarged = place('PoP P');
  // Positions are rounded to whole pixels, and the zoom enlarges that error eight times.
  expect(Math.hypot(enlarged[0] - x, enlarged[1] - y)).toBeLessThan(8);
  await expect.poll(drawn).toBe('scale(1.6)');
  // Rendering at the new scale must not shift anything, so the position is compared exactly here.
  expect(place('PoP P')).toEqual(enlarged);
});

it('zooms by the distance on a trackpad, which sends many small turns, and back again', async () => {
  showDrawing();
  await settledPlace('PoP P');
  const canvas = document.querySelector('.topology-canvas');
  // Browsers report a pinch on a trackpad as a wheel event with `ctrlKey`.
  const turn = async (deltaY: number, ctrlKey = false) => {
    for (let part = 0; part < 40; part++) canvas?.dispatchEvent(new WheelEvent('wheel', { deltaY, ctrlKey }));
    await nextFrames();
    return page.getByRole('status').element().textContent;
  };
  // The zoom grows by addition. 40 turns of 1 add 14 points (20 to 34), 40 turns of 3 add 42 (34
  // to 76), and 40 turns of 4 take away 56 (76 to 20). With `ctrlKey`, 40 turns of 1 add 48.
  expect(await turn(-1)).toBe('34%');
  expect(await turn(-3)).toBe('76%');
  expect(await turn(4)).toBe('20%');
  expect(await turn(-1, true)).toBe('68%');
});

it('at a low zoom, widens the cables to the selected card threefold and fades all others as one layer', async () => {
  showDrawing();
  await settledPlace('PoP P');
  await userEvent.click(card('KVz K0'));
  // Computed widths are in units of the drawing, so they are multiplied by the zoom of 0.2: a
  // width of 15 is seen as 3 pixels, a width of 5 as 1.
  const cables = [...document.querySelectorAll('.cable')].map((cable) => ({
    seenWidth: Number.parseFloat(getComputedStyle(cable).strokeWidth) * 0.2,
    layer: cable.parentElement,
    opacity: getComputedStyle(cable.parentElement ?? cable).opacity,
  }));
  // The cables of the selected node are drawn last, above the others. `K0` has just one.
  expect(cables.at(-1)).toMatchObject({ seenWidth: 3, opacity: '1' });
  const others = cables.slice(0, -1);
  // Without this check, the loop below would also pass if there were no other cables.
  expect(others.length).toBeGreaterThan(10);
  const [{ layer } = {}] = others;
  for (const cable of others) expect(cable).toEqual({ seenWidth: 1, layer, opacity: '0.25' });
});

it('keeps the view in place when the window loses the focus during a drag', async () => {
  showDrawing();
  const [x, y] = await settledPlace('PoP P');
  const canvas = document.querySelector('.topology-canvas');
  const point = (type: string, clientX: number) =>
    canvas?.dispatchEvent(new PointerEvent(type, { pointerId: 7, clientX, clientY: 300, bubbles: true }));
  point('pointerdown', 300);
  point('pointermove', 340);
  // Ends the drag at 340, so the card has moved by 40 pixels. If the drag went on, the next event
  // would make it 100.
  window.dispatchEvent(new Event('blur'));
  point('pointermove', 400);
  await nextFrames();
  expect(place('PoP P')).toEqual([x + 40, y]);
});

it('moves the focus to every card by keyboard, along columns and cables, and brings the card into view', async () => {
  const { onSelect } = showDrawing();
  await settledPlace('PoP P');
  await userEvent.tab();
  await expect.element(card('PoP P')).toHaveFocus();
  await expect.element(card('KVz K59')).not.toBeInTheDocument();
  // Up stays in the column, left and right follow a cable. End leads to a card that isn't rendered
  // yet, so it has to be drawn before it can take the focus.
  for (const [key, name] of [
    ['{End}', 'KVz K59'],
    ['{ArrowUp}', 'KVz K58'],
    ['{ArrowLeft}', 'PoP P'],
    ['{ArrowRight}', 'KVz K0'],
    ['{End}', 'KVz K59'],
  ] as const) {
    await userEvent.keyboard(key);
    await expect.element(card(name)).toHaveFocus();
    await expect.element(card(name)).toBeInViewport({ ratio: 0.99 });
  }
  await userEvent.keyboard('{Enter}');
  // Exactly one call: moving the focus alone selects nothing.
  expect(onSelect.mock.calls).toEqual([['K59']]);
});

/** Returns the position of a card in the window. */
function place(name: string): [number, number] {
  // Rounded, so that tests can compare positions with `toEqual` despite fractions of a pixel.
  const { left, top } = card(name).element().getBoundingClientRect();
  return [Math.round(left), Math.round(top)];
}

async function settledPlace(name: string) {
  await expect.element(card(name)).toBeVisible();
  return place(name);
}

async function nextFrames() {
  for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
}

/** Sends a touch event with one finger at each of the given positions. */
async function touch(
  type: 'touchStart' | 'touchMove' | 'touchEnd',
  ...fingers: (readonly [number, number])[]
) {
  // The browser expects positions in the outer page, but tests count from the corner of their own
  // frame. With a frame that starts at 100 and is shown at half size, 300 becomes 250. Without a
  // frame the width is 0, and the scale falls back to 1.
  const { left, top, width } = window.frameElement?.getBoundingClientRect() ?? new DOMRect();
  // The test's frame may be displayed at a reduced size.
  const scale = width / innerWidth || 1;
  const touchPoints = fingers.map(([x, y], id) => ({ x: left + x * scale, y: top + y * scale, id }));
  await cdp().send('Input.dispatchTouchEvent', { type, touchPoints });
}

function nodeOf(kind: TopologyNode['kind'], id: string): TopologyNode {
  return {
    ...{ id, kind, label: id, address: 'Dorfstraße 1', rawStatus: '', status: 'IN_PROGRESS' },
    ...{ progressPercent: 40, checklist: [], evsNumbers: [] },
  };
}

function cableTo(targetId: string): TopologyEdge {
  return {
    ...{ id: `to ${targetId}`, type: 'POP_TO_KVZ', sourceId: 'P', targetId, label: `Kabel ${targetId}` },
    ...{
      mark: '',
      rezizCount: 12,
      cableColor: 'BLACK',
      lengthMeters: null,
      isLoop: false,
      isTransit: false,
      markers: [],
    },
  };
}

function showDrawing() {
  const onSelect = vi.fn();
  const onClear = vi.fn();
  renderForTest(<Sight onSelect={onSelect} onClear={onClear} />);
  return { onSelect, onClear };
}

/**
 * Takes the place of the surrounding screen. The `output` element has the role `status`, which is
 * how the tests read the zoom. `onClear` is only reported and leaves the selection as it is.
 */
function Sight({ onSelect, onClear }: { onSelect: (id: string) => void; onClear: () => void }) {
  const view = useTopologyView(layout, 'p');
  const [selectedId, setSelectedId] = useState<string | null>(null);
  return (
    <>
      <output ref={view.percentage} />
      <div style={{ height: 400 }}>
        <TopologyCanvas
          view={view}
          layout={layout}
          nodes={layout.nodes}
          edges={layout.edges}
          selectedId={selectedId}
          highlight={topologyHighlight(layout, selectedId)}
          hasLabels
          projectName="Auenviertel"
          onSelect={(id) => {
            setSelectedId(id);
            onSelect(id);
          }}
          onClear={onClear}
        />
      </div>
    </>
  );
}
