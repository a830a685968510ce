import type { Concept } from './Concept.ts';

/**
 * A small fibre concept without mistakes. It has a branching closure, a transit closure and one for houses; one
 * cabinet behind a closure, one fed directly by the POP, and one behind another cabinet.
 */
export const soundConcept: Concept = {
  ProjectInfo: [['Lindenhof', 'Musterstadt', '2.1', 'Stadtwerke Musterstadt', 'Planungsbüro Nord', '']],
  PoP: [['P-1', 'PoP-01', 'POP', 'Bahnhofstraße 1', 'Musterstadt', '', 'CONFIRMED']],
  Schacht: [
    ['S-1', 'S-101', 'Lindenweg 2', 'Musterstadt', '', '', '', ''],
    ['S-2', 'S-102', 'Lindenweg 20', 'Musterstadt', '', '', '', ''],
    ['S-3', 'S-103', 'Ahornweg 1', 'Musterstadt', '', 2, 6, ''],
  ],
  KVz: [
    ['KVz-1', 'KVz 201', 'Lindenweg 8', 'Musterstadt', 'Gr. 1', 2, 24, 2, 12, 20, ''],
    ['KVz-2', 'KVz 202', 'Bahnhofstraße 14', 'Musterstadt', 'Gr. 1', 2, 24, 2, 10, 18, ''],
    ['KVz-3', 'KVz 203', 'Lindenweg 16', 'Musterstadt', 'Gr. 1', 1, 12, 1, 6, 9, ''],
  ],
  Muffe: [
    ['M-1', 'S-1', 'M1', 'BRANCHING', ''],
    ['M-2', 'S-2', 'M2', 'TRANSIT_1_TO_1', ''],
    ['M-3', 'S-3', 'M3', 'HOUSE_DISTRIBUTION', ''],
  ],
  Cables: [
    ['K-1', 'HK 1', 96, 'Hauptkabel', 'schwarz', '7x14 rot', 7, 14, 'rot', 420, ''],
    ['K-2', 'HK 2', 48, 'Hauptkabel', 'schwarz', '7x14 grün', 7, 14, 'grün', 260, ''],
    ['K-3', 'HK 3', 48, 'Hauptkabel', 'schwarz', '7x14 blau', 7, 14, 'blau', 180, ''],
    ['K-4', 'VK 201', 24, 'Verteilerkabel', 'schwarz', '12x7 gelb', 12, 7, 'gelb', 95, ''],
    ['K-5', 'VK 202', 24, 'Verteilerkabel', 'schwarz', 'DN50', '', '', '', 310, ''],
    ['K-6', 'VK 203', 12, 'Verteilerkabel', 'schwarz', '12x7 weiß', 12, 7, 'weiß', 120, ''],
  ],
  Connections: [
    ['K-1', 'PoP', 'P-1', 'Muffe', 'M-1', 'TRUNK', '', 'CONFIRMED'],
    ['K-2', 'Muffe', 'M-1', 'Muffe', 'M-2', 'TRANSIT', '', 'CONFIRMED'],
    ['K-3', 'Muffe', 'M-2', 'Muffe', 'M-3', 'TRANSIT', '', 'CONFIRMED'],
    ['K-4', 'Muffe', 'M-1', 'KVz', 'KVz-1', 'BRANCH', '', 'CONFIRMED'],
    ['K-5', 'PoP', 'P-1', 'KVz', 'KVz-2', 'DIRECT', '', 'CONFIRMED'],
    ['K-6', 'KVz', 'KVz-1', 'KVz', 'KVz-3', 'LOOP', '', 'CONFIRMED'],
  ],
  SpliceMap: [
    ['M-1', 'K-1', 1, 'K-4', 1, 'SPLICE', 'KVz-1', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 2, 'K-4', 2, 'SPLICE', 'KVz-1', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 3, 'K-2', 1, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 4, 'K-2', 2, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 5, 'K-2', 3, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-1', 'K-1', 6, 'K-2', 4, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-1', '', '', 'K-1', 7, 'RESERVE', '', '', '', 'CONFIRMED', ''],
    ['M-1', '', '', 'K-1', 8, 'RESERVE', '', '', '', 'CONFIRMED', ''],
    ['M-2', 'K-2', 1, 'K-3', 1, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-2', 'K-2', 2, 'K-3', 2, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-2', 'K-2', 3, 'K-3', 3, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-2', 'K-2', 4, 'K-3', 4, 'TRANSIT', '', '', '', 'CONFIRMED', ''],
    ['M-3', 'K-3', 1, '', '', 'HOUSE_DROP', '', 'Ahornweg 3', '', 'CONFIRMED', ''],
    ['M-3', 'K-3', 2, '', '', 'HOUSE_DROP', '', 'Ahornweg 5', '', 'CONFIRMED', ''],
    ['M-3', '', '', 'K-3', 3, 'RESERVE', '', '', '', 'CONFIRMED', ''],
    ['M-3', '', '', 'K-3', 4, 'RESERVE', '', '', '', 'CONFIRMED', ''],
  ],
  EVS: [
    ['E-1', 1, 1, ''],
    ['E-2', 2, 1, ''],
  ],
  EVSSpliceMap: [
    ['E-1', 1, 1, 'A', '1–12', 'K-1', 1, 'ACTIVE', '', 'CONFIRMED'],
    ['E-1', 1, 1, 'B', '13–24', 'K-1', 2, 'ACTIVE', '', 'CONFIRMED'],
    ['E-1', 1, 2, 'A', '25–36', 'K-1', 3, 'ACTIVE', '', 'CONFIRMED'],
    ['E-1', 1, 2, 'B', '37–48', 'K-1', 4, 'ACTIVE', '', 'CONFIRMED'],
    ['E-1', 1, 3, 'A', '49–60', 'K-1', 5, 'ACTIVE', '', 'CONFIRMED'],
    ['E-1', 1, 3, 'B', '61–72', 'K-1', 6, 'ACTIVE', '', 'CONFIRMED'],
    ['', '', '', '', '', 'K-1', 7, 'RESERVE', '', 'CONFIRMED'],
    ['', '', '', '', '', 'K-1', 8, 'RESERVE', '', 'CONFIRMED'],
    ['E-2', 2, 1, 'A', '1–12', 'K-5', 1, 'ACTIVE', '', 'CONFIRMED'],
    ['E-2', 2, 1, 'B', '13–24', 'K-5', 2, 'ACTIVE', '', 'CONFIRMED'],
  ],
};
