import type { ReactNode } from 'react';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly invalid: boolean;
  /** Replaces the general text that the input must be checked. */
  readonly text?: TextKey | undefined;
  /** The result of the last attempt. Hidden while the input is invalid, since it doesn't refer to this input. */
  readonly children?: ReactNode;
}

/** Shows above the button of a form what prevents it from being sent. */
export function ValidationAlert({ invalid, text = 'validation', children }: Props) {
  const { t } = useTexts();
  return invalid ? <p role="alert">{t(text)}</p> : children;
}
