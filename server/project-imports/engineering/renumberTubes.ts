import type { ImportCable } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import { labelRecords } from '../labelPlaces.ts';
import { listNumbers, sortNumbers } from '../listNumbers.ts';
import type { Row } from '../Reading.ts';
import { keyOf } from '../recordKeys.ts';
import { toCount } from '../Survey.ts';
import { nameTubesOf } from '../Tube.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';

/** A cell with the number of a tube in the cable. */
interface Use {
  /** Key of the POP or closure where the tube is used. */
  readonly place: string;
  readonly number: number;
  readonly isReserve: boolean;
  readonly write: (number: number) => void;
}

/**
 * Replaces numbers of tubes that the cable doesn't have with those that are meant. Valid numbers stay, even if
 * something else is wrong. If several numbers are possible, the user has to decide.
 */
export function renumberTubes(bench: Workbench, row: Row<'Cables'>, tubeCount: number): void {
  const cable = bench.model.cables.find(({ key }) => key === keyOf('Cables', row.text('CableId')));
  const uses = listUses(bench, row.text('CableId'), cable);
  const isWrong = ({ number }: Use) => number > tubeCount;
  const ask = (places: readonly string[], tubes: readonly number[], free: readonly number[]) => {
    const labels = labelRecords(bench.model);
    const values = {
      place: places.map((place) => labels.get(place) ?? '—').join(', '),
      tubes: nameTubesOf(cable, listNumbers(tubes)),
      free: nameTubesOf(cable, listNumbers(free)),
    };
    // A single free tube is only refused if the change would leave a splice without light.
    return new Impossible({ code: free.length === 1 ? 'TUBE_DOUBTFUL' : 'TUBES_UNCLEAR', values });
  };

  const corrected = new Map<number, { readonly place: string; readonly meant: number }>();
  for (const [place, own] of groupBy(uses.filter(isWrong), (use) => use.place)) {
    const here = uses.filter((use) => use.place === place);
    const numbers = sortNumbers(here.map(({ number }) => number));
    if (numbers.length > tubeCount) {
      const values = { cable: row.text('Designation'), count: numbers.length, tubes: tubeCount };
      throw new Impossible({ code: 'TOO_MANY_TUBES', values });
    }
    if (isShifted(numbers, tubeCount)) {
      for (const { number, write } of own) write(numbers.indexOf(number) + 1);
      continue;
    }
    const free = Array.from({ length: tubeCount }, (_, at) => at + 1).filter(
      (tube) => !numbers.includes(tube),
    );
    // A tube has the same number at both ends of its cable, so the other end shows which one is meant.
    const there = uses.filter((use) => use.place !== place && !isWrong(use));
    for (const { number, write, isReserve } of own) {
      const meant = findMeantTube({ number, isReserve }, own, free, there, place === cable?.endA.key);
      if (meant === undefined) throw ask([place], sortNumbers(own.map((use) => use.number)), free);
      const other = corrected.get(number);
      if (other && other.meant !== meant) throw ask([other.place, place], [number], [other.meant, meant]);
      corrected.set(number, { place, meant });
      write(meant);
    }
  }
}

/** Whether the tubes are numbered on from those of other cables, such as 13 to 24 in a cable with 12. */
function isShifted(numbers: readonly number[], tubeCount: number): boolean {
  const [first = 0, last = 0] = [numbers[0], numbers.at(-1)];
  const isUnbroken = numbers.length > 1 && last - first + 1 === numbers.length;
  return first > tubeCount && isUnbroken && (numbers.length === tubeCount || first % tubeCount === 1);
}

/** Returns the only free tube that a wrong number can mean. Undefined if there are several, or if none fits. */
function findMeantTube(
  { number, isReserve }: Pick<Use, 'number' | 'isReserve'>,
  wrong: readonly Use[],
  free: readonly number[],
  there: readonly Use[],
  isAtStart: boolean,
): number | undefined {
  const isReserveThere = (tube: number) => there.find((use) => use.number === tube)?.isReserve;
  const [first, ...others] = free;
  if (first !== undefined && others.length === 0 && wrong.every((use) => use.number === number)) {
    // A tube that is spliced at the far end must not be in reserve at the start, since it would get no light.
    const isDark = isReserveThere(first) === !isReserve && isReserve === isAtStart;
    return isDark ? undefined : first;
  }
  // If several tubes are free, the other end shows which of them is spliced and which is in reserve.
  const [meant, ...alike] = free.filter((tube) => isReserveThere(tube) === isReserve);
  const rivals = wrong.filter((use) => use.number !== number && use.isReserve === isReserve);
  return alike.length + rivals.length === 0 ? meant : undefined;
}

function listUses(bench: Workbench, cableId: string, cable: ImportCable | undefined): Use[] {
  const pop = cable?.endA.kind === 'POP' ? cable.endA.key : 'pop:';
  const uses = [
    ...bench
      .rows('EVSSpliceMap')
      .filter((line) => line.text('CableId') === cableId)
      .map((line) => ({
        place: pop,
        number: toCount(line.text('HkBd')),
        isReserve: ['RESERVE', 'UNASSIGNED'].includes(line.text('ReserveStatus').toUpperCase()),
        write: (HkBd: number) => bench.set(line, { HkBd }),
      })),
    ...bench.rows('SpliceMap').flatMap((line) => {
      const at = {
        place: keyOf('Muffe', line.text('MuffeId')),
        isReserve: line.text('SpliceType').toUpperCase() === 'RESERVE',
      };
      const incoming = {
        ...{ ...at, number: toCount(line.text('IncomingHkBd')) },
        write: (IncomingHkBd: number) => bench.set(line, { IncomingHkBd }),
      };
      const outgoing = {
        ...{ ...at, number: toCount(line.text('OutgoingBd')) },
        write: (OutgoingBd: number) => bench.set(line, { OutgoingBd }),
      };
      return [
        line.text('IncomingCableId') === cableId ? incoming : [],
        line.text('OutgoingCableId') === cableId ? outgoing : [],
      ].flat();
    }),
  ];
  return uses.flatMap(({ number, ...use }) => (number === null ? [] : { ...use, number }));
}
