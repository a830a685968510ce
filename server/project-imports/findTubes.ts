/*
 * Turns an issue into one cable and the numbers of its tubes. Loose tubes come straight from the
 * issue's details; otherwise, each splice row that `placesOf` yields is read from its sheet, and
 * rows of other sheets are skipped.
 */
import type { ImportCable, ImportIssue } from '../../src/core/contracts/importModel.ts';
import { looseTubesOf, placesOf } from './findings.ts';
import { type Survey, toCount } from './Survey.ts';

interface NamedTubes {
  readonly cable: ImportCable | undefined;
  readonly tubes: readonly number[];
  /** Whether the tubes carry fibres onward, or are meant to. */
  readonly isActive: boolean;
}

/** Returns the tubes that the rows of an issue name. Only includes those of the first cable. */
export function findTubes(survey: Survey, issue: ImportIssue): NamedTubes {
  const loose = looseTubesOf(issue);
  if (loose) return { cable: survey.cableOf(loose.cableKey), tubes: loose.tubes, isActive: false };
  const named = placesOf(issue).flatMap(({ sheet, row: number }) => {
    if (sheet === 'EVSSpliceMap') {
      const row = survey.row(sheet, number);
      const isActive = ['', 'ACTIVE'].includes(row.text('ReserveStatus').toUpperCase());
      return { cable: survey.cable(row.text('CableId')), tube: toCount(row.text('HkBd')), isActive };
    }
    if (sheet !== 'SpliceMap') return [];
    const row = survey.row(sheet, number);
    // The outgoing side only counts if the incoming cable isn't found. Cable and tube number
    // switch together, so that the number belongs to the cable.
    const incoming = survey.cable(row.text('IncomingCableId'));
    const cable = incoming ?? survey.cable(row.text('OutgoingCableId'));
    const tube = toCount(row.text(incoming ? 'IncomingHkBd' : 'OutgoingBd'));
    return { cable, tube, isActive: row.text('SpliceType').toUpperCase() !== 'RESERVE' };
  });
  const [first] = named;
  // Tube numbers that are missing or 0 are dropped here.
  const tubes = named.flatMap(({ cable, tube }) => (cable === first?.cable && tube ? tube : []));
  return { cable: first?.cable, tubes: [...new Set(tubes)], isActive: first?.isActive ?? false };
}
