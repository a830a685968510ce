import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import type { Sentence } from '../writeSentence.ts';

export function fixCapacity(
  _bench: Workbench,
  _action: ActionOf<'FIX_CABLE_CAPACITY_OR_RENUMBER'>,
): Sentence {
  throw new Impossible({ code: 'UNKNOWN_OBJECT' });
}
