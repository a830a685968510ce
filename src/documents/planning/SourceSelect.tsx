import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type PlanningSource, PlanningSourcePage } from '../../core/contracts/documentPlanning.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  /** The id of the chosen import. Empty if there is none. */
  readonly value: string;
  readonly onChange: (id: string, source: PlanningSource | undefined) => void;
  readonly isDisabled?: boolean;
}

/** Chooses the applied import from which splices are proposed. */
export function SourceSelect({ projectId, value, onChange, isDisabled = false }: Props) {
  const { t, locale } = useTexts();
  const [page, setPage] = useState(1);
  const query = useQuery({
    ...planningSourcesQuery(projectId, page),
    placeholderData: keepPreviousData,
  });
  return (
    <PagedSelect
      label={t('planning.source')}
      noneLabel={t('topology.choose')}
      query={query}
      page={page}
      onPage={(next) => {
        setPage(next);
        onChange('', undefined);
      }}
      value={value}
      onChange={(id) =>
        onChange(
          id,
          query.data?.items.find((source) => source.id === id),
        )
      }
      describe={({ document, createdAt }) =>
        [document.title, document.documentVersion, formatDateTime(createdAt, locale)].join(' · ')
      }
      isDisabled={isDisabled}
    />
  );
}

function planningSourcesQuery(projectId: string, page: number) {
  const path = apiPath`/projects/${projectId}/planning/sources?page=${page}`;
  return readQuery(queryKeys.splicePlanning(projectId, path), path, PlanningSourcePage);
}
