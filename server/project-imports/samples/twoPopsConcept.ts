import type { Concept } from './Concept.ts';
import { soundConcept } from './soundConcept.ts';

const [[, ...info] = []] = soundConcept.ProjectInfo;

/** A workbook with two areas that have separate POPs. A project can have only one POP. */
export const twoPopsConcept: Concept = {
  ...soundConcept,
  ProjectInfo: [['Eschenhof', ...info]],
  PoP: [...soundConcept.PoP, ['P-2', 'PoP-02', 'MFG', 'Südring 40', 'Musterstadt', '', 'CONFIRMED']],
  Connections: soundConcept.Connections.map((line) =>
    line[0] === 'K-5' ? line.map((cell) => (cell === 'P-1' ? 'P-2' : cell)) : line,
  ),
};
