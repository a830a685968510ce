import type { EvsAssignment, EvsSuggestion } from '../../../src/core/contracts/engineeringActions.ts';
import type { ImportCable } from '../../../src/core/contracts/importModel.ts';
import type { FreeEvsSlot } from '../../../src/core/contracts/importWorkbook.ts';
import { type Sentence, writeSentence } from '../../records/writeSentence.ts';
import { listFreeSlots } from '../conflicts/describeConflicts.ts';
import { listNumbers } from '../listNumbers.ts';
import type { EvsUse, Survey } from '../Survey.ts';
import type { IssueLanguage } from '../writeIssue.ts';

/** Gives the tubes of a cable that lack a position the first free ones. */
export function suggestEvs(survey: Survey, cable: ImportCable, language: IssueLanguage): EvsSuggestion {
  const { tubes, undecided } = findOpenTubes(survey, cable);
  const slots = findFreeSlots(survey, cable).slice(0, tubes.length);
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
      return tube ? { ...tube, evsNumber, cassetteNumber, positionCode } : [];
    }),
    note: notes.map((note) => writeSentence(language, note)).join(' '),
  };
}

interface OpenTubes {
  /** Those that are to be spliced at the POP, by their own row or since they lead on, and can't be as it stands. */
  readonly tubes: readonly Pick<EvsAssignment, 'hkBd' | 'reserveStatus'>[];
  /** Those of which nobody has said whether they are. */
  readonly undecided: readonly number[];
}

function findOpenTubes({ model, evsUses }: Survey, { key, tubes }: ImportCable): OpenTubes {
  const uses = new Map(evsUses.flatMap((use) => (use.cable?.key === key ? [[use.hkBd, use] as const] : [])));
  const placed = findPlaced(evsUses);
  const leadingOn = listSpliced(model.muffePlans, key);
  const isSpliced = (hkBd: number) => uses.get(hkBd)?.isSpliced ?? leadingOn.has(hkBd);
  const isUndecided = (hkBd: number) => {
    const { status = 'UNASSIGNED', row } = uses.get(hkBd) ?? {};
    return status === 'UNASSIGNED' && row?.text('ReviewStatus').toUpperCase() !== 'CONFIRMED';
  };
  const numbers = tubes.map(({ number }) => number);
  return {
    tubes: numbers
      .filter((hkBd) => isSpliced(hkBd) && !placed.has(uses.get(hkBd)))
      .map((hkBd) => ({ hkBd, reserveStatus: uses.get(hkBd)?.status === 'RESERVE' ? 'RESERVE' : 'ACTIVE' })),
    undecided: numbers.filter((hkBd) => !isSpliced(hkBd) && isUndecided(hkBd)),
  };
}

/** The first that claims a position has it, also while its cable's way isn't known yet. */
function findPlaced(evsUses: readonly EvsUse[]): ReadonlySet<EvsUse | undefined> {
  const holders = new Map<string, EvsUse>();
  for (const use of evsUses) {
    const { unit, cassetteNumber, positionCode } = use;
    const position = `${unit?.key} ${cassetteNumber} ${positionCode}`;
    if (unit && cassetteNumber && positionCode && !holders.has(position)) holders.set(position, use);
  }
  return new Set(holders.values());
}

interface Splice {
  readonly sourceCableKey: string;
  readonly sourceTube: number;
}

function listSpliced(plans: readonly { readonly assignments: readonly Splice[] }[], cableKey: string) {
  const splices = plans.flatMap(({ assignments }) => assignments);
  return new Set(
    splices.flatMap(({ sourceCableKey, sourceTube }) => (sourceCableKey === cableKey ? sourceTube : [])),
  );
}

/** Beside the cable's own ones first, then in EVS that nobody uses. */
function findFreeSlots(survey: Survey, { key }: ImportCable): FreeEvsSlot[] {
  const rankOf = ({ occupiedByCableIds: owners = [] }: FreeEvsSlot) =>
    owners.includes(survey.idOf(key)) ? 0 : Math.min(owners.length, 1) + 1;
  return listFreeSlots(survey).sort((a, b) => rankOf(a) - rankOf(b));
}
