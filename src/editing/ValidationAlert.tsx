import type { TextKey } from '../translations/translate.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly invalid: boolean;
  /** Where there is more to say than that the input needs a look. */
  readonly text?: TextKey | undefined;
}

/** Stands above the button of a form whose input can't be sent as it is. */
export function ValidationAlert({ invalid, text = 'validation' }: Props) {
  const { t } = useTexts();
  return invalid ? <p role="alert">{t(text)}</p> : null;
}
