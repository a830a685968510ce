import type { CableConnectionWithDrum, CableEnd } from '../core/contracts/cables.ts';
import type { OfferedDrum } from './cables/sortCableDrums.ts';

export const projectId = 'aaaaaaaa-0000-4000-8000-000000000001';
const bundleId = 'aaaaaaaa-0000-4000-8000-000000000002';

export const cableDrums: readonly OfferedDrum[] = [
  drum(1, 'DR-96-10', 96, 1812),
  drum(2, 'DR-96-2', 96, 1812),
  drum(3, 'DR-288-1', 288, 4057),
  { ...drum(4, 'DR-96-1', 96, 0), status: 'EMPTY' },
];

export function makeCable(fields: Partial<CableConnectionWithDrum> = {}): CableConnectionWithDrum {
  const id = fields.id ?? 'cccccccc-0000-4000-8000-000000000001';
  return {
    id,
    projectId,
    version: 1,
    lineIdentifier: 'K1',
    legacyLabel: false,
    rezizCount: 96,
    fibersPerTube: 12,
    tubeCount: 8,
    origin: 'POP',
    cableDesignation: 'HK-12A07',
    cableNote: null,
    calculatedLength: null,
    ends: [
      makeEnd({ id: `${id.slice(0, -1)}a`, side: 'A' }),
      makeEnd({ id: `${id.slice(0, -1)}b`, side: 'B' }),
    ],
    hasCompletedWork: false,
    popId: null,
    popSide: 'B',
    cableDrumId: null,
    ...fields,
  };
}

export function makeEnd(fields: Partial<CableEnd> = {}): CableEnd {
  const isStart = fields.side !== 'B';
  return {
    id: 'eeeeeeee-0000-4000-8000-000000000001',
    connectionId: 'cccccccc-0000-4000-8000-000000000001',
    side: 'A',
    version: 1,
    marker: null,
    markerIssue: null,
    physicalLabelInstalled: false,
    microductId: null,
    microduct: {
      id: 'dddddddd-0000-4000-8000-000000000001',
      bundleId,
      projectId,
      number: 3,
      color: 'BLUE',
      identifier: null,
      diameter: 7,
      note: null,
      version: 1,
    },
    bundle: { id: bundleId, designation: '12×7 Nord' },
    endpoint: {
      id: `bbbbbbbb-0000-4000-8000-00000000000${isStart ? 1 : 2}`,
      type: isStart ? 'MUFFE' : 'KVZ',
      label: isStart ? 'M1' : '12A07',
      address: isStart ? 'Hauptstraße 3' : 'Lindenallee 14',
    },
    ...fields,
  };
}

function drum(index: number, drumNumber: string, rezizCount: number, remainingMeters: number): OfferedDrum {
  const id = `dddddddd-0000-4000-8000-00000000010${index}`;
  return { id, drumNumber, rezizCount, status: 'ACTIVE', remainingMeters };
}
