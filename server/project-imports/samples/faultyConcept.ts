import type { Concept } from './Concept.ts';

/**
 * The fibre concept of a hurried planner. It has a mistake for every panel of the import, and all of them can be
 * corrected there.
 */
export const faultyConcept: Concept = {
  ProjectInfo: [['Ulmenhof', 'Musterstadt', '0.9', 'Stadtwerke Musterstadt', 'Planungsbüro Nord', '']],
  // The street is missing, and the POP has to be reviewed.
  PoP: [['P-1', 'PoP-04', 'POP', '', 'Musterstadt', '', 'REVIEW_REQUIRED']],
  // S-3 has no address, and S-4 is missing.
  Schacht: [
    ['S-1', 'S-401', 'Ulmenallee 3', 'Musterstadt', '', '', '', ''],
    ['S-2', 'S-402', 'Ulmenallee 21', 'Musterstadt', '', '', '', ''],
    ['S-3', 'S-403', '', 'Musterstadt', '', 4, 9, ''],
  ],
  // The header of KVz 401 states more tubes than the splices deliver.
  KVz: [
    ['KVz-1', 'KVz 401', 'Ulmenallee 8', 'Musterstadt', 'Gr. 1', 3, 36, 3, 12, 20, ''],
    ['KVz-2', 'KVz 402', 'Mühlweg 14', 'Musterstadt', 'Gr. 1', 2, 24, 2, 10, 18, ''],
    ['KVz-3', 'KVz 403', 'Kirchgasse 2', 'Musterstadt', 'Gr. 2', 4, 48, 4, 24, 41, ''],
    ['KVz-4', 'KVz 404', 'Ulmenallee 17', 'Musterstadt', 'Gr. 1', 1, '', '', 6, 9, ''],
    ['KVz-5', 'KVz 405', 'Mühlweg 30', 'Musterstadt', 'Gr. 2', 3, '', '', 15, 27, ''],
  ],
  Muffe: [
    ['M-1', 'S-1', 'M1', 'BRANCHING', ''],
    ['M-2', 'S-2', 'M2', 'TRANSIT_1_TO_1', ''],
    ['M-3', 'S-3', 'M3', 'HOUSE_DISTRIBUTION', ''],
    ['M-4', 'S-4', 'M4', 'BRANCHING', ''],
  ],
  // The duct of VK 401 has an unknown colour. The splices number the tubes of VK 402 from 3 instead of 1, counting
  // on from the positions of HK 1 on the same EVS, and name one tube more than VK 405 has.
  Cables: [
    ['K-1', 'HK 1', 144, 'Hauptkabel', 'schwarz', '7x14 rot', 7, 14, 'rot', 380, ''],
    ['K-2', 'HK 2', 72, 'Hauptkabel', 'schwarz', '7x14 grün', 7, 14, 'grün', 240, ''],
    ['K-3', 'HK 3', 72, 'Hauptkabel', 'schwarz', '7x14 blau', 7, 14, 'blau', 190, ''],
    ['K-4', 'VK 401', 24, 'Verteilerkabel', 'schwarz', '12x7', 12, 7, 'neongelb', 85, ''],
    ['K-5', 'VK 402', 24, 'Verteilerkabel', 'schwarz', '12x7 gelb', 12, 7, 'gelb', 290, ''],
    ['K-6', 'VK 403', 48, 'Verteilerkabel', 'schwarz', '12x7 weiß', 12, 7, 'weiß', 130, ''],
    ['K-7', 'HK 4', 72, 'Hauptkabel', 'schwarz', 'DN50', '', '', '', 510, ''],
    ['K-8', 'VK 404', 12, 'Verteilerkabel', 'schwarz', '12x7 rosa', 12, 7, 'rosa', 110, ''],
    ['K-9', 'VK 405', 24, 'Verteilerkabel', 'schwarz', '12x7 braun', 12, 7, 'braun', 340, ''],
  ],
  // The connection of HK 2 has to be reviewed, and that of VK 404 has no end.
  Connections: [
    ['K-1', 'PoP', 'P-1', 'Muffe', 'M-1', 'TRUNK', '', 'CONFIRMED'],
    ['K-2', 'Muffe', 'M-1', 'Muffe', 'M-2', 'TRANSIT', '', 'REVIEW_REQUIRED'],
    ['K-3', 'Muffe', 'M-2', 'Muffe', 'M-3', 'TRANSIT', '', 'CONFIRMED'],
    ['K-4', 'Muffe', 'M-1', 'KVz', 'KVz-1', 'BRANCH', '', 'CONFIRMED'],
    ['K-5', 'PoP', 'P-1', 'KVz', 'KVz-2', 'DIRECT', '', 'CONFIRMED'],
    ['K-6', 'Muffe', 'M-4', 'KVz', 'KVz-3', 'BRANCH', '', 'CONFIRMED'],
    ['K-7', 'PoP', 'P-1', 'Muffe', 'M-4', 'TRUNK', '', 'CONFIRMED'],
    ['K-8', 'KVz', 'KVz-1', 'KVz', '', 'LOOP', '', 'CONFIRMED'],
    ['K-9', 'PoP', 'P-1', 'KVz', 'KVz-5', 'DIRECT', '', 'CONFIRMED'],
  ],
  SpliceMap: [
    ['M-1', 'K-1', 1, 'K-4', 1, 'SPLICE', 'KVz-1', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 2, 'K-4', 2, 'SPLICE', 'KVz-1', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 3, 'K-2', 1, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 4, 'K-2', 2, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 5, 'K-2', 3, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 6, 'K-2', 4, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 7, 'K-2', 5, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 8, 'K-2', 6, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    // Tubes 9 and 10 of HK 1 are undecided, and no row mentions tubes 11 and 12.
    ['M-1', '', '', 'K-1', 9, 'RESERVE', '', '', '', 'REVIEW_REQUIRED', ''],
    ['M-1', '', '', 'K-1', 10, 'RESERVE', '', '', '', 'REVIEW_REQUIRED', ''],
    // Tubes 4 to 6 can be confirmed together.
    ['M-2', 'K-2', 1, 'K-3', 1, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-2', 'K-2', 2, 'K-3', 2, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-2', 'K-2', 3, 'K-3', 3, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-2', 'K-2', 4, 'K-3', 4, 'TRANSIT', '', '', '', 'REVIEW_REQUIRED', ''],
    ['M-2', 'K-2', 5, 'K-3', 5, 'TRANSIT', '', '', '', 'REVIEW_REQUIRED', ''],
    ['M-2', 'K-2', 6, 'K-3', 6, 'TRANSIT', '', '', '', 'REVIEW_REQUIRED', ''],
    ['M-3', 'K-3', 1, '', '', 'HOUSE_DROP', '', 'Lerchenweg 3', '', 'CONFIRMED', ''],
    ['M-3', 'K-3', 2, '', '', 'HOUSE_DROP', '', 'Lerchenweg 5', '', 'CONFIRMED', ''],
    ['M-3', 'K-3', 3, '', '', 'HOUSE_DROP', '', 'Lerchenweg 7', '', 'CONFIRMED', ''],
    ['M-3', 'K-3', 4, '', '', 'HOUSE_DROP', '', 'Lerchenweg 9', '', 'CONFIRMED', ''],
    ['M-3', '', '', 'K-3', 5, 'RESERVE', '', '', '', 'CONFIRMED', ''],
    ['M-3', '', '', 'K-3', 6, 'RESERVE', '', '', '', 'CONFIRMED', ''],
    ['M-4', 'K-7', 1, 'K-6', 1, 'SPLICE', 'KVz-3', '', '', 'CONFIRMED', ''],
    ['M-4', 'K-7', 2, 'K-6', 2, 'SPLEISS', 'KVz-3', '', '', 'CONFIRMED', ''],
    ['M-4', 'K-7', 3, 'K-6', 3, 'SPLICE', 'KVz-3', '', '', 'CONFIRMED', ''],
    ['M-4', 'K-7', 4, 'K-6', 4, 'SPLICE', 'KVz-3', '', '', 'CONFIRMED', ''],
    ['M-4', '', '', 'K-7', 5, 'RESERVE', '', '', 2, 'CONFIRMED', 'Reserve laut Auftraggeber'],
    ['M-4', '', '', 'K-7', 6, 'RESERVE', '', '', '', 'CONFIRMED', ''],
  ],
  EVS: [
    ['E-1', 1, 1, ''],
    ['E-2', 2, 1, ''],
    ['E-3', 3, 2, ''],
    ['E-4', 4, 2, ''],
  ],
  EVSSpliceMap: [
    ['E-1', 1, 1, 'A', '1–12', 'K-1', 1, 'ACTIVE', '', 'CONFIRMED'],
    ['E-1', 1, 1, 'B', '13–24', 'K-1', 2, 'ACTIVE', '', 'CONFIRMED'],
    // These rows count the fibres of the second cassette from 1 again.
    ['E-1', 1, 2, 'A', '1–12', 'K-1', 3, 'ACTIVE', '', 'CONFIRMED'],
    ['E-1', 1, 2, 'B', '13–24', 'K-1', 4, 'ACTIVE', '', 'CONFIRMED'],
    // Both rows claim position A, while B is free.
    ['E-1', 1, 3, 'A', '', 'K-1', 5, 'ACTIVE', '', 'CONFIRMED'],
    ['E-1', 1, 3, 'A', '', 'K-1', 6, 'ACTIVE', '', 'CONFIRMED'],
    ['E-2', 2, 1, 'A', '1–12', 'K-1', 7, 'ACTIVE', '', 'CONFIRMED'],
    ['E-2', 2, 1, 'B', '13–24', 'K-1', 8, 'ACTIVE', '', 'REVIEW_REQUIRED'],
    ['', '', '', '', '', 'K-1', 9, 'RESERVE', '', 'CONFIRMED'],
    ['', '', '', '', '', 'K-1', 10, 'RESERVE', '', 'CONFIRMED'],
    ['', '', '', '', '', 'K-1', 11, 'UNASSIGNED', '', ''],
    ['', '', '', '', '', 'K-1', 12, 'UNASSIGNED', '', ''],
    ['E-2', 2, 2, 'A', '25–36', 'K-5', 3, 'ACTIVE', '', 'CONFIRMED'],
    ['E-2', 2, 2, 'B', '37–48', 'K-5', 4, 'ACTIVE', '', 'CONFIRMED'],
    // The tubes of HK 4 have no positions yet.
    ['', '', '', '', '', 'K-7', 1, 'ACTIVE', '', ''],
    ['', '', '', '', '', 'K-7', 2, 'ACTIVE', '', ''],
    ['', '', '', '', '', 'K-7', 3, 'ACTIVE', '', ''],
    ['', '', '', '', '', 'K-7', 4, 'ACTIVE', '', ''],
    ['', '', '', '', '', 'K-7', 5, 'RESERVE', '', 'CONFIRMED'],
    ['', '', '', '', '', 'K-7', 6, 'RESERVE', '', 'CONFIRMED'],
    ['E-3', 3, 1, 'A', '1–12', 'K-9', 1, 'ACTIVE', '', 'CONFIRMED'],
    ['E-3', 3, 1, 'B', '13–24', 'K-9', 2, 'ACTIVE', '', 'CONFIRMED'],
    ['E-3', 3, 2, 'A', '25–36', 'K-9', 3, 'ACTIVE', '', 'CONFIRMED'],
  ],
};
