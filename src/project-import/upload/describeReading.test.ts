import { expect, it } from 'vitest';
import { describeAssignment, describeCable } from './describeReading.ts';

const cable = { id: 'a', label: 'HK 31', rezizCount: 96, ductCount: 7, ductDiameterMm: 14 };

it.each([
  [{ ...cable, ductColor: 'rot', printedLengthMeters: 240 }, 'HK 31 · 96F · 7×14 mm · rot · 240\u00a0m'],
  [
    { ...cable, rezizCount: null, ductDiameterMm: null, ductColor: '', printedLengthMeters: null },
    'HK 31 · unbekannt',
  ],
])('describes what is known about the cable %j', (read, text) => {
  expect(describeCable(read, 'unbekannt')).toBe(text);
});

it.each([
  [{ observedBd: 1, observedHkBd: 2, evsNumber: 3, reserve: false }, 'Bd 1 · HK-Bd 2 · EVS 3'],
  [{ observedBd: null, observedHkBd: null, evsNumber: null, reserve: true }, 'Bd ? · HK-Bd ? · Reserve'],
])('describes what is known about the row %j', (read, text) => {
  expect(describeAssignment({ id: 'a', ...read }, 'Reserve')).toBe(text);
});
