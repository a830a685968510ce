import { useTexts } from '../../translations/useTexts.ts';
import { formatPercent } from '../display/formatPercent.ts';

interface Props {
  readonly value?: number | null;
  readonly label?: string;
}

export function ProgressBar({ value, label }: Props) {
  const { t } = useTexts();
  const text = label ?? t('work.progress');
  const percent = typeof value === 'number' && Number.isFinite(value) ? value : undefined;
  return (
    <div className="v-progress">
      <span>{text}</span>
      {percent !== undefined && (
        <progress max={100} value={Math.min(100, Math.max(0, percent))} aria-label={text} />
      )}
      <b>{formatPercent(percent)}</b>
    </div>
  );
}
