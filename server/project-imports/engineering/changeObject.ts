import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import type { Sentence } from '../writeSentence.ts';

export function changeObject(_bench: Workbench, _action: ActionOf<'UPDATE_OBJECT_METADATA'>): Sentence {
  throw new Impossible({ code: 'UNKNOWN_OBJECT' });
}
