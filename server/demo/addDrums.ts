/*
 * Receives two deliveries of cable drums and hands drums to cables that lack one. The first
 * delivery must come before the cables are laid, since some of them name a drum from it. The
 * second step must come after the cables have been laid and measured, because it passes over those
 * without a length.
 */
import type { DrumRecord } from '../records/people.ts';
import { measureCable } from '../views/cableView.ts';
import type { Demo } from './Demo.ts';

type Drum = Pick<DrumRecord, 'drumNumber' | 'rezizCount' | 'initialMeters' | 'status'>;

/**
 * The status is written by hand and not derived from the cables. DR-288-01 is empty since HK 1 has
 * markers 1000 and 1385, which takes 385 of its 400 meters.
 */
const stock: readonly Drum[] = [
  { drumNumber: 'DR-288-01', rezizCount: 288, initialMeters: 400, status: 'EMPTY' },
  { drumNumber: 'DR-144-01', rezizCount: 144, initialMeters: 300, status: 'ACTIVE' },
  { drumNumber: 'DR-144-02', rezizCount: 144, initialMeters: 500, status: 'ACTIVE' },
  { drumNumber: 'DR-144-03', rezizCount: 144, initialMeters: 500, status: 'ACTIVE' },
  { drumNumber: 'DR-96-01', rezizCount: 96, initialMeters: 4000, status: 'ACTIVE' },
  { drumNumber: 'DR-48-01', rezizCount: 48, initialMeters: 200, status: 'ACTIVE' },
  { drumNumber: 'DR-24-01', rezizCount: 24, initialMeters: 100, status: 'EMPTY' },
  { drumNumber: 'DR-24-02', rezizCount: 24, initialMeters: 2000, status: 'RETURNED' },
];

const laterStock: readonly Drum[] = [
  { drumNumber: 'DR-288-02', rezizCount: 288, initialMeters: 1000, status: 'ACTIVE' },
  { drumNumber: 'DR-72-01', rezizCount: 72, initialMeters: 400, status: 'EMPTY' },
  { drumNumber: 'DR-48-03', rezizCount: 48, initialMeters: 4000, status: 'ACTIVE' },
  { drumNumber: 'DR-24-03', rezizCount: 24, initialMeters: 6000, status: 'ACTIVE' },
];

export function addDrums(demo: Demo): void {
  receive(demo, 90, stock);
}

/** Adds larger drums, and chooses a drum for each cable that has been laid without one. */
export function addLaterDrums(demo: Demo): void {
  receive(demo, 61, laterStock);
  const drums = [...demo.company.drums.values()];
  // Goes through the cables of every project, not just those of the demo site.
  for (const cable of [...demo.records.projects.values()].flatMap(({ cables }) => [...cables.values()])) {
    // Keeps a drum that was chosen when the cable was laid.
    if (cable.cableDrumId !== null || measureCable(cable) === null) continue;
    // Picks the drum received last with the same count, whatever its status. Of these deliveries,
    // a count of 24 gets DR-24-03, and 72 gets DR-72-01 although that is empty. Without a match,
    // the cable stays without a drum.
    cable.cableDrumId = drums.findLast(({ rezizCount }) => rezizCount === cable.rezizCount)?.id ?? null;
  }
}

/**
 * Inserts the drums in the order of the list. `addLaterDrums` relies on this order when it
 * searches from the end.
 */
function receive({ company, by, office }: Demo, daysAgo: number, drums: readonly Drum[]): void {
  const change = by(office, daysAgo);
  for (const drum of drums) {
    const id = change.newId();
    const origin = { createdAt: change.at, version: 0, supplier: 'Kabelwerk Nord', note: null };
    company.drums.set(id, { id, ...origin, ...drum });
  }
}
