import type {
  PreviewCable,
  PreviewEvsUnit,
  PreviewKvz,
  PreviewModel,
  PreviewMuffeAssignment,
  PreviewMuffePlan,
  PreviewPopAssignment,
  PreviewReserve,
} from '../core/contracts/importPreview.ts';

/** Records of a preview. Each test overrides the fields that it is about. */
export const testCable: PreviewCable = {
  key: 'cable:K-1',
  cableDesignation: 'HK 1',
  connectionType: 'MUFFE_TO_POP',
  endA: { kind: 'POP', key: 'pop:P-1' },
  endB: { kind: 'MUFFE', key: 'muffe:M-1' },
  endALabel: 'PoP-01',
  endBLabel: 'S-101 · M1',
  rezizCount: 96,
  tubeCount: 8,
  cableColor: 'BLACK',
  ductSpecRaw: '7x14 rot',
  isConduitOnly: false,
  designLengthMeters: 420,
};

export const testKvz: PreviewKvz = {
  key: 'kvz:KVz-1',
  number: 'KVz 201',
  address: 'Lindenweg 8',
  plannedCassettes: 2,
  incomingCableKey: 'cable:K-4',
  incomingCableDesignation: 'VK 201',
  incomingCableColor: 'BLACK',
  incomingDuctSpec: '12x7 gelb',
  isDirectFromPop: false,
};

export const testEvs: PreviewEvsUnit = {
  key: 'evs:E-1',
  popKey: 'pop:P-1',
  number: 1,
  cableHints: ['HK 1'],
  popDesignation: 'PoP-01',
  occupiedCount: 1,
  freeCount: 5,
  totalPositions: 6,
  slots: [],
};

export const testSplice: PreviewMuffeAssignment = {
  key: 'splice-1',
  targetKind: 'TUBE',
  sourceCableDesignation: 'HK 1',
  sourceCableColor: 'BLACK',
  sourceTube: 1,
  targetCableKey: 'cable:K-4',
  targetCableDesignation: 'VK 201',
  targetCableColor: 'BLACK',
  targetTube: 1,
  targetLabel: null,
  houseDropDescription: null,
  isTransit: false,
};

export const testReserve: PreviewReserve = {
  key: 'reserve-1',
  cableDesignation: 'HK 1',
  cableColor: 'BLACK',
  tube: 7,
  reserveStatus: 'STANDARD_RESERVE',
  referenceEvsNumber: null,
  note: null,
};

export const testMuffePlan: PreviewMuffePlan = {
  muffeKey: 'muffe:M-1',
  schachtNumber: 'S-101',
  muffeDesignation: 'M1',
  role: 'BRANCHING',
  schachtAddress: 'Lindenweg 2',
  cables: [],
  assignments: [],
  reserves: [],
};

export const testPopSplice: PreviewPopAssignment = {
  key: 'pop-splice-1',
  sourceCableKey: 'cable:K-1',
  sourceCableDesignation: 'HK 1',
  sourceCableColor: 'BLACK',
  sourceTube: 1,
  evsNumber: 1,
  cassetteNumber: 1,
  positionCode: 'A',
  isReserveDownstream: false,
  downstreamLabel: null,
};

export const testPreview: PreviewModel = {
  project: { name: 'Lindenhof', locality: 'Musterstadt' },
  pops: [
    {
      key: 'pop:P-1',
      designation: 'PoP-01',
      physicalType: 'POP',
      address: 'Bahnhofstraße 1',
      recognitionStatus: 'SOURCE_IDENTIFIED',
    },
  ],
  kvzs: [testKvz],
  muffes: [],
  evsUnits: [testEvs],
  cables: [testCable],
  muffePlans: [],
  popPlans: [],
};
