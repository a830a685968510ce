import type { ReactNode } from 'react';
import { type ImportEntry, RECOGNITION_CATEGORIES } from '../../core/contracts/importEntries.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { FilterSelect } from '../../core/ui/FilterSelect.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE } from '../../core/ui/Pagination.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { EntryKindFilter } from '../workspace/EntryKindFilter.tsx';
import { ReviewRow } from '../workspace/ReviewRow.tsx';
import { useListWithOpen } from '../workspace/useListWithOpen.ts';
import { entryTitle } from './entryLabel.ts';
import { nameReason } from './nameReason.ts';
import type { RunEntries } from './useRunEntries.ts';

interface Props {
  readonly entries: RunEntries;
  readonly onSelect: (entry: ImportEntry | undefined) => void;
  /** Runs a step that shows other entries, unless the user keeps unsaved input. */
  readonly beforeChange: (step: () => void) => void;
  /** Renders the details of the selected entry. */
  readonly children: (entry: ImportEntry) => ReactNode;
}

/** Lists the objects that an analysis proposes. */
export function EntryList({ entries, onSelect, beforeChange, children }: Props) {
  const { t, tFirst } = useTexts();
  const { query, page, turnTo, filter, filterBy, selected } = entries;
  const list = useListWithOpen(query, selected);
  const isNarrowed = Object.values(filter).some(Boolean);
  // Filters are only useful if there is more than one page.
  const isLong = isNarrowed || (query.data?.total ?? 0) > PAGE_SIZE;
  const shown = [
    filter.search,
    tFirst([`recognition.categories.${filter.category}`]),
    tFirst([`editing.objects.${filter.objectType}`]),
  ]
    .filter(Boolean)
    .join(' · ');
  return (
    <>
      {isLong && (
        <CollapsibleSection title={shown || t('search')}>
          <div className="list-filter">
            <DebouncedSearchField
              value={filter.search}
              onChange={(search) => beforeChange(() => filterBy({ search }))}
            />
            <FilterSelect
              label={t('recognition.category')}
              value={filter.category}
              onChange={(category) => beforeChange(() => filterBy({ category }))}
              options={RECOGNITION_CATEGORIES.map((category) => ({
                value: category,
                label: t(`recognition.categories.${category}`),
              }))}
            />
            <EntryKindFilter
              value={filter.objectType}
              onChange={(objectType) => beforeChange(() => filterBy({ objectType }))}
            />
          </div>
        </CollapsibleSection>
      )}
      <PagedList
        query={list}
        page={page}
        onPage={(next) => beforeChange(() => turnTo(next))}
        isNarrowed={isNarrowed}
      >
        {(rows) => (
          <div className="panel review-rows">
            {rows.map((entry) => {
              const { category = 'REVIEW', reasons = [] } = entry.recognitionMeta ?? {};
              const isOpen = entry.id === selected?.id;
              return (
                <ReviewRow
                  key={entry.id}
                  title={entryTitle(entry)}
                  note={[t(`documents.entryStatuses.${entry.status}`), ...reasons.map(nameReason)].join(
                    ' · ',
                  )}
                  state={category}
                  stateLabel={t(`recognition.categories.${category}`)}
                  isOpen={isOpen}
                  onToggle={() => onSelect(isOpen ? undefined : entry)}
                >
                  {isOpen && children(entry)}
                </ReviewRow>
              );
            })}
          </div>
        )}
      </PagedList>
    </>
  );
}
