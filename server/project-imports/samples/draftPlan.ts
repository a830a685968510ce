/*
 * Draws a two-page PDF of an unfinished plan and states beside it what is read from that PDF. The
 * labels of places and cables feed both the drawing and the candidates of the reading, so these
 * agree. Cable figures, assignments and connections are written out a second time and have to be
 * changed together with the drawn text. `recognisePdf` finds the plan by the hash of `draftPlan`,
 * so a change to the drawing also needs a new sample file on disk.
 */
import type { PartialPdfAnalysis, PdfCandidate } from '../../../src/core/contracts/projectImports.ts';
import { type PdfPage, writePdf } from '../../documents/writePdf.ts';

const LONG = 842;
const SHORT = 595;
/**
 * Lines meet the boxes at half their height: the PoP box starts at y 270, so its line runs at 270
 * + 23 = 293, from the right edge at 60 + 130 = 190. The coordinates in `lines` are literal and
 * don't follow a change of this size.
 */
const BOX = { width: 130, height: 46 };

type Point = readonly [x: number, y: number];

/** What the plan shows: boxes for the places, and labels beside the lines between them. */
const places = [
  { id: 'pop', kind: 'POP', label: 'PoP-03', address: 'Ahornweg 1', at: [60, 270] },
  { id: 'm1', kind: 'MUFFE', label: 'M1', address: 'Schacht S-301', at: [330, 270] },
  { id: 'kvz-301', kind: 'KVZ', label: 'KVz 301', address: 'Ahornweg 14', at: [640, 150] },
  { id: 'kvz-302', kind: 'KVZ', label: 'KVz 302', address: 'Am Hof 3', at: [640, 390] },
] as const satisfies readonly (Omit<PdfCandidate, 'page' | 'x' | 'y'> & { address: string; at: Point })[];

/**
 * Here `at` is the position of the text, 7 above the line at y 293, whereas for a place it is the
 * top left corner of the box. The candidates take over both as x and y.
 */
const words = [
  { id: 'hk-31', kind: 'CABLE', label: 'HK 31', at: [235, 286] },
  { id: 'vk-301', kind: 'CABLE', label: 'VK 301', at: [500, 286] },
] as const satisfies readonly (Omit<PdfCandidate, 'page' | 'x' | 'y'> & { at: Point })[];

/** The line to KVz 302 ends just before the one that leads to KVz 301, so that it is unclear where it belongs. */
const lines = [
  [190, 293, 330, 293],
  [460, 293, 580, 293, 580, 173, 640, 173],
  [590, 300, 590, 413, 640, 413],
];

const splices = ['HK 31 · HK-Bd 1 – VK 301 · Bd 1 – EVS 1', 'HK 31 · HK-Bd 2 – Reserve'];
/**
 * Printed in the table and quoted in the reading as a reference on page 2, hence one constant.
 */
const reference = 'Reserve zum MFG Ahornhof';

/** In the form that the analysis of a project's documents can read. */
const legend = [
  'PoP 03, Ahornweg 1',
  'Schacht S-301, Ahornweg 8',
  'Muffe M1, Schacht S-301',
  'KVz 301, Ahornweg 14',
  'KVz 302, Am Hof 3',
  'Kabel HK 31, 96F, PoP 03 – M1',
];

const network: PdfPage = {
  width: LONG,
  height: SHORT,
  lines: [
    { text: 'Ahornhof · Entwurf 0.3', x: 40, y: 60, size: 20 },
    { text: 'Trassen noch nicht abgestimmt', x: 40, y: 80 },
    ...places.flatMap(({ label, address, at: [x, y] }) => [
      { text: label, x: x + 10, y: y + 20, size: 13 },
      { text: address, x: x + 10, y: y + 36, size: 10 },
    ]),
    ...words.map(({ label, at: [x, y] }) => ({ text: label, x, y, size: 10 })),
    { text: '96F · 7x14 rot · 240 m', x: 200, y: 310, size: 9 },
    { text: '24F', x: 500, y: 310, size: 9 },
  ],
  strokes: [...places.map(({ at: [x, y] }) => frame(x, y)), ...lines],
};

/**
 * Splices and reference take y 100, 124 and 148. The heading of the legend stays at 220, which
 * leaves room for two more rows.
 */
const table: PdfPage = {
  width: LONG,
  height: SHORT,
  lines: [
    { text: 'Faserzuordnung', x: 40, y: 60, size: 20 },
    ...[...splices, reference].map((text, index) => ({ text, x: 40, y: 100 + index * 24 })),
    { text: 'Legende', x: 40, y: 220, size: 14 },
    ...legend.map((text, index) => ({ text, x: 40, y: 250 + index * 24 })),
  ],
};

/** A half-drawn plan, which can be analysed but isn't complete enough for a project. */
export const draftPlan: Buffer = writePdf([network, table]);

/** What is recognised in the half-drawn plan. */
export const draftReading: Omit<PartialPdfAnalysis, 'sessionId' | 'reviewRevision' | 'modelHash'> = {
  pageCount: 2,
  issues: ['AMBIGUOUS_VECTOR_COMPONENTS'],
  popNodes: [
    {
      id: 'pop',
      designation: 'PoP-03',
      physicalType: 'POP',
      address: 'Ahornweg 1',
      reviewStatus: 'SOURCE_DETECTED_REVIEW_REQUIRED',
    },
  ],
  popReferences: [{ id: 'reserve', text: reference, page: 2 }],
  candidates: [...places, ...words].map(({ id, kind, label, at: [x, y] }) => ({
    ...{ id, kind, label, page: 1, x, y },
  })),
  cables: [
    {
      id: 'hk-31',
      label: 'HK 31',
      rezizCount: 96,
      ductCount: 7,
      ductDiameterMm: 14,
      ductColor: 'rot',
      printedLengthMeters: 240,
    },
    {
      id: 'vk-301',
      label: 'VK 301',
      rezizCount: 24,
      ductCount: null,
      ductDiameterMm: null,
      ductColor: '',
      printedLengthMeters: null,
    },
  ],
  rezizAssignments: [
    { id: 'row-1', observedBd: 1, observedHkBd: 1, evsNumber: 1, reserve: false },
    { id: 'row-2', observedBd: null, observedHkBd: 2, evsNumber: null, reserve: true },
  ],
  connections: [
    {
      id: 'pop-m1',
      sourceId: 'pop',
      targetId: 'm1',
      page: 1,
      segmentIds: ['1'],
      reviewStatus: 'REVIEW_REQUIRED',
      cableId: 'hk-31',
    },
    {
      id: 'm1-kvz',
      sourceId: 'm1',
      targetId: 'kvz-302',
      page: 1,
      segmentIds: ['2', '3', '5', '6'],
      reviewStatus: 'REVIEW_REQUIRED',
      cableId: null,
    },
  ],
};

/**
 * The first corner comes again at the end to close the outline.
 */
function frame(x: number, y: number): number[] {
  const { width, height } = BOX;
  return [x, y, x + width, y, x + width, y + height, x, y + height, x, y];
}
