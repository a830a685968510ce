import { expect, it } from 'vitest';
import { formatCableSummary, formatOptionalCableSummary } from './formatCableSummary.ts';

it.each([
  [{ cableDesignation: 'HK 7', cableColor: 'BLUE', rezizCount: 144 }, 'HK 7 · Blau · 144F'],
  [
    { cableDesignation: null, cableColor: 'RED', rezizCount: 0 },
    'Rot · Die Gruppen oder Kabelkapazität sind noch nicht bekannt.',
  ],
  [{ cableDesignation: 'HK 7', cableColor: null, rezizCount: 12 }, 'HK 7 · Farbe unbekannt · 12F'],
] as const)('describes the cable %o in one line', (cable, line) => {
  expect(formatCableSummary(cable)).toBe(line);
});

it('says that a chosen cable is no longer available', () => {
  expect(formatOptionalCableSummary(undefined)).toBe('Kabel nicht mehr verfügbar');
});
