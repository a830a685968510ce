import type { Concept } from './Concept.ts';
import { soundConcept } from './soundConcept.ts';

/**
 * A fibre concept as it was read from its plan, including mistakes: two swapped letters in an address, a duct whose
 * text and drawing differ in colour, a cabinet whose header states one tube too many, and a reserve at an EVS that
 * doesn't exist. Layout and splices are those of `soundConcept`.
 */
export const erlenhof: Concept = {
  ...soundConcept,
  ProjectInfo: [['Erlenhof', 'Musterstadt', '1.3', 'Stadtwerke Musterstadt', 'Planungsbüro Nord', '']],
  PoP: [['P-1', 'PoP-07', 'POP', 'Erlenallee 1', 'Musterstadt', '', 'CONFIRMED']],
  Schacht: [
    ['S-1', 'S-701', 'Erlenweg 3', 'Musterstadt', '', '', '', ''],
    ['S-2', 'S-702', 'Erlenwge 21', 'Musterstadt', '', '', '', ''],
    ['S-3', 'S-703', 'Ahornweg 1', 'Musterstadt', '', 2, 6, ''],
  ],
  KVz: [
    ['KVz-1', 'KVz 711', 'Erlenweg 9', 'Musterstadt', 'Gr. 1', 2, 24, 3, 12, 20, ''],
    ['KVz-2', 'KVz 712', 'Erlenallee 14', 'Musterstadt', 'Gr. 1', 2, 24, 2, 10, 18, ''],
    ['KVz-3', 'KVz 713', 'Erlenweg 17', 'Musterstadt', 'Gr. 1', 1, 12, 1, 6, 9, ''],
  ],
  Cables: [
    ['K-1', 'HK 71', 96, 'Hauptkabel', 'schwarz', '7x14 rot', 7, 14, 'rot', 380, ''],
    ['K-2', 'HK 72', 48, 'Hauptkabel', 'schwarz', '7x14 grün', 7, 14, 'grün', 240, ''],
    ['K-3', 'HK 73', 48, 'Hauptkabel', 'schwarz', '7x14 blau', 7, 14, 'blau', 160, ''],
    ['K-4', 'VK 711', 24, 'Verteilerkabel', 'schwarz', '12x7 grün', 12, 7, 'gelb', 85, ''],
    ['K-5', 'VK 712', 48, 'Verteilerkabel', 'schwarz', '12x7 weiß', 12, 7, 'weiß', 290, ''],
    ['K-6', 'VK 713', 12, 'Verteilerkabel', 'schwarz', '12x7 braun', 12, 7, 'braun', 110, ''],
  ],
  SpliceMap: soundConcept.SpliceMap.map((row) =>
    row.includes('RESERVE') && row.includes('K-1') && row.includes(8)
      ? ['M-1', '', '', 'K-1', 8, 'RESERVE', '', '', 15, 'REVIEW_REQUIRED', '']
      : row,
  ),
  EVSSpliceMap: [
    ...soundConcept.EVSSpliceMap,
    ['', '', '', '', '', 'K-5', 3, 'RESERVE', '', 'CONFIRMED'],
    ['', '', '', '', '', 'K-5', 4, 'RESERVE', '', 'CONFIRMED'],
  ],
};
