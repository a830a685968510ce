import { ChoiceButtons } from '../../../core/ui/ChoiceButtons.tsx';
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
    { value: 'ALL', label: t('muffePlan.filters.all', { count: required }) },
    { value: 'REMAINING', label: t('muffePlan.filters.remaining', { count: remaining + blocked }) },
    { value: 'COMPLETED', label: t('muffePlan.filters.completed', { count: completed }) },
  ] as const;
  return (
    <ChoiceButtons
      label={t('muffePlan.filterLabel')}
      items={chips}
      value={shown.filter}
      onChange={shown.press}
    />
  );
}
