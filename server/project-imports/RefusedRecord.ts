import type { Lineage } from '../../src/core/contracts/importModel.ts';
import { Refusal } from '../Refusal.ts';

/** A record of an import that its project refuses. */
export class RefusedRecord extends Refusal {
  readonly lineage: Lineage;

  constructor({ status, code }: Refusal, lineage: Lineage) {
    super(status, code);
    this.lineage = lineage;
  }
}

/** Does a part of the creation. Its refusal tells where that part comes from. */
export function refusingAt<Result>(lineage: Lineage, create: () => Result): Result {
  try {
    return create();
  } catch (error) {
    throw error instanceof Refusal ? new RefusedRecord(error, lineage) : error;
  }
}
