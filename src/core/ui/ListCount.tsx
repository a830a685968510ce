import { useTexts } from '../../translations/useTexts.ts';

/** How many rows a list has, or its search has found; nothing until it is known. */
export function ListCount({ count }: { readonly count: number | undefined }) {
  const { t } = useTexts();
  return (
    <p role="status" className="soft">
      {count !== undefined && t('network.total', { count })}
    </p>
  );
}
