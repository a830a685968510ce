import { useTexts } from '../../translations/useTexts.ts';

/** Stands inside a panel while its data loads. */
export function LoadingIndicator({ label }: { readonly label?: string }) {
  const { t } = useTexts();
  return (
    <p role="status" className="loading">
      <span className="spinner" />
      {label ?? t('loading')}
    </p>
  );
}
