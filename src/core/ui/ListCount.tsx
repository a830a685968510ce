import { useTexts } from '../../translations/useTexts.ts';

/** The number of rows in a list or search result. Empty until it is known. */
export function ListCount({ count }: { readonly count: number | undefined }) {
  const { t } = useTexts();
  return (
    <p role="status" className="soft">
      {count !== undefined && t('network.total', { count })}
    </p>
  );
}
