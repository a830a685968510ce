import { Plus } from 'lucide-react';
import { useState } from 'react';
import { Link, MemoryRouter, Route, Routes } from 'react-router';
import { afterEach, expect, it, vi } from 'vitest';
import { type Locator, page } from 'vitest/browser';
import './ignoreSecondTap.ts';
import { renderForTest } from './renderForTest.ts';

// The taps of a test must not count as the first ones for the next test.
afterEach(() => wait(500));

const pointers: readonly (readonly [pointer: string, doubleTap: (control: Locator) => Promise<void>])[] = [
  ['a mouse', (control) => control.dblClick({ delay: 50 })],
  ['a finger', doubleTouch],
];

it.each(pointers)(
  'a double tap with %s on a link doesn’t hit the page that it opens, but later taps do',
  async (_, doubleTap) => {
    const onRecord = vi.fn();
    renderForTest(<Pages onRecord={onRecord} />);
    await expect.element(page.getByRole('link')).toBeVisible();
    await doubleTap(page.getByRole('link'));
    await expect.element(page.getByRole('button')).toBeVisible();
    expect(onRecord).not.toHaveBeenCalled();
    expect(document.activeElement).toBe(document.body);
    await wait(500);
    await doubleTap(page.getByRole('button'));
    expect(onRecord).toHaveBeenCalledTimes(2);
  },
);

it.each(pointers)('quick taps with %s on buttons that stay in place all count', async (_, doubleTap) => {
  renderForTest(<Stepper />);
  await expect.element(page.getByRole('status')).toBeVisible();
  await doubleTap(page.getByRole('button', { name: 'More' }));
  await doubleTap(page.getByRole('button', { name: 'More' }));
  await doubleTap(page.getByRole('button', { name: 'Less' }));
  await expect.element(page.getByRole('status')).toHaveTextContent('4 + 2');
});

it('taps beside the label of a checkbox count', async () => {
  const onChange = vi.fn();
  renderForTest(
    <label>
      <input type="checkbox" onChange={({ target }) => onChange(target.checked)} /> Pipes
    </label>,
  );
  await expect.element(page.getByText('Pipes')).toBeVisible();
  await doubleTouch(page.getByText('Pipes'), 20);
  expect(onChange.mock.calls).toEqual([[true], [false]]);
});

/**
 * Dispatches the events of two taps on an iPhone, which reports each tap as the first one. Touch browsers move the
 * click of an inaccurate finger to the nearest control, here by `offset` pixels.
 */
async function doubleTouch(control: Locator, offset = 0): Promise<void> {
  const { left, top, width, height } = control.element().getBoundingClientRect();
  const place = { clientX: left + width / 2, clientY: top + height / 2, bubbles: true, cancelable: true };
  for (let count = 0; count < 2; count += 1) {
    const hit = document.elementFromPoint(place.clientX, place.clientY);
    const finger = { ...place, clientY: place.clientY + offset, pointerType: 'touch' };
    hit?.dispatchEvent(new PointerEvent('pointerdown', finger));
    hit?.dispatchEvent(new MouseEvent('click', { ...place, detail: 1 }));
    await wait(50);
  }
}

function wait(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

function Pages({ onRecord }: { readonly onRecord: () => void }) {
  const checklist = (
    <button type="button" style={{ width: '100%', height: '100vh' }} onClick={onRecord}>
      Record
    </button>
  );
  return (
    <MemoryRouter>
      <Routes>
        <Route path="/" element={<Link to="/checklist">Checklist</Link>} />
        <Route path="/checklist" element={checklist} />
      </Routes>
    </MemoryRouter>
  );
}

/** Two narrow buttons side by side. Each tap replaces the icon that it hits. */
function Stepper() {
  const [more, setMore] = useState(0);
  const [less, setLess] = useState(0);
  return (
    <>
      <button type="button" aria-label="More" onClick={() => setMore((count) => count + 1)}>
        <Plus key={more} size={20} />
      </button>
      <button type="button" aria-label="Less" onClick={() => setLess((count) => count + 1)}>
        <Plus key={less} size={20} />
      </button>
      <p role="status">
        {more} + {less}
      </p>
    </>
  );
}
