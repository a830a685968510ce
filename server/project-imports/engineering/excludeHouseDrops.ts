import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import type { Sentence } from '../writeSentence.ts';

export function excludeHouseDrops(_bench: Workbench, _action: ActionOf<'EXCLUDE_HOUSE_DROPS'>): Sentence {
  throw new Impossible({ code: 'UNKNOWN_OBJECT' });
}
