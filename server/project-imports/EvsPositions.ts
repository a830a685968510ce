/*
 * Turns rows of the sheet EVSSpliceMap into positions inside EVS units and gives each position to
 * the first row that claims it. `take` reads the unit, cassette and position code of a row, claims
 * the combination, and then compares the row's fibres with those of the position. `readReference`
 * resolves just the number of a unit and claims nothing. Claims last as long as the instance, so
 * the rows of one import have to share it, and the order of the calls decides which of two rival
 * rows wins.
 */
import { PositionCode } from '../../src/core/contracts/enumerations.ts';
import { CassetteNumber, type ImportEvsUnit } from '../../src/core/contracts/importModel.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import type { ColumnOf } from '../records/sheets.ts';
import { spellFibers } from './fibersAt.ts';
import type { Reading, Row } from './Reading.ts';
import { readChoice, readCount } from './readCells.ts';
import { keyOf } from './recordKeys.ts';

interface EvsPosition {
  readonly unit: ImportEvsUnit;
  readonly cassetteNumber: CassetteNumber;
  readonly positionCode: PositionCode;
}

export type PositionUse =
  | { readonly kind: 'SPLICE'; readonly position: EvsPosition }
  /** The tube is to be spliced, but its row doesn't identify a position. */
  | {
      readonly kind: 'OPEN';
      /**
       * Has the same parts as a full position, but at least one of them is null. The parts that
       * could be read are kept.
       */
      readonly position: { readonly [Part in keyof EvsPosition]: EvsPosition[Part] | null };
    };

/** The positions of the EVS units, and the row that occupies each of them. */
export class EvsPositions {
  readonly #reading: Reading;
  readonly #units: ReadonlyMap<string, ImportEvsUnit>;
  /** Only units whose number is stated in the sheet EVS and unique there. */
  readonly #unitsByNumber: ReadonlyMap<number, ImportEvsUnit>;
  /** Row numbers by the position that they occupy. */
  readonly #taken = new Map<string, number>();

  constructor(reading: Reading, units: readonly ImportEvsUnit[]) {
    this.#reading = reading;
    this.#units = new Map(units.map((unit) => [unit.key, unit]));
    // Counts the rows of the sheet, not the units. If two rows state the number 4, no unit can be
    // found by 4, and a row has to name its unit by EvsId instead.
    const told = groupBy(reading.rows('EVS'), (row) => Number(row.text('EvsNumber')));
    const numbered = units.filter(({ number }) => told.get(number)?.length === 1);
    this.#unitsByNumber = new Map(numbered.map((unit) => [unit.number, unit]));
  }

  /**
   * Returns the position that a row names. Null if another row already occupies the position, which is reported.
   */
  take(row: Row<'EVSSpliceMap'>, objectKey: string): PositionUse | null {
    const position = this.#read(row, objectKey);
    const { unit, cassetteNumber, positionCode } = position;
    // An incomplete position is returned before anything is claimed, so it can't collide with
    // another row.
    if (unit === null || cassetteNumber === null || positionCode === null) return { kind: 'OPEN', position };

    // Built from the unit's key, not its number, so that two units with the same number don't
    // block each other's positions.
    const key = `${unit.key} ${cassetteNumber} ${positionCode}`;
    const other = this.#taken.get(key);
    if (other !== undefined) {
      const values = { evs: unit.number, cassette: cassetteNumber, position: positionCode, other };
      const finding = { severity: 'ERROR', code: 'DUPLICATE_EVS_POSITION', column: 'PositionCode' } as const;
      this.#reading.report({ ...finding, row, objectKey, values });
      return null;
    }
    // Claimed before the fibres are checked: a row with wrong fibres still occupies its position
    // and is returned as SPLICE.
    this.#taken.set(key, row.number);
    this.#checkRange(row, objectKey, { unit, cassetteNumber, positionCode });
    return { kind: 'SPLICE', position: { unit, cassetteNumber, positionCode } };
  }

