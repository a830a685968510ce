import type { Lineage } from '../../src/core/contracts/importModel.ts';
import { Refusal } from '../Refusal.ts';

/** Thrown if the project refuses an imported record. Contains the place from which the record was read. */
export class RefusedRecord extends Refusal {
  readonly lineage: Lineage;

  constructor({ status, code }: Refusal, lineage: Lineage) {
    super(status, code);
    this.lineage = lineage;
  }
}

/** Runs one step of the project's creation, and adds the record's lineage to its refusal. */
export function refusingAt<Result>(lineage: Lineage, create: () => Result): Result {
  try {
    return create();
  } catch (error) {
    throw error instanceof Refusal ? new RefusedRecord(error, lineage) : error;
  }
}
