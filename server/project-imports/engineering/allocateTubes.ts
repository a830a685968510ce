import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import type { Sentence } from '../writeSentence.ts';

export function allocateTubes(_bench: Workbench, _action: ActionOf<'ALLOCATE_MUFFE_TUBES'>): Sentence {
  throw new Impossible({ code: 'UNKNOWN_OBJECT' });
}
