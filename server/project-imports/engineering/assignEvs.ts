import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import type { Sentence } from '../writeSentence.ts';

export function assignEvs(_bench: Workbench, _action: ActionOf<'ASSIGN_EVS_BULK'>): Sentence {
  throw new Impossible({ code: 'UNKNOWN_OBJECT' });
}
