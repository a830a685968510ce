import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ROWS_PER_PAGE } from '../wizard/excelRows.ts';

interface Props {
  readonly offset: number;
  readonly total: number;
  readonly onOffset: (offset: number) => void;
}

export function RowPager({ offset, total, onOffset }: Props) {
  const { t } = useTexts();
  const end = offset + ROWS_PER_PAGE;
  return (
    <div className="pagination">
      <RunButton
        aria-label={t('previous')}
        disabled={offset === 0}
        onClick={() => onOffset(Math.max(0, offset - ROWS_PER_PAGE))}
      >
        ←
      </RunButton>
      <span>
        {Math.min(offset + 1, total)}–{Math.min(end, total)} / {total}
      </span>
      <RunButton aria-label={t('next')} disabled={end >= total} onClick={() => onOffset(end)}>
        →
      </RunButton>
    </div>
  );
}
