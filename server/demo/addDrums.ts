import type { Demo } from './Demo.ts';

const stock = [
  { drumNumber: 'DR-288-01', rezizCount: 288, initialMeters: 400, status: 'EMPTY' },
  { drumNumber: 'DR-144-01', rezizCount: 144, initialMeters: 300, status: 'ACTIVE' },
  { drumNumber: 'DR-144-02', rezizCount: 144, initialMeters: 500, status: 'ACTIVE' },
  { drumNumber: 'DR-144-03', rezizCount: 144, initialMeters: 500, status: 'ACTIVE' },
  { drumNumber: 'DR-96-01', rezizCount: 96, initialMeters: 4000, status: 'ACTIVE' },
  { drumNumber: 'DR-48-01', rezizCount: 48, initialMeters: 200, status: 'ACTIVE' },
  { drumNumber: 'DR-24-01', rezizCount: 24, initialMeters: 100, status: 'ACTIVE' },
  { drumNumber: 'DR-24-02', rezizCount: 24, initialMeters: 2000, status: 'RETURNED' },
] as const;

export function addDrums({ company, by, office }: Demo): void {
  const change = by(office, 90);
  for (const drum of stock) {
    const id = change.newId();
    const origin = { createdAt: change.at, version: 0, supplier: 'Kabelwerk Nord', note: null };
    company.drums.set(id, { id, ...origin, ...drum });
  }
}