  /**
   * Returns the number of the EVS to which a tube in reserve refers. An EVS given by its number may not exist yet.
   */
  readReference(row: Row<'EVSSpliceMap'>, objectKey: string): number | null {
    // Without an id, the number is read from the cell and not looked up among the units. With an
    // id, the unit has to be found, and its own number counts.
    return row.text('EvsId') === ''
      ? readCount(this.#reading, { row, column: 'EvsNumber', objectKey }, 1)
      : (this.#findUnit(row, objectKey)?.number ?? null);
  }

  #read(row: Row<'EVSSpliceMap'>, objectKey: string) {
    // A cell whose value was lost counts as filled although its text is empty, so it isn't
    // reported as missing here, but its part still becomes null.
    const isFilled = (column: ColumnOf<'EVSSpliceMap'>) => this.#reading.isFilled(row, column);
    const unitColumn = isFilled('EvsId') ? 'EvsId' : 'EvsNumber';
    const columns = [unitColumn, 'CassetteNumber', 'PositionCode'] as const;
    // One finding per row is enough: if both cassette and position code are empty, it points to
    // CassetteNumber, the first in the order above.
    const missing = columns.find((column) => !isFilled(column));
    if (missing) {
      const finding = { severity: 'ERROR', code: 'ACTIVE_SPLICE_MISSING_POP_EVS', cause: objectKey } as const;
      this.#reading.report({ ...finding, row, column: missing, objectKey });
    }
    // An empty cell gives null without a further report, since the check above has dealt with it.
    const choose = <Choice extends string>(column: (typeof columns)[number], choices: readonly Choice[]) =>
      row.text(column) === '' ? null : readChoice(this.#reading, { row, column, objectKey }, choices);
    const cassette = choose('CassetteNumber', ['1', '2', '3']);
    return {
      unit: this.#findUnit(row, objectKey),
      cassetteNumber: cassette && CassetteNumber.parse(Number(cassette)),
      positionCode: choose('PositionCode', PositionCode.options),
    };
  }

  #findUnit(row: Row<'EVSSpliceMap'>, objectKey: string): ImportEvsUnit | null {
    const number = row.text('EvsNumber');
    if (row.text('EvsId') === '') {
      const unit = this.#unitsByNumber.get(Number(number));
      // An empty number has already been reported by `#read`. Otherwise the text is compared as a
      // number, so "07" finds unit 7.
      if (unit === undefined && number !== '') {
        const finding = { severity: 'ERROR', code: 'REFERENCE_NOT_FOUND', column: 'EvsNumber' } as const;
        this.#reading.report({ ...finding, row, objectKey, values: { target: 'EVS' }, cause: number });
      }
      return unit ?? null;
    }
    // `refer` does the reporting for an id that leads nowhere, so null is simply passed on here.
    const unit = this.#units.get(this.#reading.refer(row, 'EvsId', 'EVS', objectKey) ?? '') ?? null;
    // The number can contradict the id only if the sheet states it for this unit alone. If the id
    // means unit 3 and the row says 5, that is reported with 3 as expected, but the id prevails
    // and unit 3 is returned.
    const isNumbered = unit !== null && this.#unitsByNumber.get(unit.number) === unit;
    if (isNumbered && number !== '' && Number(number) !== unit.number) {
      const finding = { severity: 'ERROR', code: 'AMBIGUOUS_EVS_VALUE', column: 'EvsNumber' } as const;
      // Rows that give the same wrong number for the same unit share this cause and become one
      // issue.
      const cause = keyOf('EVS', `${unit.key} ${number}`);
      this.#reading.report({ ...finding, row, objectKey, values: { expected: unit.number }, cause });
    }
    return unit;
  }

  /**
   * Checks the fibres, which follow from the position. Only warns if they are counted separately for each cassette.
   */
  #checkRange(
    row: Row<'EVSSpliceMap'>,
    objectKey: string,
    { unit, cassetteNumber, positionCode }: EvsPosition,
  ) {
    const range = spellFibers(row.text('FiberRange'));
    const cassette = unit.cassettes.find(({ number }) => number === cassetteNumber);
    const position = cassette?.positions.find(({ code }) => code === positionCode);
    // The count across the whole EVS is tested first. Where both ways of counting give the same
    // range, there is therefore no warning.
    if (range === '' || position === undefined || range === position.rezizRangeInEvs) return;
    const place = { row, column: 'FiberRange', objectKey } as const;
    if (range === position.rezizRangeInCassette) {
      const code = 'EVS_LOCAL_CASSETTE_FIBERS';
      this.#reading.report({ severity: 'WARNING', code, ...place, cause: objectKey });
    } else {
      const values = { expected: position.rezizRangeInEvs };
      this.#reading.report({ severity: 'ERROR', code: 'AMBIGUOUS_EVS_VALUE', ...place, values });
    }
  }
}
