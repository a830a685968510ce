import type { ReactNode } from 'react';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly invalid: boolean;
  /** Where there is more to say than that the input needs a look. */
  readonly text?: TextKey | undefined;
  /** What became of the last attempt: it says nothing of an input that can't be sent. */
  readonly children?: ReactNode;
}

/** Stands above the button of a form, and tells what is in its way. */
export function ValidationAlert({ invalid, text = 'validation', children }: Props) {
  const { t } = useTexts();
  return invalid ? <p role="alert">{t(text)}</p> : children;
}
