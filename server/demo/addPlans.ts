/*
 * Adds the planning project's documents from page descriptions kept as constants below. Each
 * version is given the record of the one before it, so they must be added from oldest to newest.
 * The labels on the pages are also the data that an analysis works with: `addImportReview` looks
 * up PoP Nord, S40 and VK 11 by name, so renaming them here affects it.
 */
import type { PdfPage } from '../documents/writePdf.ts';
import { addPlanDocument } from './addPlanDocument.ts';
import type { Demo } from './Demo.ts';

/** Adds plans to Birkenpark: one in three versions, the last two with the same pages, and one not analysed yet. */
export function addPlans(demo: Demo): void {
  const { planning: project } = demo;
  const title = 'Faserkonzept Birkenpark';
  // Version A has just the first page, so B differs from it while C does not differ from B.
  const first = addPlanDocument(demo, project, {
    ...{ title, documentVersion: 'A' },
    pages: planPages.slice(0, 1),
    daysAgo: 50,
  });
  const second = addPlanDocument(demo, project, {
    ...{ title, documentVersion: 'B', previous: first },
    pages: planPages,
    daysAgo: 40,
  });
  const current = addPlanDocument(demo, project, {
    ...{ title, documentVersion: 'C', previous: second },
    pages: planPages,
    daysAgo: 30,
  });
  // Set on the newest version, as `addImportReview` starts from the primary document.
  current.isPrimary = true;
  addPlanDocument(demo, project, {
    ...{ title: 'Trassenplan Nord', documentVersion: '1' },
    pages: planPages.slice(1, 2),
    daysAgo: 20,
  });
}

/**
 * Printed 28 apart from y 120, so these 13 rows end at 456. The legend begins at 560, which leaves
 * room for three more rows.
 */
const objects = [
  'PoP Nord, Nordring 1',
  'EVS 70, PoP Nord',
  'EVS 71, PoP Nord',
  'Schacht S40, Uferweg 40',
  'Schacht S41, Uferweg 62',
  'Muffe M9, Schacht S40',
  'Muffe M10, Schacht S41',
  'Muffe M11, Schacht S42',
  'KVz 301, Lindenweg 4',
  'KVz 302, Lindenweg 18',
  'KVz 303, Ahornweg 7',
  'KVz 306, Ahornweg 11',
  'KVz 105, Birkenring 105',
];
/** Repeats two labels of other lines, and contradicts one of them. */
const legend = ['Legende', 'KVz 303, Ahornweg 7', 'Kabel VK 11, 48F, M9 – KVz 303'];
/**
 * KVz 304 and KVz 305 appear as cable ends here, but not among the objects above. Rows are 180
 * apart, and each has two strokes. The seventh bends to y 1540; an eighth would reach 1720, beyond
 * the page height of 1684.
 */
const cables = [
  'Kabel HK 9, 96F, PoP Nord – M9',
  'Kabel HK 10, 96F, M9 – M10',
  'Kabel VK 9, 96F, M9 – KVz 301',
  'Kabel VK 10, 48F, M9 – KVz 302',
  'Kabel VK 11, 48F, M10 – KVz 303',
  'Kabel VK 12, 50F, M10 – KVz 304',
  'Kabel VK 13, 24F, M10 – KVz 305',
];
/**
 * Tube 1 of HK 9 is listed twice, once for VK 9 and once for EVS 70, so these rows compete for it.
 */
const allocations = [
  'HK 9 Bd 1 auf VK 9 Bd 1',
  'HK 9 Bd 2 auf VK 9 Bd 2',
  'HK 9 Bd 3 auf VK 10 Bd 1',
  'HK 9 Bd 4 Reserve',
  'HK 9 Bd 1 auf EVS 70, Kassette 1 A',
  'HK 9 weiter als HK 10',
  'Verband MRV 20, 12 × 10 mm',
  'MRV 20 Rohr 1 rot',
  'MRV 20 Rohr 2 grün',
];

/** A portrait page, a large landscape page and a rotated page. */
export const planPages: readonly PdfPage[] = [
  {
    width: 595,
    height: 842,
    lines: [
      { text: 'Faserkonzept', x: 50, y: 70, size: 22 },
      ...objects.map((text, row) => ({ text, x: 50, y: 120 + row * 28 })),
      ...legend.map((text, row) => ({ text, x: 50, y: 560 + row * 28 })),
    ],
  },
  {
    width: 2384,
    height: 1684,
    lines: [
      { text: 'Trassenplan', x: 120, y: 140, size: 48 },
      ...cables.map((text, row) => ({ text, x: 240, y: 380 + row * 180, size: 20 })),
    ],
    strokes: cables.flatMap((_, row) => [
      [200, 400 + row * 180, 1900, 400 + row * 180],
      [1900, 400 + row * 180, 1900, 460 + row * 180, 2200, 460 + row * 180],
    ]),
  },
  {
    width: 595,
    height: 842,
    rotation: 90,
    lines: [
      { text: 'Belegung Muffe M9', x: 50, y: 70, size: 18 },
      ...allocations.map((text, row) => ({ text, x: 50, y: 120 + row * 28 })),
    ],
  },
];
