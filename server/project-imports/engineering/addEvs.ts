import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import type { Sentence } from '../writeSentence.ts';

export function addEvs(_bench: Workbench, _action: ActionOf<'ADD_EVS'>): Sentence {
  throw new Impossible({ code: 'UNKNOWN_OBJECT' });
}
