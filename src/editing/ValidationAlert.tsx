import { useTexts } from '../translations/useTexts.ts';

/** Stands above the button of a form whose input can't be sent as it is. */
export function ValidationAlert({ invalid }: { readonly invalid: boolean }) {
  const { t } = useTexts();
  return invalid ? <p role="alert">{t('validation')}</p> : null;
}
