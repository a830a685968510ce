import { useId } from 'react';
import { isReason } from './isReason.ts';

export interface AskedReason {
  readonly text: string;
  readonly type: (text: string) => void;
  /** Id of the element that asks for the reason. It describes the buttons that are disabled without one. */
  readonly askedBy: string;
  readonly isMissing: boolean;
}

/** The reason that nearby decisions need. The caller stores its text. */
export function useAskedReason(text: string, type: (text: string) => void): AskedReason {
  return { text, type, askedBy: useId(), isMissing: !isReason(text) };
}
