import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import type { Sentence } from '../writeSentence.ts';

export function changeSplices(_bench: Workbench, _action: ActionOf<'UPDATE_MUFFE_SPLICES'>): Sentence {
  throw new Impossible({ code: 'UNKNOWN_OBJECT' });
}
