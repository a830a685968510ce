import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { CableConnection } from '../../core/contracts/cables.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { RecordLinks } from '../../core/ui/RecordLinks.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { CableLabel } from '../../editing/cables/CableLabel.tsx';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type PopPlace, popPath } from './popPath.ts';

const CablePage = pageOf(CableConnection);

export function PopCableList({ pop }: { readonly pop: PopPlace }) {
  const { t } = useTexts();
  const [page, setPage] = useListPage();
  const path = withQuery(joinPaths(popPath(pop), apiPath`/cables`), { page });
  const cables = useQuery({
    ...readQuery(queryKeys.reziz('popCables', pop.id, page), path, CablePage),
    placeholderData: keepPreviousData,
  });
  const atPop = useCablesAt(pop.projectId, { type: 'POP', id: pop.id });
  return (
    <PagedList
      query={cables}
      page={page}
      onPage={setPage}
      empty={<p className="panel soft">{t('pop.noCables')}</p>}
    >
      {(rows) => (
        <RecordLinks
          items={rows.map((cable) => ({
            id: cable.id,
            to: `/projects/${pop.projectId}/cables/${cable.id}`,
            title: nameCable(cable, atPop),
            description: <CableLabel cable={cable} objectId={pop.id} withoutName withReadings />,
          }))}
        />
      )}
    </PagedList>
  );
}
