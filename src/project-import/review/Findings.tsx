import { useRef, useState } from 'react';
import type { ReviewSummary } from '../../core/contracts/projectImports.ts';
import { FilterSelect } from '../../core/ui/FilterSelect.tsx';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { FindingCard } from './FindingCard.tsx';
import { countFindings, FINDING_FILTERS, type FindingFilter, isFindingShown } from './filterFindings.ts';
import type { ReviewTools } from './SmartReviewStep.tsx';

interface Props {
  readonly summary: ReviewSummary;
  readonly tools: ReviewTools;
  /** The finding that the user is correcting by hand. */
  readonly correctedId: string | undefined;
  readonly onCorrect: (id: string, isCorrected: boolean) => void;
}

/** Lists the conflicts in the PDF and the notes on it, with filters. */
export function Findings({ summary, tools, correctedId, onCorrect }: Props) {
  const { t } = useTexts();
  const [filter, setFilter] = useState<FindingFilter>('ALL');
  const [category, setCategory] = useState('');
  const heading = useRef<HTMLHeadingElement>(null);
  useFocusWhenLost(heading, summary.reviewRevision ?? 0);
  const categories = [...new Set(summary.items.map((item) => item.category))];
  const shown = summary.items.filter(
    (item) =>
      // The finding with the open form is always shown, whatever the filters.
      item.id === correctedId ||
      (isFindingShown(item, filter) && (category === '' || item.category === category)),
  );
  // The open form has its own highlighted button, so no other one is highlighted.
  const next =
    correctedId === undefined
      ? shown.find(({ status, level }) => status === 'OPEN' && level === 'RED')
      : undefined;
  return (
    <section className="import-review-part">
      <h2 ref={heading} tabIndex={-1}>
        {t('projectImport.smartReview.issuesHeading')}
      </h2>
      <FilterTabs
        items={FINDING_FILTERS.map((value) => ({
          value,
          label: `${t(`projectImport.smartReview.filters.${value}`)} (${countFindings(summary, value)})`,
        }))}
        value={filter}
        onChange={setFilter}
      />
      <div className="import-review-tools">
        {categories.length > 1 && (
          <FilterSelect
            label={t('projectImport.labels.categoryFilter')}
            allLabel={t('projectImport.preview.filterAll')}
            value={category}
            onChange={setCategory}
            options={categories.map((name) => ({ value: name, label: name }))}
          />
        )}
        {summary.counts.yellowOpen > 0 && (
          <RunButton disabled={!tools.canSend} onClick={() => tools.send({ type: 'ACCEPT_ALL_WARNINGS' })}>
            {t('projectImport.smartReview.acceptAllWarnings')}
          </RunButton>
        )}
      </div>
      {shown.length === 0 && <p className="soft">{t('projectImport.smartReview.noIssuesInFilter')}</p>}
      {shown.map((item) => (
        <FindingCard
          key={item.id}
          item={item}
          tools={tools}
          isNext={item === next}
          isCorrected={item.id === correctedId}
          onCorrect={(isCorrected) => onCorrect(item.id, isCorrected)}
        />
      ))}
    </section>
  );
}
