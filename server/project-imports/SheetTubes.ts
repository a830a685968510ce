import type { ImportCable } from '../../src/core/contracts/importModel.ts';
import type { ColumnOf } from '../records/sheets.ts';
import { listNumbers } from './listNumbers.ts';
import type { Reading, Row } from './Reading.ts';
import { readNumber } from './readCells.ts';
import type { NetworkReading } from './readNetwork.ts';
import { keyOfTube, nameTubesOf, type Tube } from './Tube.ts';

type SpliceSheet = 'SpliceMap' | 'EVSSpliceMap';

/** The cells of a row that identify a tube. */
interface TubeCells<Sheet extends SpliceSheet> {
  readonly row: Row<Sheet>;
  readonly cable: ColumnOf<Sheet>;
  readonly tube: ColumnOf<Sheet>;
}

/** A closure or a POP. Each tube of each cable has to be spliced or kept in reserve there. */
interface Place {
  readonly key: string;
  readonly label: string;
}

/** Collects the tubes that the rows of a sheet name, and reports rows that name them wrongly. */
export class SheetTubes<Sheet extends SpliceSheet> {
  readonly #reading: Reading;
  readonly #network: NetworkReading;
  readonly #cables: ReadonlyMap<string, ImportCable>;
  readonly #taken = new Set<string>();
  /** By the key of a cable or a place, the number of faulty rows that may mean a further tube there. */
  readonly #strays = new Map<string, number>();
  /** Numbers of the rows whose place has been reported as wrong. */
  readonly #misplaced = new Set<number>();

  constructor(reading: Reading, network: NetworkReading) {
    this.#reading = reading;
    this.#network = network;
    this.#cables = new Map(network.cables.map((cable) => [cable.key, cable]));
  }

  /**
   * Returns the tube that a row uses at a place. Null if the row names no valid tube, or one already in use; both
   * are reported.
   */
  take(place: Place | undefined, cells: TubeCells<Sheet>): Tube | null {
    const cable = this.#cables.get(this.#reading.refer(cells.row, cells.cable, 'Cables', place?.key) ?? '');
    const isHere = cable && place && this.#isHere(place, cable, cells);
    const number = isHere ? this.#readNumber(cable, cells) : null;
    const tube = isHere && number !== null ? this.#takeOnce(place, { cable, number }, cells) : null;
    if (place && tube === null) this.#addStray(place.key);
    if (cable && !isHere) this.#addStray(cable.key);
    return tube;
  }

  #isHere(place: Place, cable: ImportCable, { row, cable: column }: TubeCells<Sheet>): boolean {
    if (this.#network.withoutEnds.has(cable.key)) return false;
    if (cable.endA.key === place.key || cable.endB.key === place.key) return true;
    // If neither cable of a row ends here, the row names the wrong place: one report is enough.
    if (this.#misplaced.has(row.number)) return false;
    this.#misplaced.add(row.number);
    const values = { cable: cable.cableDesignation, place: place.label };
    const finding = { severity: 'ERROR', code: 'CABLE_NOT_AT_PLACE', values } as const;
    const cause = `${place.key} ${cable.key}`;
    this.#reading.report({ ...finding, row, column, objectKey: cable.key, cause });
    return false;
  }

  #readNumber(cable: ImportCable, { row, tube: column }: TubeCells<Sheet>): number | null {
    const number = readNumber(this.#reading, { row, column, objectKey: cable.key });
    if (number === null || number <= cable.tubeCount) return number;
    if (this.#network.withoutTubes.has(cable.key)) return null;
    const values = { cable: cable.cableDesignation, last: nameTubesOf(cable, cable.tubeCount) };
    const finding = { severity: 'ERROR', code: 'EVS_HK_BD_OUT_OF_RANGE', values } as const;
    this.#reading.report({ ...finding, row, column, objectKey: cable.key, cause: cable.key });
    return null;
  }

  #takeOnce(place: Place, tube: Tube, { row, tube: column }: TubeCells<Sheet>): Tube | null {
    const key = `${place.key} ${keyOfTube(tube)}`;
    if (!this.#taken.has(key)) {
      this.#taken.add(key);
      return tube;
    }
    const values = { cable: tube.cable.cableDesignation, tube: nameTubesOf(tube.cable, tube.number) };
    const finding = { severity: 'ERROR', code: 'TUBE_USED_TWICE', values } as const;
    this.#reading.report({ ...finding, row, column, objectKey: tube.cable.key });
    return null;
  }

  #addStray(key: string): void {
    this.#strays.set(key, (this.#strays.get(key) ?? 0) + 1);
  }

  /** Reports the tubes of a cable that no row mentions, unless the faulty rows may account for them. */
  reportMissing(place: Place, cable: ImportCable, scope: 'MUFFE' | 'POP'): void {
    if (this.#network.withoutEnds.has(cable.key) || this.#network.withoutTubes.has(cable.key)) return;
    const tubes = Array.from({ length: cable.tubeCount }, (_, index) => index + 1).filter(
      (number) => !this.#taken.has(`${place.key} ${keyOfTube({ cable, number })}`),
    );
    const strays = (this.#strays.get(cable.key) ?? 0) + (this.#strays.get(place.key) ?? 0);
    if (tubes.length <= strays) return;
    const sheet = scope === 'POP' ? 'EVSSpliceMap' : 'SpliceMap';
    this.#reading.report({
      severity: 'ERROR',
      code: 'UNALLOCATED_TUBE',
      lackingSheet: sheet,
      objectKey: place.key,
      cause: `${place.key} ${cable.key}`,
      values: {
        sheet,
        place: place.label,
        cable: cable.cableDesignation,
        tubes: nameTubesOf(cable, listNumbers(tubes)),
      },
      details: {
        scope,
        tubes,
        cableKey: cable.key,
        cableSourceId: cable.lineIdentifier,
        cableDesignation: cable.cableDesignation,
      },
    });
  }
}
