import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { makeCable, makeEnd } from '../editingFixtures.ts';
import { CableLabel } from './CableLabel.tsx';

const cable = makeCable({
  ends: [makeEnd({ id: 'a', side: 'A' }), makeEnd({ id: 'b', side: 'B', bundle: null, microduct: null })],
});

it.each([
  [undefined, 'HK-12A07 · 96F → 12A07 · Lindenallee 14 · 12×7 Nord · 3 · Blau · 7 mm'],
  [cable.ends[1]?.endpoint.id, 'HK-12A07 · 96F → M1 · Hauptstraße 3'],
])('names the end opposite to the object from which the cable is seen', async (objectId, text) => {
  renderForTest(
    <p data-testid="label">
      <CableLabel cable={cable} objectId={objectId} />
    </p>,
  );
  await expect
    .poll(() => document.querySelector('[data-testid="label"]')?.textContent?.replace(/\s+/g, ' ').trim())
    .toBe(text);
});

it.each([
  [cable.ends[0]?.endpoint.id, /Anfangsmarkierung.* 20.m → Endmarkierung.*\?$/],
  [cable.ends[1]?.endpoint.id, /Endmarkierung.*\? → Anfangsmarkierung.* 20.m$/],
])('begins with the marker where the user is', async (objectId, readings) => {
  const [a, b] = cable.ends;
  const ends = [{ ...makeEnd(a), marker: 20 }, makeEnd(b)];
  renderForTest(<CableLabel cable={{ ...cable, ends }} objectId={objectId} withReadings withoutName />);
  await expect.element(page.getByText('96F')).toHaveTextContent(readings);
});
