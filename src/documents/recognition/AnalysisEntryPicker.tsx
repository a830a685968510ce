import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type ImportEntry, ImportEntryPage } from '../../core/contracts/importEntries.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { usePagedSearch } from '../../core/ui/usePagedSearch.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { analysisPath } from '../workspace/analysisPath.ts';
import { entryTitle } from './entryLabel.ts';

interface Props {
  readonly projectId: string;
  readonly runId: string;
  /** The id of the chosen entry. Null if there is none. */
  readonly value: string | null;
  readonly onChange: (id: string | null) => void;
  readonly title: string;
  /** The chosen entry, for its name if the current page of the list doesn't contain it. */
  readonly fallback: ImportEntry | null | undefined;
}

/** Chooses an entry of an analysis. The server searches the entries. */
export function AnalysisEntryPicker({ projectId, runId, value, onChange, title, fallback }: Props) {
  const { t } = useTexts();
  const { asked, controls } = usePagedSearch(t('stage322.search', { object: title }));
  const path = withQuery(joinPaths(analysisPath(projectId, runId), apiPath`/entries`), asked);
  const query = useQuery({
    ...readQuery(queryKeys.analysis(projectId, path), path, ImportEntryPage),
    placeholderData: keepPreviousData,
  });
  return (
    <PagedSelect
      label={title}
      noneLabel="—"
      query={query}
      {...controls}
      value={value ?? ''}
      onChange={(id) => onChange(id || null)}
      describe={entryTitle}
      chosenName={fallback?.id === value ? entryTitle(fallback) : shortenUuid(value).primary}
      isOptional
    />
  );
}
