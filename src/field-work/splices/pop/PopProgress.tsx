import { ProgressBar } from '../../../core/ui/ProgressBar.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import type { PopSpliceRow, PopSpliceState } from './buildPopSpliceRows.ts';

/** Shows how many splices are done according to the server. */
export function PopProgress({ rows }: { readonly rows: readonly PopSpliceRow[] }) {
  const { t } = useTexts();
  const total = rows.length;
  if (total === 0) return <p className="soft">{t('popVisual.noPlanned')}</p>;
  const done = countConfirmed(rows);
  return (
    <ProgressBar value={Math.round((done * 100) / total)} label={t('popVisual.progress', { done, total })} />
  );
}

export function PopStateBadge({ state }: { readonly state: PopSpliceState }) {
  const { t } = useTexts();
  return <span className={`badge pop-${state}`}>{t(`popVisual.states.${state}`)}</span>;
}

export function countConfirmed(rows: readonly PopSpliceRow[]): number {
  return rows.filter(({ confirmed }) => confirmed).length;
}
