import { useTexts } from '../../../translations/useTexts.ts';
import type { SpliceSummary } from './MuffeSpliceModel.ts';
import type { ShownRows } from './useShownRows.ts';

interface Props {
  readonly summary: SpliceSummary;
  readonly shown: ShownRows;
}

export function SpliceFilter({ summary, shown }: Props) {
  const { t } = useTexts();
  const { required, remaining, blocked, completed } = summary;
  const chips = [
    { filter: 'ALL', label: t('muffePlan.filters.all', { count: required }) },
    { filter: 'REMAINING', label: t('muffePlan.filters.remaining', { count: remaining + blocked }) },
    { filter: 'COMPLETED', label: t('muffePlan.filters.completed', { count: completed }) },
  ] as const;
  return (
    <fieldset className="tabs" aria-label={t('muffePlan.filterLabel')}>
      {chips.map(({ filter, label }) => (
        <button
          key={filter}
          type="button"
          aria-pressed={filter === shown.filter}
          onClick={() => shown.press(filter)}
        >
          {label}
        </button>
      ))}
    </fieldset>
  );
}
