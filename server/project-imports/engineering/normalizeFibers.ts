import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import type { Sentence } from '../writeSentence.ts';

export function normalizeFibers(
  _bench: Workbench,
  _action: ActionOf<'NORMALIZE_EVS_LOCAL_FIBERS'>,
): Sentence {
  throw new Impossible({ code: 'UNKNOWN_OBJECT' });
}
