import type { Change } from '../Change.ts';
import type { CompanyRecord, DrumRecord } from '../records/people.ts';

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

export type DemoDrums = ReadonlyMap<(typeof stock)[number]['drumNumber'], DrumRecord>;

/** The company's cable drums, by number. */
export function addDrums(company: CompanyRecord, change: Change): DemoDrums {
  const drums = stock.map((input): [(typeof input)['drumNumber'], DrumRecord] => {
    const drum: DrumRecord = {
      id: change.newId(),
      createdAt: change.at,
      version: 0,
      supplier: 'Kabelwerk Nord',
      note: null,
      ...input,
    };
    company.drums.set(drum.id, drum);
    return [input.drumNumber, drum];
  });
  return new Map(drums);
}
