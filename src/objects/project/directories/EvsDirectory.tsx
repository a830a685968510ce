import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../../core/api/apiPath.ts';
import { queryKeys } from '../../../core/api/queryKeys.ts';
import { readAllQuery } from '../../../core/api/readQuery.ts';
import { ListedEvs } from '../../../core/contracts/pops.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { containsText } from '../../../core/display/containsText.ts';
import { DebouncedSearchField } from '../../../core/ui/DebouncedSearchField.tsx';
import { EmptyState } from '../../../core/ui/EmptyState.tsx';
import { ListCount } from '../../../core/ui/ListCount.tsx';
import { QueryState } from '../../../core/ui/QueryState.tsx';
import { RecordLinks } from '../../../core/ui/RecordLinks.tsx';
import { useSearchParamState } from '../../../core/ui/useSearchParamState.ts';
import { useTexts } from '../../../translations/useTexts.ts';

/** The EVS (splice units) of all POPs of a project. */
export function EvsDirectory({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const [search, setSearch] = useSearchParamState('search');
  const query = useQuery(
    readAllQuery(queryKeys.evsDirectory(projectId), apiPath`/projects/${projectId}/planning/evs`, ListedEvs),
  );
  const found = query.data?.filter(({ number, pop }) =>
    containsText([String(number), pop.designation], search),
  );
  return (
    <>
      <h2>{t('ui339.tools.evs')}</h2>
      <DebouncedSearchField value={search} onChange={setSearch} />
      <ListCount count={found?.length} />
      {found?.length === 0 && <EmptyState isNarrowed={Boolean(query.data?.length)} />}
      {found && found.length > 0 && (
        <RecordLinks
          items={found.map(({ id, number, popId, pop }) => ({
            id,
            to: `/projects/${projectId}/pops/${popId}/evs/${id}`,
            title: `EVS ${number}`,
            description: cleanLabel(pop.designation, 'PoP'),
          }))}
        />
      )}
      <QueryState query={query} />
    </>
  );
}
