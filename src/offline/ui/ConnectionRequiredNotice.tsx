import { useTexts } from '../../translations/useTexts.ts';

/** Replaces a screen that needs the server. */
export function ConnectionRequiredNotice() {
  const { t } = useTexts();
  return (
    <p role="status" className="work-warning">
      {t('offlineNav.connectionRequired')}
    </p>
  );
}
