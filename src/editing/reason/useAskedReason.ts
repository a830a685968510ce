import { useId } from 'react';
import { isReason } from './isReason.ts';

export interface AskedReason {
  readonly text: string;
  readonly type: (text: string) => void;
  /** Names what asks for it, for all that is off until it is given. */
  readonly askedBy: string;
  readonly isMissing: boolean;
}

/** What decisions beside its field wait for, wherever its text is kept. */
export function useAskedReason(text: string, type: (text: string) => void): AskedReason {
  return { text, type, askedBy: useId(), isMissing: !isReason(text) };
}
