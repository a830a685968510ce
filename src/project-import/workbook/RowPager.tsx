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
      <button
        type="button"
        aria-label={t('previous')}
        disabled={offset === 0}
        onClick={() => onOffset(Math.max(0, offset - ROWS_PER_PAGE))}
      >
        ←
      </button>
      <span>
        {Math.min(offset + 1, total)}–{Math.min(end, total)} / {total}
      </span>
      <button type="button" aria-label={t('next')} disabled={end >= total} onClick={() => onOffset(end)}>
        →
      </button>
    </div>
  );
}
