import type { EvsAssignment, EvsSuggestion } from '../../../src/core/contracts/engineeringActions.ts';
import type { ImportCable } from '../../../src/core/contracts/importModel.ts';
import type { FreeEvsSlot } from '../../../src/core/contracts/importWorkbook.ts';
import { type Sentence, writeSentence } from '../../records/writeSentence.ts';
import { listFreeSlots } from '../conflicts/describeConflicts.ts';
import { spellFibers, writeFibersAt } from '../fibersAt.ts';
import { listNumbers } from '../listNumbers.ts';
import type { EvsUse, Survey } from '../Survey.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { followSplices } from './followSplices.ts';

/** Suggests free positions for the tubes of a cable that have none. */
export function suggestEvs(survey: Survey, cable: ImportCable, language: IssueLanguage): EvsSuggestion {
  const { tubes, undecided } = findOpenTubes(survey, cable);
  const slots = chooseSlots(findFreeSlots(survey, cable), tubes);
  const isOwn = ({ occupiedByCableIds = [] }: FreeEvsSlot) =>
    occupiedByCableIds.includes(survey.idOf(cable.key));
  const others = slots.flatMap((slot) => (isOwn(slot) ? [] : (slot.occupiedByCables ?? [])));
  const without = tubes.slice(slots.length).map(({ hkBd }) => hkBd);
  const notes: Sentence[] = [
    ...(tubes.length + undecided.length === 0 ? [{ code: 'EVS_COMPLETE' } as const] : []),
    ...(others.length > 0
      ? [{ code: 'EVS_OF_OTHERS', values: { cables: [...new Set(others)].join(', ') } } as const]
      : []),
    ...(without.length > 0 ? [{ code: 'EVS_FULL', values: { tubes: listNumbers(without) } } as const] : []),
    ...(undecided.length > 0
      ? [{ code: 'EVS_UNDECIDED', values: { tubes: listNumbers(undecided) } } as const]
      : []),
  ];
  return {
    assignments: slots.flatMap(({ evsNumber, cassetteNumber, positionCode }, index) => {
      const tube = tubes[index];
      if (tube === undefined) return [];
      const { hkBd, reserveStatus } = tube;
      return { hkBd, reserveStatus, evsNumber, cassetteNumber, positionCode };
    }),
    note: notes.map((note) => writeSentence(language, note)).join(' '),
  };
}

interface OpenTubes {
  /**
   * Tubes without a valid position that are to be spliced at the POP, either by their row or since a closure
   * splices them on.
   */
  readonly tubes: readonly (Pick<EvsAssignment, 'hkBd' | 'reserveStatus'> & Pick<Partial<EvsUse>, 'row'>)[];
  /** Tubes that nobody has decided about, or about which the two splice sheets disagree. */
  readonly undecided: readonly number[];
}

function findOpenTubes({ model, evsUses }: Survey, { key, tubes }: ImportCable): OpenTubes {
  const uses = new Map(evsUses.flatMap((use) => (use.cable?.key === key ? [[use.hkBd, use] as const] : [])));
  const placed = findPlaced(evsUses);
  const follow = followSplices(model);
  const isSpliced = (hkBd: number) => {
    const { isSpliced: isWanted, cassetteNumber, positionCode, status } = uses.get(hkBd) ?? {};
    const { leadsOn, isKept } = follow(`${key}#${hkBd}`);
    // If a closure keeps a tube in reserve, the POP may do so, too, unless the tube's row names a position. In a
    // row with the status `RESERVE`, half a position may be a mistake and doesn't count.
    const hasPosition =
      status === 'RESERVE' ? cassetteNumber && positionCode : (cassetteNumber ?? positionCode);
    return (isWanted ?? leadsOn) && (Boolean(hasPosition) || !isKept);
  };
  const isUndecided = (hkBd: number) => {
    const { status = 'UNASSIGNED', row, isSpliced: isContradicted } = uses.get(hkBd) ?? {};
    return (
      isContradicted || (status === 'UNASSIGNED' && row?.text('ReviewStatus').toUpperCase() !== 'CONFIRMED')
    );
  };
  const numbers = tubes.map(({ number }) => number);
  return {
    tubes: numbers
      .filter((hkBd) => isSpliced(hkBd) && !placed.has(uses.get(hkBd)))
      .map((hkBd) => {
        const { row, status } = uses.get(hkBd) ?? {};
        return { hkBd, row, reserveStatus: status === 'RESERVE' ? 'RESERVE' : 'ACTIVE' };
      }),
    undecided: numbers.filter((hkBd) => !isSpliced(hkBd) && isUndecided(hkBd)),
  };
}

/**
 * Returns the rows that hold their position. The first claim counts, even if the route of its cable is still
 * unknown. Rows that also name another EVS or other fibres come last.
 */
function findPlaced(evsUses: readonly EvsUse[]): ReadonlySet<EvsUse | undefined> {
  const holders = new Map<string, EvsUse>();
  const isSure = (use: EvsUse) => !contradictsItself(use);
  for (const use of [...evsUses.filter(isSure), ...evsUses.filter(contradictsItself)]) {
    const { unit, cassetteNumber, positionCode } = use;
    const position = `${unit?.key} ${cassetteNumber} ${positionCode}`;
    if (unit && cassetteNumber && positionCode && !holders.has(position)) holders.set(position, use);
  }
  return new Set(holders.values());
}

function contradictsItself({ row, unit, cassetteNumber, positionCode }: EvsUse): boolean {
  const isOther = (text: string, expected: string) => text !== '' && text !== expected;
  if (unit === undefined || cassetteNumber === null || positionCode === null) return false;
  return (
    isOther(row.text('EvsNumber'), String(unit.number)) ||
    isOther(spellFibers(row.text('FiberRange')), writeFibersAt(cassetteNumber, positionCode))
  );
}

/** Gives each tube the free position that best matches the cells of its own row. */
function chooseSlots(free: readonly FreeEvsSlot[], tubes: OpenTubes['tubes']): FreeEvsSlot[] {
  const left = new Set(free);
  return tubes.flatMap(({ row }) => {
    const countTold = (slot: FreeEvsSlot) =>
      [
        row?.text('EvsNumber') === String(slot.evsNumber),
        row?.text('CassetteNumber') === String(slot.cassetteNumber),
        row?.text('PositionCode').toUpperCase() === slot.positionCode,
        spellFibers(row?.text('FiberRange') ?? '') === `${slot.rezizStart}–${slot.rezizEnd}`,
      ].filter(Boolean).length;
    const [best] = [...left].sort((a, b) => countTold(b) - countTold(a));
    if (best === undefined) return [];
    left.delete(best);
    return best;
  });
}

/** Sorts the free positions: first those in EVS that the cable already uses, then those in unused EVS. */
function findFreeSlots(survey: Survey, { key }: ImportCable): FreeEvsSlot[] {
  const rankOf = ({ occupiedByCableIds: owners = [] }: FreeEvsSlot) =>
    owners.includes(survey.idOf(key)) ? 0 : Math.min(owners.length, 1) + 1;
  return listFreeSlots(survey).sort((a, b) => rankOf(a) - rankOf(b));
}
